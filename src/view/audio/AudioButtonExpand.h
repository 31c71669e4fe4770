#pragma once
#include "Ground.h"

namespace brelm {

/// Sounds of buttons and footsteps.
class AudioButtonExpand {
 public:
  /// A number becomes the footstep of that ground; near water any sound becomes a splash.
  static void ActorMoveVoice(std::string& sound);
};

}  // namespace brelm
