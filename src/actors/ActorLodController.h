#pragma once

namespace brelm {

/// Chooses between an actor's fine and coarse model.
class ActorLodController {
 public:
  /// Decides anew whether the current map has cascaded shadows, and with them coarse models.
  static void UpdateIsEnableCSM();
};

}  // namespace brelm
