#pragma once

#include <sys/types.h>

#include <optional>
#include <string>
#include <vector>

namespace brelm {

/// Another client in a process of its own, which prints where this one does. It does not outlive this object.
class ChildClient {
 public:
  /// Throws IoError when the program cannot be started.
  ChildClient(const std::string& program, const std::vector<std::string>& arguments);
  ~ChildClient();
  ChildClient(const ChildClient&) = delete;
  ChildClient& operator=(const ChildClient&) = delete;

  /// Nothing while it runs.
  std::optional<bool> HasSucceeded();
  /// The same, once it has ended.
  bool Wait();

 private:
  void Reap(int flags);

  pid_t m_process = 0;
  std::optional<bool> m_hasSucceeded;
};

}  // namespace brelm
