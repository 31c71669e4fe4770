#pragma once
#include <deque>

#include "Ground.h"
#include "engine/device/HttpClient.h"
#include "engine/scene/Component.h"
#include "engine/scene/Routine.h"

namespace brelm {

/// Asks the content server how large its files are, a few at a time and in the order of the questions: by the head of
/// the file and, if the server refuses that, by its first byte. Main thread only.
class FileSizeChecker : public Component {
 public:
  /// In bytes; -1 without an answer, 0 for one that is no number.
  using SizeCallback = Delegate<void(int64_t size)>;

  /// On a kept object of its own.
  static const Ptr<FileSizeChecker>& Instance();
  /// 1 to 20.
  static void SetMaxConcurrent(int count);
  /// Calls back exactly once.
  static void GetSizeAsync(const std::string& url, const SizeCallback& callback);
  static std::string GetStatusInfo();
  /// What the headers "Content-Range" and "Content-Length" say of the whole file. From any thread.
  static int64_t SizeIn(const std::string& contentRange, const std::string& contentLength);

 private:
  struct RequestInfo {
    std::string url;
    SizeCallback callback;
  };
  struct State {
    Ptr<FileSizeChecker> _instance;
    int MaxConcurrent = 8;
  };
  static State& Shared() { return processState<State>(); }

  void EnqueueRequest(RequestInfo question);
  void ProcessQueue();
  Routine Ask(RequestInfo question);
  static void InvokeCallback(const RequestInfo& question, int64_t size);

  int runningCount = 0;
  std::deque<RequestInfo> waitQueue;
};

}  // namespace brelm
