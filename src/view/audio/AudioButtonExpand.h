#pragma once
#include <string>

namespace brelm {

/// Sounds that depend on the ground.
class AudioButtonExpand {
 public:
  /// The material of a map's ground, where nothing else is said.
  static int GetLevelConfigDefault(int mapId);
  /// A number becomes the footstep of that ground; near water any sound becomes a splash.
  static void ActorMoveVoice(std::string& sound);
};

}  // namespace brelm
