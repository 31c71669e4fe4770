#pragma once
#include <optional>

#include "engine/physics/Collider.h"

namespace engine {

class BoxCollider : public ConvexCollider {
 public:
  Vector3 center, size = Vector3::one;

  Convex solid() const override;
  Bounds bounds() const override;
  bool raycast(const Ray& ray, float length, FirstTouch& touch) const override;

 private:
  /// Walls are boxes: they never move, and every query asks each of them.
  struct Known {
    uint32_t version;
    Vector3 center, size;
    Bounds bounds;
  };
  mutable std::optional<Known> known_;
};

}  // namespace engine
