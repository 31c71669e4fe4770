#pragma once
#include <string>

namespace brelm {

/// Shows the objects of the open scenes in a developer's tool on another machine.
class GameObjectProfiler {
 public:
  static constexpr int kPort = 6666;

  /// Sends each root with all below it as JSON, behind its length in four bytes, the highest first. What is no address
  /// stands for this device. Throws IoError.
  static void Send(const std::string& ip, int port = kPort);
};

}  // namespace brelm
