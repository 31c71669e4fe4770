#pragma once
#include <atomic>
#include <string>

#include "engine/base/Containers.h"

namespace engine {

/// Names of hosts and what they stand for. From any thread; a look-up waits for its answer.
class HostNames {
 public:
  /// The addresses of the host as text, in the order of the system. An address stands for itself, the empty name has
  /// none. Throws IoError when the look-up fails.
  static List<std::string> addressesOf(const std::string& name);
  /// The same for who may lose interest: then it throws at once, and the look-up, which nothing can break off, is left to
  /// itself.
  static List<std::string> addressesOf(const std::string& name, const std::atomic<bool>& isUnwanted);
  /// From now on the name leads there in this process, whatever the system says; without an address, no longer.
  static void alias(const std::string& name, const std::string& address);
  /// Empty for a name that has none.
  static std::string aliasOf(const std::string& name);
  static bool isIPv4(const std::string& text);
  static bool isIPv6(const std::string& text);
  /// The name of this device.
  static std::string own();
};

}  // namespace engine
