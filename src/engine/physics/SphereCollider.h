#pragma once
#include "engine/physics/Collider.h"

namespace engine {

/// Stays a sphere under any scale: the largest of the three counts.
class SphereCollider : public ConvexCollider {
 public:
  Vector3 center;
  float radius = 0.5f;

  Convex solid() const override;
  bool raycast(const Ray& ray, float length, FirstTouch& touch) const override;
};

}  // namespace engine
