#pragma once
#include <list>
#include <optional>

#include "update/downloads/CUnzipFile.h"
#include "update/downloads/DownloadFileSizeThreadRequest.h"
#include "update/downloads/DownloadThread.h"

namespace brelm {

enum class DownloadTaskStatusType { Waiting, Downloading, Finished, Exception };

/// A file that is wanted.
struct DownloadFile {
  /// The name leads to it below this address and below the folder of the download.
  std::string url, fileName;
  /// What the caller believes; the server's word counts.
  int64_t size = 0;
  std::string md5;
  /// Hears how much has come, and once that the file is in place.
  Delegate<void(float progress, bool isDone, const std::string& fileName)> callback;
  /// What an earlier run has left is not used.
  bool needNew = false;
};

/// What the files of one download share.
struct DownloadGround {
  static constexpr char TEMP_FOLDER[] = "tmp";
  std::string GetTmpFolderPath() const { return concat(m_savePath, "/", TEMP_FOLDER); }

  std::string m_savePath;
  /// Large files come in blocks, side by side.
  bool ALLOW_BLOCK = false;
  bool NEED_CHECK_MD5 = true;
  /// How many more blocks may be fetched now.
  int freeThreads = 0;
  /// One file at a time is put together, checked and unpacked.
  bool m_mergeThreadIsFree = true;
  /// Bytes that have come over the network.
  std::atomic<int64_t> traffic = 0;
};

/// The way of one file: its size, its blocks, and then, in one job, putting it together, its digest, and unpacking it
/// if it is an archive. Everything that takes time has a thread, which the task owns and looks at; so nothing ever
/// answers late. The task itself is used under its manager's lock.
class DownloadTask {
 public:
  using Status = DownloadTaskStatusType;
  static constexpr int64_t DOWNLOAD_SIZE = 1 << 20;
  /// Of a block's file, and of the whole before it has been checked.
  static constexpr char DAT_SUFFIX[] = ".dat", TEMP_FILE_SUFFIX[] = ".tmp";

  /// Throws FormatError for a name that leads out of the folder.
  DownloadTask(DownloadFile file, DownloadGround& ground);
  ~DownloadTask() { Stop(); }

  /// Only one that waits.
  void Start();
  /// Takes what its threads have finished, and hands back what they held.
  void Collect();
  /// Begins whatever can begin now.
  void Update();
  /// One that has all its bytes goes on.
  void Pause();
  void Stop();
  /// Waits again, for another try. The files on disk stay.
  void FailLoadReset();

  Status m_status() const { return m_state; }
  const DownloadFile& File() const { return m_file; }
  int64_t DownloadedBytes() const;
  float DowningProgress() const { return m_progress; }
  float UnzipProgress() const { return m_unzip ? m_unzip->m_rate.load() : 0; }
  float Progress() const { return DowningProgress() * DOWNLOAD_RATIO + UnzipProgress() * UNZIP_RATIO; }
  /// Of a finished archive; otherwise nullptr.
  const List<std::string>* UnpackedFiles() const {
    return m_unzip && m_state == Status::Finished ? &m_unzip->m_unpackFileList : nullptr;
  }
  int m_reloadNum = 0;

 private:
  static constexpr float DOWNLOAD_RATIO = 0.7f, UNZIP_RATIO = 0.3f;

  std::string GetFileUrl() const;
  std::string GetFileSavePath() const { return concat(m_ground.m_savePath, "/", m_localPath); }
  std::string GetDatFileSavePath(int block) const;
  int BlockNum() const;
  bool IsLastBlock(int block) const { return block == BlockNum() - 1; }

  void ForgetSize();
  void RequestFileSizeCallBack(int64_t size);
  void CollectBlocks();
  void CreateDownloadThreads();
  void StartJob();
  void StopHandle();
  void Fail();

  // On the job's thread.
  bool DownloadCompleteHandle(const Worker& job);
  std::string MergeFile() const;
  void DeleteLoadedBlockDat() const;
  void MoveTmpFileToDestFile(const std::string& path) const;
  bool ValidateMd5(const std::string& path) const;
  bool UnzipHandle(const Worker& job);

  const DownloadFile m_file;
  const std::string m_localPath;
  DownloadGround& m_ground;
  Status m_state = Status::Waiting;
  bool m_needNew;
  std::optional<int64_t> m_fileTotalSize;
  /// The first block that has no thread yet, and the bytes of those that are complete.
  int m_unexeIndex = 0;
  int64_t m_completeBytes = 0;
  float m_progress = 0;

  std::optional<DownloadFileSizeThreadRequest> m_sizeRequest;
  std::list<DownloadThread> m_downloadThreads;
  std::optional<CUnzipFile> m_unzip;
  std::atomic<bool> m_isInPlace = false;
  std::optional<Worker> m_job;
};

}  // namespace brelm
