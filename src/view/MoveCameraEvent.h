#pragma once

namespace brelm {

/// Shots for which the camera leaves the hero.
class MoveCameraEvent {
 public:
  /// Ends the shot and destroys the rig.
  static void UnLoadYunJingTouPrefab();
};

}  // namespace brelm
