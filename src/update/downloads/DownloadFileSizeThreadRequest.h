#pragma once
#include <optional>

#include "engine/base/Threads.h"
#include "engine/device/HttpClient.h"
#include "update/downloads/Stopwatch.h"

namespace brelm {

/// One question for the size of a file. It is asked at once, from any thread, and ends with this object.
class DownloadFileSizeThreadRequest {
 public:
  struct Modes {
    /// On a thread of its own: by asking for a range of the file in place of its header.
    bool USE_GET_RANGE_FIRST = false;
    /// Through FileSizeChecker in place of a thread of its own.
    bool USE_COROUTINE_MODE = true;
  };
  static Modes& Shared() { return processState<Modes>(); }

  explicit DownloadFileSizeThreadRequest(const std::string& url);
  ~DownloadFileSizeThreadRequest();

  /// None until it has come; below 0 after a failure.
  std::optional<int64_t> Answer() const {
    return *m_answer == kUnanswered ? std::nullopt : std::optional(m_answer->load());
  }

 private:
  static constexpr int64_t kUnanswered = INT64_MIN;

  void RunCoroutineMode(const std::string& url);
  void RunThreadPoolMode(const std::string& url);
  // On that thread.
  int64_t TryHeadRequest(const std::string& url);
  int64_t TryGetRangeRequest(const std::string& url);
  void LogFailure(const char* kind, const HttpError& error, const std::string& url) const;

  /// The checker may answer when nobody waits any more.
  const std::shared_ptr<std::atomic<int64_t>> m_answer = std::make_shared<std::atomic<int64_t>>(kUnanswered);
  const Stopwatch m_stopwatch;
  std::optional<HttpClient> m_request;
  std::optional<Worker> m_thread;
};

}  // namespace brelm
