#pragma once
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

namespace engine {

/// A box that nobody can walk through while it is switched on and `carving`.
class NavigationObstacle : public Component {
 public:
  Vector3 center, size = Vector3::one;
  bool carving = false;

  void onEnable() override;
  void onDisable() override;
};

}  // namespace engine
