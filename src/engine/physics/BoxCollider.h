#pragma once
#include "engine/physics/Collider.h"

namespace engine {

class BoxCollider : public ConvexCollider {
 public:
  Vector3 center, size = Vector3::one;

  Convex solid() const override;
  bool raycast(const Ray& ray, float length, FirstTouch& touch) const override;
};

}  // namespace engine
