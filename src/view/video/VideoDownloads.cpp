/*
 * Downloads videos one after another on worker threads and remembers which are there. Start or
 * Change gives a task to a worker, where TaskFunction lets Transfer fill the temporary file, moves
 * it to its final name and picks the next task. The maps, m_busyFiles and m_connections are
 * guarded by m_lock, while the network and the writing go on without it. A worker learns that it
 * should stop from the atomic TaskState, and End also aborts its connection.
 */
#include "view/video/VideoDownloads.h"

#include <cmath>
#include <filesystem>
#include <fstream>

#include "core/logging/ThreadDebug.h"
#include "engine/base/Text.h"
#include "engine/device/FileStore.h"
#include "engine/device/HttpClient.h"
#include "view/video/ThreadDispatch.h"

namespace brelm {

/// A request that the queue's end can break off.
class VideoDownloads::Connection : public HttpClient {
 public:
  static constexpr double kTimeOut = 5;

  Connection(VideoDownloads& queue, const std::string& address, int64_t firstByte)
      : HttpClient({.url = address, .firstByte = firstByte, .answerLimit = kTimeOut, .readLimit = kTimeOut}),
        m_queue(queue) {
    // Registered under the lock, so End either finds this connection in the list or has set
    // m_isEnding already, and then it is aborted here.
    const std::lock_guard hold(m_queue.m_lock);
    m_queue.m_connections.add(this);
    if (m_queue.m_isEnding) abort();
  }
  ~Connection() {
    // Taken off the list before the base goes, so that End cannot abort a dead client.
    const std::lock_guard hold(m_queue.m_lock);
    m_queue.m_connections.remove(this);
  }

 private:
  VideoDownloads& m_queue;
};

VideoDownloads::VideoDownloads() { ThreadDispatch::Prepare(); }

void VideoDownloads::End() {
  // This must come before the lock, which StopAll takes itself. With the tasks forgotten, a worker
  // that ends finds no next one.
  StopAll();
  std::unique_lock hold(m_lock);
  m_isEnding = true;
  for (HttpClient* connection : m_connections) connection->abort();
  // A worker frees its file and looks for a successor under one hold of the lock, so an empty set
  // means that none follows.
  m_workerEnded.wait(hold, [&] { return m_busyFiles.empty(); });
}

// ---- The queue

void VideoDownloads::Add(const std::string& fileName, const std::string& finalPath, const std::string& address) {
  const std::lock_guard hold(m_lock);
  if (VideoDownLoadTasks.contains(fileName)) return;
  const auto task = make<Task>();
  task->filename = fileName;
  task->finalPath = finalPath;
  task->VideoSavePath = std::filesystem::path(finalPath).replace_extension("temp");
  task->VideoDownPath = address;
  // The running number settles equal places. With two tasks queued, a third gets {3, 3}; if one is
  // then deleted, the next gets {3, 4} and stays behind it.
  task->TaskPriority = {VideoDownLoadTasks.count() + 1, ++m_tasksMade};
  VideoDownLoadTasks.add(fileName, task);
}

void VideoDownloads::Start() {
  const std::lock_guard hold(m_lock);
  if (const Ptr<Task> first = GetTaskPriorityOfLow()) StartDownLoadTask(first);
}

Ptr<VideoDownLoadTask> VideoDownloads::GetTaskPriorityOfLow() const {
  Ptr<Task> first;
  for (const auto& [name, task] : VideoDownLoadTasks) {
    if (task->DownLoadProgress < 1 && task->TaskState && (!first || task->TaskPriority < first->TaskPriority))
      first = task;
  }
  return first;
}

void VideoDownloads::Change(const std::string& fileName, bool run) {
  const std::lock_guard hold(m_lock);
  const Ptr<Task> task = VideoDownLoadTasks.valueOr(fileName, nullptr);
  if (!task) return;
  task->TaskState = run;
  if (run && task->DownLoadProgress < 1) StartDownLoadTask(task);
}

void VideoDownloads::StopAll() {
  const std::lock_guard hold(m_lock);
  // A worker keeps its own pointer to the task, so the flag still reaches it after the map is
  // cleared.
  for (const auto& [name, task] : VideoDownLoadTasks) task->TaskState = false;
  VideoDownLoadTasks.clear();
}

void VideoDownloads::Delete(const std::string& fileName, const std::string& finalPath) {
  const std::lock_guard hold(m_lock);
  if (const Ptr<Task> task = VideoDownLoadTasks.valueOr(fileName, nullptr)) {
    task->TaskState = false;
    // Keeps a worker that already has all the bytes from giving the file its final name.
    task->isDeleted = true;
  }
  VideoDownLoadTasks.remove(fileName);
  VideoFileExistStateCache[fileName] = false;
  if (FileStore::isFile(finalPath)) FileStore::remove(finalPath);
}

float VideoDownloads::Progress(const std::string& fileName) const {
  const std::lock_guard hold(m_lock);
  const Ptr<Task>* task = VideoDownLoadTasks.get(fileName);
  return task ? (*task)->DownLoadProgress.load() : 0;
}

float VideoDownloads::MeanProgress() const {
  const std::lock_guard hold(m_lock);
  float sum = 0;
  for (const auto& [name, task] : VideoDownLoadTasks) sum += task->DownLoadProgress;
  return VideoDownLoadTasks.empty() ? 0 : sum / static_cast<float>(VideoDownLoadTasks.count());
}

bool VideoDownloads::IsIdle() const {
  const std::lock_guard hold(m_lock);
  return m_busyFiles.empty();
}

bool VideoDownloads::IsPresent(const std::string& fileName, const Delegate<bool()>& look) {
  const std::lock_guard hold(m_lock);
  // `look` runs under the lock, so it must not call this queue. Its answer stands until Finish or
  // Delete notes another.
  if (!VideoFileExistStateCache.contains(fileName)) VideoFileExistStateCache.add(fileName, look());
  return VideoFileExistStateCache.at(fileName);
}

void VideoDownloads::StartDownLoadTask(const Ptr<Task>& task) {
  // The worker that has the file may just be giving up: it begins the task anew when it has.
  task->waitsForFile = m_busyFiles.contains(task->VideoSavePath);
  if (task->waitsForFile) return;
  // RunAsync may throw, so the file is marked busy only afterwards. The worker cannot free it too
  // early, as it needs the lock that our caller holds.
  ThreadDispatch::RunAsync([this, task] { TaskFunction(task); });
  m_busyFiles.add(task->VideoSavePath);
}

Ptr<VideoDownLoadTask> VideoDownloads::GetNextTask(std::pair<int, int> after) const {
  Ptr<Task> next;
  for (const auto& [name, task] : VideoDownLoadTasks) {
    if (task->DownLoadProgress >= 1 || !task->TaskState || m_busyFiles.contains(task->VideoSavePath)) continue;
    // A waiting task goes first, whatever its priority, since its start was asked for and put off.
    if (task->waitsForFile) return task;
    // Only later tasks qualify, so one that has just failed is not begun again at once. After {2,
    // 2}, a failed {1, 1} is passed over and {3, 3} is taken.
    if (task->TaskPriority > after && (!next || task->TaskPriority < next->TaskPriority)) next = task;
  }
  return next;
}

void VideoDownloads::Finish(Task& task) {
  VideoFileExistStateCache[task.filename] = true;
  task.DownLoadProgress = 1;
}

// ---- A worker

void VideoDownloads::TaskFunction(const Ptr<Task>& task) {
  // Left open during the transfer, so that the queue can be used and the task stopped meanwhile.
  std::unique_lock hold(m_lock, std::defer_lock);
  try {
    const bool isThere = FileStore::isFile(task->finalPath);
    const bool isWhole = !isThere && Transfer(*task);
    hold.lock();
    // Check and move share one hold of the lock, so Delete cannot come between them.
    if (isWhole && !task->isDeleted) FileStore::move(task->VideoSavePath, task->finalPath);
    if ((isWhole || isThere) && !task->isDeleted) Finish(*task);
  } catch (...) {
    // The error may come from the transfer, without the lock, or from the move, with it.
    if (!hold) hold.lock();
    // Breaking off a stopped task can raise an error too; that one is not logged.
    if (task->TaskState) ThreadDebug::LogError(concat("video ", task->filename, ": ", currentErrorMessage()));
  }
  // Freed before the search, because GetNextTask passes over tasks whose file is busy.
  m_busyFiles.remove(task->VideoSavePath);
  m_workerEnded.notify_all();
  if (const Ptr<Task> next = GetNextTask(task->TaskPriority)) StartDownLoadTask(next);
}

bool VideoDownloads::Transfer(Task& task) {
  if (!task.TaskState) return false;
  const int64_t total = Connection(*this, task.VideoDownPath, -1).response().contentLength();
  if (total <= 0) throw IoError("the server does not say how long it is");

  FileStore::makeFolder(std::filesystem::path(task.VideoSavePath).parent_path());
  int64_t offset = std::max<int64_t>(FileStore::size(task.VideoSavePath), 0);
  // What is longer than the video is of another one.
  if (offset > total) offset = 0;
  while (offset < total && task.TaskState) {
    const int64_t before = std::exchange(offset, FetchRest(task, offset, total));
    // A broken answer is followed by a new request as long as the file grows. If it stays at 4096
    // bytes, say, the task fails instead of asking for ever.
    if (offset <= before && task.TaskState) throw IoError("the server sends no more of it");
  }
  return offset == total;
}

int64_t VideoDownloads::FetchRest(Task& task, int64_t offset, int64_t total) {
  constexpr int kWhole = 200, kPart = 206;
  constexpr size_t kBlock = 2048;
  Connection connection(*this, task.VideoDownPath, offset);
  const HttpResponse& answer = connection.response();
  if (answer.status == kWhole) {
    // A 200 brings the whole video in spite of the requested start, so the file is written anew. A
    // 206 must begin just at the offset; the dash in "bytes 4096-" keeps 40960 from matching.
    offset = 0;
  } else if (answer.status != kPart || !answer.header("content-range").starts_with(concat("bytes ", offset, "-"))) {
    throw IoError(concat("the server answers ", answer.status, " without the bytes from ", offset, " on"));
  }

  std::ofstream file(task.VideoSavePath, std::ios::binary | (offset == 0 ? std::ios::trunc : std::ios::app));
  while (file && task.TaskState) {
    const std::string_view block = connection.read(kBlock);
    if (block.empty()) break;
    file.write(block.data(), std::ssize(block));
    offset += std::ssize(block);
    // The excess is in the file by now, but the next Transfer sees a length above the total and
    // starts from 0.
    if (offset > total) throw IoError("the server sends more than it has said");
    const auto share = static_cast<float>(static_cast<double>(offset) / static_cast<double>(total));
    // Kept just below 1 even when all bytes are there, because 1 marks a task as done, and that is
    // for Finish to say after the move.
    task.DownLoadProgress = std::min(share, std::nextafter(1.f, 0.f));
  }
  // A failed write ends the loop above without an error of its own and is reported here.
  if (!file.flush()) throw IoError("cannot write " + task.VideoSavePath);
  return offset;
}

}  // namespace brelm
