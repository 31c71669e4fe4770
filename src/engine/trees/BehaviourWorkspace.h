#pragma once
#include <string>

#include "engine/base/ProcessState.h"

namespace engine {

/// Settings of the second way to describe behaviours, the compiled one. The game sets them at its start and has no such
/// behaviours, so nothing is run: the settings are kept for tools.
struct BehaviourWorkspace {
  enum class Format { Xml = 1, Bson = 2, Code = 4, All = 7 };

  static BehaviourWorkspace& get() { return processState<BehaviourWorkspace>(); }

  std::string metaFile;
  Format format = Format::Xml;
  bool executesAgents = true;
  bool isLogging = true;
  bool isSocketOpen = true;
};

}  // namespace engine
