#pragma once

namespace brelm {

/// Sounds that depend on the ground.
class AudioButtonExpand {
 public:
  /// The material of a map's ground, where nothing else is said.
  static int GetLevelConfigDefault(int mapId);
};

}  // namespace brelm
