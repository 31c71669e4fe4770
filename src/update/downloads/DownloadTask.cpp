/*
 * Takes one file from its name to its finished place. Start and Update launch the next step: ask
 * for the size, fetch blocks on DownloadThreads, then run one job that merges, checks, moves and
 * unpacks; Collect gathers what those threads have done and moves m_state on. The job reports
 * success through m_isInPlace, which is read after the job is done. Threads and the job's place
 * are taken from the shared DownloadGround, so success and halts alike must give them back;
 * StopHandle does so for the halts.
 */
#include "update/downloads/DownloadTask.h"

#include "core/files/FilePathTool.h"
#include "engine/data/Cipher.h"
#include "update/downloads/DownloadLog.h"
#include "update/downloads/GrowingFile.h"

namespace brelm {

DownloadTask::DownloadTask(DownloadFile file, DownloadGround& ground)
    : m_file(std::move(file)), m_localPath(localPath(m_file.fileName)), m_ground(ground), m_needNew(m_file.needNew) {
  ForgetSize();
}

/// Not every server can be asked about a file without a byte.
void DownloadTask::ForgetSize() {
  // A size of 0 is not enough: the digest must agree too, or the size stays unknown and Update
  // asks the server.
  const bool isEmpty = m_file.size == 0 && lowerText(m_file.md5) == Cipher::hex(Cipher::md5(""));
  m_fileTotalSize = isEmpty ? std::optional<int64_t>(0) : std::nullopt;
}

std::string DownloadTask::GetFileUrl() const {
  std::string url = m_file.url;
  for (const std::string& part : splitText(m_file.fileName, "/")) url += "/" + HttpClient::escape(part);
  return url;
}

std::string DownloadTask::GetDatFileSavePath(int block) const {
  return m_ground.ALLOW_BLOCK ? concat(m_ground.GetTmpFolderPath(), "/", m_localPath, ".", block, DAT_SUFFIX)
                              : GetFileSavePath();
}

int DownloadTask::BlockNum() const {
  if (m_fileTotalSize.value_or(0) == 0) return 0;
  // Rounds up: if DOWNLOAD_SIZE were 1000, sizes 1000 and 1001 would give 1 and 2 blocks. Size 0
  // is caught above, as (0 - 1) / 1000 + 1 would be 1.
  return m_ground.ALLOW_BLOCK ? static_cast<int>((*m_fileTotalSize - 1) / DOWNLOAD_SIZE + 1) : 1;
}

int64_t DownloadTask::DownloadedBytes() const {
  int64_t bytes = m_completeBytes;
  for (const DownloadThread& thread : m_downloadThreads) bytes += thread.BytesPresent();
  return bytes;
}

// ---- Onwards

void DownloadTask::Start() {
  if (m_state != Status::Waiting) return;
  m_state = Status::Downloading;
  Update();
}

// An unknown size waits for its request; an empty file has no blocks and goes straight to the job.
// m_mergeThreadIsFree is shared, so one job runs at a time for all files.
void DownloadTask::Update() {
  if (m_state != Status::Downloading) return;
  if (!m_fileTotalSize) {
    if (m_sizeRequest) return;
    DownloadLog::Info("[DownloadTask] Start - Requesting size, URL:", GetFileUrl());
    m_sizeRequest.emplace(GetFileUrl());
  } else if (m_unexeIndex < BlockNum()) {
    CreateDownloadThreads();
  } else if (m_downloadThreads.empty() && !m_job && m_ground.m_mergeThreadIsFree) {
    StartJob();
  }
}

void DownloadTask::CreateDownloadThreads() {
  // The old data go only once, so that later rounds and retries can build on what has been fetched
  // since.
  if (std::exchange(m_needNew, false)) DeleteLoadedBlockDat();
  for (; m_unexeIndex < BlockNum() && m_ground.freeThreads > 0; ++m_unexeIndex, --m_ground.freeThreads) {
    // last is inclusive: if DOWNLOAD_SIZE were 1000, a file of 2500 bytes would have the ranges
    // 0-999, 1000-1999 and 2000-2499.
    const int64_t first = m_unexeIndex * DOWNLOAD_SIZE,
                  last = (IsLastBlock(m_unexeIndex) ? *m_fileTotalSize : first + DOWNLOAD_SIZE) - 1;
    DownloadLog::Info("[DownloadTask] CreateThread - Block:", m_unexeIndex, "/", BlockNum(), ", Range:", first, "-",
                      last, ", File:", m_file.fileName);
    m_downloadThreads.emplace_back(DownloadThread::Block{GetFileUrl(), GetDatFileSavePath(m_unexeIndex),
                                                         m_file.fileName, m_unexeIndex, first, last},
                                   m_ground.traffic);
  }
  if (m_unexeIndex == BlockNum())
    return DownloadLog::Info("[DownloadTask] 所有块已分配 - TotalBlocks:", BlockNum(), ", File:", m_file.fileName);
  DownloadLog::Warning("[DownloadTask] ERROR: 等待空闲线程 - Block:", m_unexeIndex, "/", BlockNum(),
                       ", UnexeIndex:", m_unexeIndex, ", File:", m_file.fileName);
}

void DownloadTask::StartJob() {
  if (isArchive(m_file.fileName))
    m_unzip.emplace(m_ground.m_savePath, GetFileSavePath(), *m_fileTotalSize);
  // Stays false if the job throws, which Collect then takes for a failure.
  m_isInPlace = false;
  m_job.emplace("download check", [this](const Worker& job) {
    try {
      m_isInPlace = DownloadCompleteHandle(job);
    } catch (const std::exception& error) {
      DownloadLog::Error("[DownloadTask] ERROR: MergeFile error : ", GetFileSavePath(),
                         "    errorInfo : ", error.what());
    }
  });
  m_ground.m_mergeThreadIsFree = false;
}

// ---- What the threads have done

void DownloadTask::Collect() {
  if (const auto size = m_sizeRequest ? m_sizeRequest->Answer() : std::nullopt) RequestFileSizeCallBack(*size);
  CollectBlocks();
  if (!m_job || !m_job->isDone()) return;
  if (!m_isInPlace) return Fail();
  m_job.reset();
  m_ground.m_mergeThreadIsFree = true;
  m_state = Status::Finished;
  m_progress = 1;
}

void DownloadTask::RequestFileSizeCallBack(int64_t size) {
  m_sizeRequest.reset();
  // A size of 0 is believed only for a file that is listed as 0 too.
  if (size < 0 || (size == 0 && m_file.size != 0)) {
    DownloadLog::Error("[DownloadTask] ERROR: Size request failed, URL:", GetFileUrl());
    return Fail();
  }
  // The server's size counts from here on; a different listed size only earns a warning, and the
  // digest check, when on, decides.
  m_fileTotalSize = size;
  DownloadLog::Info("[DownloadTask] Size request success - Size:", size, ", Blocks:", BlockNum(),
                    ", URL:", GetFileUrl());
  if (m_file.size > 0 && m_file.size != size)
    DownloadLog::Warning("[DownloadTask] ERROR: Size mismatch - Config:", m_file.size, ", Remote:", size,
                         ", File:", m_file.fileName);
}

void DownloadTask::CollectBlocks() {
  for (auto thread = m_downloadThreads.begin(); thread != m_downloadThreads.end();) {
    const DownloadThread::Result result = thread->Outcome();
    if (result == DownloadThread::Result::None) {
      ++thread;
      continue;
    }
    DownloadLog::Info("[DownloadTask] OnDownload - Block:", thread->Index(),
                      ", ExType:", DownloadThread::NameOf(result), ", Bytes:", thread->BytesPresent(),
                      ", Progress:", DownloadedBytes(), "/", *m_fileTotalSize, ", File:", m_file.fileName);
    if (result != DownloadThread::Result::Success) {
      DownloadLog::Error("[DownloadTask] ERROR: 下载失败 - Block:", thread->Index(),
                         ", ExType:", DownloadThread::NameOf(result), ", File:", m_file.fileName);
      // Fail clears m_downloadThreads and with it this loop's iterator, so the loop must end here.
      // The failed thread is still in the list, and StopHandle gives its place back with the
      // others.
      return Fail();
    }
    m_completeBytes += thread->BytesPresent();
    thread = m_downloadThreads.erase(thread);
    ++m_ground.freeThreads;
  }
  // An unknown size is never above 0. The lower bound m_progress keeps a retry from moving the
  // progress back: after 0.6, a restart at 100 of 1000 bytes still shows 0.6.
  if (m_fileTotalSize > 0)
    m_progress =
        std::clamp(static_cast<float>(static_cast<double>(DownloadedBytes()) / *m_fileTotalSize), m_progress, 1.0f);
}

// ---- Halts

void DownloadTask::StopHandle() {
  m_sizeRequest.reset();
  m_ground.freeThreads += static_cast<int>(m_downloadThreads.size());
  m_downloadThreads.clear();
  if (m_job) {
    m_job->askToStop();
    // An unpacking that begins just now forgets that it was cancelled.
    for (; m_unzip && !m_job->isDone(); std::this_thread::yield()) m_unzip->Cancell();
    // The job uses m_unzip, so it ends before m_unzip is destroyed.
    m_job.reset();
    m_ground.m_mergeThreadIsFree = true;
  }
  m_unzip.reset();
  // Blocks are handed out again from the first; m_fileTotalSize stays, so a pause needs no second
  // size request.
  m_unexeIndex = 0;
  m_completeBytes = 0;
}

void DownloadTask::Fail() {
  StopHandle();
  m_state = Status::Exception;
}

void DownloadTask::Pause() {
  if (m_state != Status::Downloading || m_job) return;
  StopHandle();
  m_state = Status::Waiting;
}

void DownloadTask::Stop() {
  if (m_state == Status::Downloading) Fail();
}

void DownloadTask::FailLoadReset() {
  // The server may have had the former file for a moment.
  ForgetSize();
  m_state = Status::Waiting;
  ++m_reloadNum;
}

// ---- The job

bool DownloadTask::DownloadCompleteHandle(const Worker& job) {
  DownloadLog::Info("[DownloadTask] DownloadCompleteHandle: ALLOW_BLOCK:", m_ground.ALLOW_BLOCK,
                    ", - File:", m_file.fileName);
  // One block is already the whole file. With ALLOW_BLOCK off it even lies at its final path, so
  // nothing is moved below.
  const std::string whole = BlockNum() == 1 ? GetDatFileSavePath(0) : MergeFile();
  if (m_ground.NEED_CHECK_MD5 && !ValidateMd5(whole)) {
    // If they were kept, the next try would build on the bad bytes.
    FileStore::remove(whole);
    return false;
  }
  if (whole != GetFileSavePath()) MoveTmpFileToDestFile(whole);
  DownloadLog::Info("[DownloadTask] 下载完成，", m_unzip ? "开始解压" : "无需解压", " - File:", m_file.fileName);
  return !m_unzip || UnzipHandle(job);
}

/// An empty file is one of no blocks.
std::string DownloadTask::MergeFile() const {
  const std::string path = GetFileSavePath() + TEMP_FILE_SUFFIX;
  DownloadLog::Info("[DownloadTask] start merge file : ", path);
  GrowingFile merged(path, GrowingFile::Begin::Anew);
  for (int block = 0; block < BlockNum(); ++block) merged.Write(FileStore::read(GetDatFileSavePath(block)));
  // The blocks go only after all are written: if a read or write throws, they are still there for
  // the next try.
  DeleteLoadedBlockDat();
  return path;
}

void DownloadTask::DeleteLoadedBlockDat() const {
  for (int block = 0; block < BlockNum(); ++block) FileStore::remove(GetDatFileSavePath(block));
}

void DownloadTask::MoveTmpFileToDestFile(const std::string& path) const {
  FileStore::makeFolder(folderOf(GetFileSavePath()));
  DownloadLog::Info("[DownloadTask] start move file : ", GetFileSavePath());
  FileStore::move(path, GetFileSavePath());
}

bool DownloadTask::ValidateMd5(const std::string& path) const {
  const std::string digest = FilePathTool::GenMD5(path);
  if (lowerText(digest) == lowerText(m_file.md5)) return true;
  DownloadLog::Error("[DownloadTask] ERROR: ValidateMd5 error : ", path, " md5 is : ", digest,
                     "    need md5 is : ", m_file.md5);
  return false;
}

bool DownloadTask::UnzipHandle(const Worker& job) {
  using enum CUnzipFile::EnumUnzipStatus;
  DownloadLog::Info("[DownloadTask] start unzip file : ", GetFileSavePath());
  m_unzip->BeginUnzip();
  // Only EUS_ERROR gets a second go, and not once the job has been asked to stop.
  if (m_unzip->m_unzipState == EUS_ERROR && !job.shouldStop()) {
    DownloadLog::Warning("[DownloadTask] 解压失败-准备重试 - File:", m_file.fileName);
    m_unzip->BeginUnzip();
  }
  if (m_unzip->m_unzipState == EUS_SUCCESS) {
    DownloadLog::Info("[DownloadTask] 解压成功 - FileCount:", m_unzip->m_unpackFileList.count(),
                      ", File:", m_file.fileName);
    return true;
  }
  // A stopped job leaves the archive in place, unlike a failed one, whose archive is removed so
  // that the next try fetches it anew.
  if (job.shouldStop()) return false;
  DownloadLog::Error("[DownloadTask] ERROR: 解压失败-",
                     m_unzip->m_unzipState == EUS_ERROR ? "重试后仍失败" : "文件未找到", " - File:", m_file.fileName);
  FileStore::remove(GetFileSavePath());
  return false;
}

}  // namespace brelm
