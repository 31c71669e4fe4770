#pragma once
#include "engine/math/Vector2.h"
#include "engine/scene/Component.h"

namespace engine {

/// A box of the flat kind. It only says that it is there and how large: queries and contacts pass it over.
class BoxCollider2D : public Component {
 public:
  Vector2 offset, size = Vector2::one;
};

}  // namespace engine
