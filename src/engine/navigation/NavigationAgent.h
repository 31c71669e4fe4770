#pragma once
#include "engine/scene/Component.h"

namespace engine {

/// The settings of a character that would steer by itself. Nothing here does: the game moves its characters.
class NavigationAgent : public Component {
 public:
  float radius = 0.5f;
  bool avoidsObstacles = true;
};

}  // namespace engine
