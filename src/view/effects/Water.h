#pragma once
#include "Ground.h"
#include "engine/scene/Component.h"

namespace brelm {

/// Draws the reflections and the depth of a water surface, which is dear.
class WaterRenderer : public Component {
 public:
  /// Of the object that carries a scene's water.
  static constexpr char PlaneTag[] = "WaterPlane";

  void SetRootActive(bool active);
  /// It works only while the hero is in one of its triggers.
  bool handleByTrigger = false;
};

}  // namespace brelm
