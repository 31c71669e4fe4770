#pragma once

#include "Ground.h"

namespace brelm {

/// Gathers the lines of a report on the network, each once.
class NetworkInspectionSys {
 public:
  static void AddContent(const std::string& line) { Shared().Info.add(line); }
  /// Adds what the device is.
  static void BaseInfo();
  static std::string GetContent();

 private:
  struct State {
    OrderedSet<std::string> Info;
  };
  static State& Shared() { return processState<State>(); }
};

}  // namespace brelm
