#pragma once
#include <deque>
#include <optional>

#include "core/systems/TSingleton.h"
#include "update/downloads/DownloadTask.h"

namespace brelm {

/// The manager itself is never in one of the last three: unpacking is a part of downloading.
enum class DownloadManagerStatusType { Idle, Downloading, Pause, Finished, Fail, Unzipping, UnzipFinished, UnzipFail };

/// Fetches a list of files into a folder, a few at a time; each is checked by its digest, and archives are unpacked.
/// What was there of a file is not fetched again. Files that fail get three more passes, after all the others.
///
///   SetSavePath, AddDownloadFile …, StartDownload; in every frame Update and a look at m_statusType; Dispose
///
/// It is used from the main thread and works on one of its own. One lock covers a tick and each operation. Callbacks
/// come on that thread, outside the lock, and before the status tells of the end.
class DownloadManager : public TSingleton<DownloadManager> {
 public:
  using Status = DownloadManagerStatusType;
  using UnzipCallBack = Delegate<void(const std::string& fileName, const List<std::string>& paths)>;
  static constexpr int MAX_DOWNLOAD_SITE_NUM = 10, MAX_RELOAD_NUM = 3;

  DownloadManager();
  ~DownloadManager() override { OnDispose(); }
  static std::string NameOf(Status status);

  // ---- Before the start
  /// A name that leads out of the folder is logged and refused.
  void AddDownloadFile(const DownloadFile& file);
  void SetSavePath(const std::string& folder);
  /// Seconds between two rounds of starting files.
  void SetTimerSpace(float seconds);
  void SetNeedCheckMd5(bool needCheck);
  void SetUnzipCompleteCallBack(const UnzipCallBack& callBack);

  // ---- The course
  /// In sequence a file has its five tries before the next begins.
  void StartDownload(bool needSequence, int maxNum, bool allowBlock);
  /// Prints the log.
  void Update();
  void Pause();
  void Continue();
  /// The files that are under way fail; what has come of them stays.
  void ClearDownloadTask();
  /// Forgets the files and the folder.
  void Reset();
  /// Both.
  void Release();
  void Dispose() override;
  Status m_statusType() const { return m_status; }
  /// Files at a time, of the download that was started last.
  int MAX_DOWNLOAD_NUM() const { return m_maxDownloadNum; }

  // ---- How far it has come; fractions of nothing are 0
  int64_t GetTotleSize() const;
  int64_t GetDownloadBytesNum() const;
  /// Never falls, as that does when a file fails.
  int64_t GetDowningSize() const;
  float GetSizeProgress() const;
  float GetProgress() const { return ProgressBy(&DownloadTask::Progress); }
  float GetDowningProgress() const { return ProgressBy(&DownloadTask::DowningProgress); }
  float GetUnzipProgress() const { return ProgressBy(&DownloadTask::UnzipProgress); }
  /// Bytes per second, measured anew after each second.
  int GetDownloadSpeed();
  int GetLoadingTaskNum() const;
  /// Also for a file that nobody has asked for.
  bool CheckTaskIsDoneByName(const std::string& fileName) const;
  bool CheckIsDownLoadCompleteAndStartUnzip() const;
  /// The count of bytes begins at nothing; or goes on, for the next list, from the whole of this one.
  void ResetSize();
  void UpdateStartSize();

 private:
  using Time = std::chrono::steady_clock::time_point;
  using Calls = List<Delegate<void()>>;

  void OnDispose();
  void UpdateOnThread();
  /// The status to come, if this is the end.
  std::optional<Status> Tick(Calls& calls);
  void Collect(DownloadTask& task, Calls& calls);
  void StartLoadHandle();
  std::optional<Status> WaitingLoadComplete();
  int64_t CurrentBytes() const;
  float ProgressBy(float (DownloadTask::*progress)() const) const;

  mutable std::recursive_mutex m_lock;
  std::atomic<Status> m_status = Status::Idle;
  DownloadGround m_ground;
  bool m_needSequence = false;
  int m_maxDownloadNum = MAX_DOWNLOAD_SITE_NUM;
  float m_timerSpace = 0.1f, m_timer = 0;
  UnzipCallBack m_unzipCompleteCallBack;

  std::list<DownloadTask> m_downloadTasks;
  /// Those of this pass: yet to begin, under way, failed.
  std::deque<DownloadTask*> m_waiting;
  List<DownloadTask*> m_loadingSites, m_loadFailList;
  int m_failLoadCount = 0;

  int64_t m_startSize = 0, m_totalSize = 0, m_finishedSize = 0, m_downloadSize = 0;
  Time m_startTime;
  int m_downloadSpeed = 0;
  bool m_firstSpeed = true;

  /// Held from a tick until its callbacks and its status are out, so that no other list of files comes between.
  std::mutex m_tickLock;
  std::optional<Worker> m_updateThread;
};

}  // namespace brelm
