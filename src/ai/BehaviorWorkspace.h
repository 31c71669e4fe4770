#pragma once
#include <string>

namespace brelm {

/// The settings of the second framework for behaviour trees, which runs none of the game's trees: the program only
/// configures it.
struct BehaviorWorkspace {
  /// How the trees are stored.
  enum class Format { Xml = 1, Bson = 2, CompiledCode = 4, All = 7 };

  static BehaviorWorkspace& Current();

  std::string metaFile;
  bool executesAgents = true;
  Format format = Format::Xml;
  bool isLogging = true;
  /// For debugging from another machine.
  bool isSocketing = true;
};

}  // namespace brelm
