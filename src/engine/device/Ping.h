#pragma once
#include <atomic>
#include <string>

#include "engine/base/Threads.h"

namespace engine {

/// Asks a host for an echo. It begins at once, and goes on until the answer is there or nobody wants it any more: what
/// cannot be reached never answers.
class Ping {
 public:
  /// The address as a number, not a name.
  explicit Ping(const std::string& address);

  bool isDone() const noexcept { return milliseconds_ >= 0; }
  /// The time to the host and back; -1 until the answer is there.
  int milliseconds() const noexcept { return milliseconds_; }

 private:
  void ask(const std::string& address, const Worker& worker);

  std::atomic<int> milliseconds_{-1};
  /// Last, so that it ends before the rest goes.
  Worker worker_;
};

}  // namespace engine
