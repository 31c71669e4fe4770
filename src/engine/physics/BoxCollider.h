#pragma once
#include "engine/physics/Collider.h"

namespace engine {

class BoxCollider : public ConvexCollider {
 public:
  Vector3 center, size = Vector3::one;

  Convex solid() const override;
  bool raycast(const Ray& ray, float length, Touch& touch) const override;
};

/// A box of the flat kind. It only says that it is there and how large: queries and contacts pass it over.
class BoxCollider2D : public Component {
 public:
  Vector2 offset, size = Vector2::one;
};

}  // namespace engine
