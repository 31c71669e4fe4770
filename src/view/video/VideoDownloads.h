#pragma once
#include <atomic>
#include <condition_variable>
#include <mutex>
#include <optional>
#include <string>

#include "Ground.h"
#include "engine/base/Containers.h"

namespace engine {
class HttpClient;
}

namespace brelm {

/// One video on its way. Its bytes gather in a temporary file, from whose end a later start goes on.
struct VideoDownLoadTask : Object {
  /// The final file, the temporary one, and the address.
  std::string filename, finalPath, VideoSavePath, VideoDownPath;
  /// The lower comes first, of equal ones the older.
  std::pair<int, int> TaskPriority;
  /// It may run.
  std::atomic<bool> TaskState = true;
  /// 1 only when the file has its final name.
  std::atomic<float> DownLoadProgress = 0;
  // Under the queue's lock: a start that found the temporary file in use; the video was deleted.
  bool waitsForFile = false, isDeleted = false;
};

/// The queue of video downloads, by file name, and what is known of which videos are there. Once started, tasks follow
/// each other on worker threads; one that is stopped or fails keeps its bytes and lets the next begin.
///
/// No file gets its final name unless it has just the length that the server has named. From any thread.
class VideoDownloads {
 public:
  VideoDownloads();
  ~VideoDownloads() { End(); }
  /// Breaks the transfers off, and waits for them. None begins any more.
  void End();

  /// A name that is queued already keeps its task.
  void Add(const std::string& fileName, const std::string& finalPath, const std::string& address);
  /// The first that is not finished.
  void Start();
  /// A task that is allowed to run starts at once; one that is not ends with its present block.
  void Change(const std::string& fileName, bool run);
  /// Stops and forgets all.
  void StopAll();
  /// Stops and forgets the task, and notes the video as absent.
  void Delete(const std::string& fileName, const std::string& finalPath);

  /// 0 without a task.
  float Progress(const std::string& fileName) const;
  float MeanProgress() const;
  bool IsIdle() const;

  /// What has been noted about the video; the first answer is that of `look`.
  bool IsPresent(const std::string& fileName, const Delegate<bool()>& look);

 private:
  using Task = VideoDownLoadTask;
  class Connection;

  // Under the lock
  void StartDownLoadTask(const Ptr<Task>& task);
  Ptr<Task> GetTaskPriorityOfLow() const;
  Ptr<Task> GetNextTask(std::pair<int, int> after) const;
  void Finish(Task& task);

  // On a worker
  void TaskFunction(const Ptr<Task>& task);
  /// Tells whether the temporary file is whole.
  bool Transfer(Task& task);
  /// Tells how long the temporary file is afterwards.
  int64_t FetchRest(Task& task, int64_t offset, int64_t total);

  mutable std::mutex m_lock;
  std::condition_variable m_workerEnded;
  OrderedMap<std::string, Ptr<Task>> VideoDownLoadTasks;
  OrderedMap<std::string, bool> VideoFileExistStateCache;
  /// Temporary files that a worker has.
  OrderedSet<std::string> m_busyFiles;
  List<HttpClient*> m_connections;
  int m_tasksMade = 0;
  bool m_isEnding = false;
};

}  // namespace brelm
