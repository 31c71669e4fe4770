#pragma once
#include "Ground.h"
#include "engine/render/shapes/Renderer.h"
#include "engine/scene/SceneObject.h"

namespace brelm {

/// Gives the renderer on its object a fixed place among those of its queue.
class SortingOrderComponent : public Component {
 public:
  int layer = 0;

  void onWake() override {
    if (const auto renderer = object()->component<Renderer>()) renderer->sortingOrder = layer;
  }
};

}  // namespace brelm
