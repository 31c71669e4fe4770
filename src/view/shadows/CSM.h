#pragma once
#include "Ground.h"
#include "engine/scene/Component.h"

namespace brelm {

/// Draws the shadows of the main city, near ones finer than far ones; on the camera's object.
class CSM : public Component {
 public:
  /// Frames between two updates of the shadows.
  static int& UPDATE_FRAME_INTERVAL() { return processState<Interval>().frames; }

  /// Sorts all that throws or shows shadows below the root by its place.
  static void CreateQuadTree(const Ptr<SceneObject>& root);
  static void ReleaseQuadTree(bool collectGarbage);

 private:
  struct Interval {
    int frames = 2;
  };
};

}  // namespace brelm
