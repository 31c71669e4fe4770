#pragma once
#include "engine/physics/Collider.h"

namespace engine {

/// A cylinder with a half sphere at each end. `height` counts them in; a capsule lower than its width is a sphere.
class CapsuleCollider : public ConvexCollider {
 public:
  enum class Axis { X, Y, Z };

  Vector3 center;
  float radius = 0.5f, height = 2;
  Axis direction = Axis::Y;

  Convex solid() const override;
  bool raycast(const Ray& ray, float length, FirstTouch& touch) const override;
};

}  // namespace engine
