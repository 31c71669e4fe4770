/*
 * Runs a list of downloads from a worker thread that sleeps 30 ms between ticks. Each tick gathers
 * what the tasks have done, starts or advances others and decides whether the download is over;
 * the callbacks it collected run after m_lock is released, and the final status is set last.
 * m_downloadTasks owns the tasks, while m_waiting, m_loadingSites and m_loadFailList only point
 * into it, so they must be emptied with it. A tick takes m_tickLock before m_lock and holds it
 * during callbacks, so these must not call Reset, Release or Dispose.
 */
#include "update/downloads/DownloadManager.h"

#include "core/files/FilePathTool.h"
#include "engine/device/FileStore.h"
#include "update/downloads/DownloadLog.h"
#include "update/downloads/FileSizeChecker.h"
#include "update/downloads/HttpRangeExtensions.h"

namespace brelm {
namespace {

constexpr std::chrono::milliseconds THREAD_UPDATE_INTERVAL{30};

}  // namespace

DownloadManager::DownloadManager() {
  Reset();
  HttpRangeExtensions::Init(make<HttpRangeHeaderExtensions>());
  FileSizeChecker::Instance();
  DownloadLog::Info("[DownloadMgr] FileSizeChecker 已初始化（协程方案）");
}

std::string DownloadManager::NameOf(Status status) {
  return std::array{"Idle", "Downloading", "Pause", "Finished", "Fail", "Unzipping", "UnzipFinished", "UnzipFail"}.at(
      static_cast<size_t>(status));
}

// ---- Before the start

void DownloadManager::AddDownloadFile(const DownloadFile& file) {
  const std::lock_guard lock(m_lock);
  try {
    // A FormatError here leaves the list and the total as they were. StartDownload fills the
    // queue, so a file added later waits for the next start.
    m_downloadTasks.emplace_back(file, m_ground);
    m_totalSize += file.size;
  } catch (const FormatError& error) {
    DownloadLog::Error("[DownloadMgr] ", error.what());
  }
}

void DownloadManager::SetSavePath(const std::string& folder) {
  const std::lock_guard lock(m_lock);
  m_ground.m_savePath = folder;
}

void DownloadManager::SetTimerSpace(float seconds) {
  const std::lock_guard lock(m_lock);
  m_timerSpace = seconds;
}

void DownloadManager::SetNeedCheckMd5(bool needCheck) {
  const std::lock_guard lock(m_lock);
  m_ground.NEED_CHECK_MD5 = needCheck;
}

void DownloadManager::SetUnzipCompleteCallBack(const UnzipCallBack& callBack) {
  const std::lock_guard lock(m_lock);
  m_unzipCompleteCallBack = callBack;
}

// ---- The course

void DownloadManager::StartDownload(bool needSequence, int maxNum, bool allowBlock) {
  const std::lock_guard lock(m_lock);
  // What is under way keeps the rules that it began with.
  if (m_status == Status::Pause) return Continue();
  if (m_status == Status::Downloading) return;
  m_needSequence = needSequence;
  // A maxNum of 0 becomes 1 and 25 becomes 10. freeThreads starts equal to the limit, which
  // CheckIsDownLoadCompleteAndStartUnzip relies on.
  m_ground.freeThreads = m_maxDownloadNum = needSequence ? 1 : std::clamp(maxNum, 1, MAX_DOWNLOAD_SITE_NUM);
  m_ground.ALLOW_BLOCK = allowBlock && m_maxDownloadNum > 1;
  m_ground.traffic = m_downloadSize = 0;
  m_startTime = std::chrono::steady_clock::now();
  m_firstSpeed = true;
  m_failLoadCount = 0;
  m_loadFailList.clear();
  m_waiting.clear();
  for (DownloadTask& task : m_downloadTasks) {
    if (task.m_status() == DownloadTask::Status::Waiting) m_waiting.push_back(&task);
  }
  m_status = Status::Downloading;
  StartLoadHandle();
  if (!m_updateThread) {
    m_updateThread.emplace("downloads", [this](const Worker& thread) {
      while (std::this_thread::sleep_for(THREAD_UPDATE_INTERVAL), !thread.shouldStop()) UpdateOnThread();
      DownloadLog::Info("[DownloadMgr] UpdateThread 已退出");
    });
  }
  DownloadLog::Info("[DownloadMgr] StartDownload - Tasks:", m_downloadTasks.size(), ", MaxThreads:", m_maxDownloadNum,
                    ", AllowBlock:", m_ground.ALLOW_BLOCK);
}

void DownloadManager::Update() { DownloadLog::PrintLog(); }

void DownloadManager::Pause() {
  const std::lock_guard lock(m_lock);
  if (m_status != Status::Downloading) return;
  m_status = Status::Pause;
  // Paused tasks stay in m_loadingSites, so Continue can start them again; one whose job already
  // runs goes on, and the tick still collects it.
  for (DownloadTask* task : m_loadingSites) task->Pause();
}

void DownloadManager::Continue() {
  const std::lock_guard lock(m_lock);
  if (m_status != Status::Pause)
    return Log::warning("===========>>>>>>      not pause state, can not continue !!!    current state = " +
                        NameOf(m_status));
  m_status = Status::Downloading;
  for (DownloadTask* task : m_loadingSites) task->Start();
}

void DownloadManager::ClearDownloadTask() {
  const std::lock_guard lock(m_lock);
  for (DownloadTask* task : m_loadingSites) task->Stop();
}

void DownloadManager::Release() {
  ClearDownloadTask();
  Reset();
}

void DownloadManager::Reset() {
  // Waiting for m_tickLock lets the callbacks of a running tick end first, since they refer to the
  // tasks deleted here. The total size stays: ResetSize and UpdateStartSize deal with it.
  const std::scoped_lock locks(m_tickLock, m_lock);
  m_waiting.clear();
  m_loadingSites.clear();
  m_loadFailList.clear();
  m_downloadTasks.clear();
  m_finishedSize = 0;
  m_status = Status::Idle;
  m_ground.m_savePath = FilePathTool::CachePath();
}

void DownloadManager::OnDispose() {
  // The thread goes first, as its ticks use the tasks.
  m_updateThread.reset();
  m_downloadTasks.clear();
}

void DownloadManager::Dispose() {
  m_updateThread.reset();
  Release();
  DownloadLog::PrintLog();
  if (InstanceIfExists().raw() == this) TSingleton::Dispose();
}

// ---- On the manager's thread

void DownloadManager::UpdateOnThread() {
  const std::lock_guard tick(m_tickLock);
  std::optional<Status> end;
  try {
    Calls calls;
    // The temporary guard lives to the end of this statement, so Tick runs under m_lock and the
    // calls below do not.
    end = (std::lock_guard(m_lock), Tick(calls));
    for (const auto& call : calls) call();
  } catch (const std::exception& error) {
    DownloadLog::Error("[DownloadMgr] UpdateThread 异常: ", error.what());
    end = Status::Fail;
  }
  if (!end) return;
  const std::lock_guard lock(m_lock);
  ClearDownloadTask();
  m_loadingSites.clear();
  DownloadLog::Info("[DownloadMgr] Download Complete  ", NameOf(*end), " ");
  m_status = *end;
}

std::optional<DownloadManager::Status> DownloadManager::Tick(Calls& calls) {
  // Collect removes tasks from m_loadingSites, so the loop walks a copy.
  for (DownloadTask* task : List<DownloadTask*>(m_loadingSites)) Collect(*task, calls);
  m_downloadSize = std::max(m_downloadSize, CurrentBytes());
  if (m_status != Status::Downloading) return {};
  if (m_needSequence && !m_loadFailList.empty()) return Status::Fail;

  for (DownloadTask* task : m_loadingSites)
    task->m_status() == DownloadTask::Status::Waiting ? task->Start() : task->Update();
  // Time is counted in fixed steps of 0.03 s: with the default m_timerSpace of 0.1, the fourth
  // tick reaches 0.12 and starts more files.
  m_timer += std::chrono::duration<float>(THREAD_UPDATE_INTERVAL).count();
  if (m_waiting.empty()) return m_loadingSites.empty() ? WaitingLoadComplete() : std::nullopt;
  if (m_timer >= m_timerSpace || m_needSequence || m_failLoadCount > 0) StartLoadHandle();
  return {};
}

void DownloadManager::Collect(DownloadTask& task, Calls& calls) {
  const float before = task.DowningProgress();
  task.Collect();
  const DownloadFile& file = task.File();
  const bool isDone = task.m_status() == DownloadTask::Status::Finished;
  if (task.UnpackedFiles() && m_unzipCompleteCallBack)
    calls.add([tell = m_unzipCompleteCallBack, &task] { tell(task.File().fileName, *task.UnpackedFiles()); });
  // A call goes out only when the progress has grown or the file is done. The file is held by
  // reference, which m_tickLock keeps valid; the progress is copied.
  if (file.callback && (isDone || task.DowningProgress() > before))
    calls.add([&file, isDone, progress = task.DowningProgress()] { file.callback(progress, isDone, file.fileName); });

  if (isDone) {
    // The bytes pass to m_finishedSize as the task leaves m_loadingSites, so CurrentBytes counts
    // them once.
    m_finishedSize += task.DownloadedBytes();
    m_loadingSites.remove(&task);
  } else if (task.m_status() == DownloadTask::Status::Exception) {
    // The task stays in m_loadingSites, and the same tick starts it again unless paused. With
    // m_reloadNum counted from 0, failures at 0 to 3 are retried; at 4 the task goes to
    // m_loadFailList.
    if (m_needSequence && task.m_reloadNum <= MAX_RELOAD_NUM) return task.FailLoadReset();
    m_loadFailList.add(&task);
    m_loadingSites.remove(&task);
  }
}

void DownloadManager::StartLoadHandle() {
  m_timer = 0;
  for (; !m_waiting.empty() && m_loadingSites.count() < MAX_DOWNLOAD_NUM(); m_waiting.pop_front()) {
    m_loadingSites.add(m_waiting.front());
    m_waiting.front()->Start();
  }
}

std::optional<DownloadManager::Status> DownloadManager::WaitingLoadComplete() {
  if (m_loadFailList.empty()) {
    if (m_ground.ALLOW_BLOCK) FileStore::remove(m_ground.GetTmpFolderPath());
    return Status::Finished;
  }
  DownloadLog::Error("[DownloadMgr] WaitingLoadComplete  StartFailLoadHandle  count = ", ++m_failLoadCount);
  // m_failLoadCount is 1, 2 and 3 for the extra passes; at 4 the download fails.
  if (m_failLoadCount > MAX_RELOAD_NUM) return Status::Fail;
  for (DownloadTask* task : std::exchange(m_loadFailList, {})) {
    task->FailLoadReset();
    // m_waiting is empty here, so push_front only reverses the order: A, B are retried as B, A.
    m_waiting.push_front(task);
  }
  StartLoadHandle();
  return {};
}

// ---- How far it has come

int64_t DownloadManager::CurrentBytes() const {
  int64_t bytes = m_finishedSize;
  for (const DownloadTask* task : m_loadingSites) bytes += task->DownloadedBytes();
  return bytes;
}

int64_t DownloadManager::GetTotleSize() const { return std::lock_guard(m_lock), int64_t{m_totalSize}; }
int64_t DownloadManager::GetDowningSize() const { return std::lock_guard(m_lock), int64_t{m_downloadSize}; }
int64_t DownloadManager::GetDownloadBytesNum() const { return std::lock_guard(m_lock), m_startSize + CurrentBytes(); }
int DownloadManager::GetLoadingTaskNum() const { return std::lock_guard(m_lock), m_loadingSites.count(); }

float DownloadManager::GetSizeProgress() const {
  const std::lock_guard lock(m_lock);
  return m_totalSize > 0 ? static_cast<float>(static_cast<double>(m_downloadSize) / m_totalSize) : 0;
}

float DownloadManager::ProgressBy(float (DownloadTask::*progress)() const) const {
  const std::lock_guard lock(m_lock);
  float done = 0;
  // Files count alike whatever their size: two finished, one half done and one untouched give 2.5
  // / 4 = 0.625.
  for (const DownloadTask& task : m_downloadTasks)
    done += task.m_status() == DownloadTask::Status::Finished ? 1 : (task.*progress)();
  return m_downloadTasks.empty() ? 0 : done / m_downloadTasks.size();
}

int DownloadManager::GetDownloadSpeed() {
  const Time now = std::chrono::steady_clock::now();
  const double seconds = std::chrono::duration<double>(now - m_startTime).count();
  // The player need not wait a second for the first figure.
  if (seconds < 1 && !(m_firstSpeed && m_ground.traffic > 0 && seconds > 0)) return m_downloadSpeed;
  m_startTime = now;
  m_firstSpeed = false;
  // The bytes since the last figure are taken and set to 0 in one step, so none that arrive
  // meanwhile are lost: 1000 in 1.5 s give 667. INT32_MAX is the cap.
  return m_downloadSpeed =
             static_cast<int>(std::min<double>(std::ceil(m_ground.traffic.exchange(0) / seconds), INT32_MAX));
}

bool DownloadManager::CheckTaskIsDoneByName(const std::string& fileName) const {
  const std::lock_guard lock(m_lock);
  const auto task =
      std::ranges::find_if(m_downloadTasks, [&](const DownloadTask& one) { return one.File().fileName == fileName; });
  return task == m_downloadTasks.end() || task->m_status() == DownloadTask::Status::Finished;
}

bool DownloadManager::CheckIsDownLoadCompleteAndStartUnzip() const {
  const std::lock_guard lock(m_lock);
  // No block is being fetched, yet a job is merging, checking or unpacking. Files still in
  // m_waiting are not looked at.
  return m_ground.freeThreads == m_maxDownloadNum && !m_ground.m_mergeThreadIsFree;
}

void DownloadManager::ResetSize() {
  const std::lock_guard lock(m_lock);
  m_startSize = m_totalSize = 0;
}

void DownloadManager::UpdateStartSize() {
  const std::lock_guard lock(m_lock);
  // After a list of 500 bytes the next count starts at 500. Call it before files of the next list
  // are added, as m_totalSize is taken whole; Reset must clear m_finishedSize too, or those bytes
  // count twice.
  m_startSize = std::exchange(m_totalSize, 0);
}

}  // namespace brelm
