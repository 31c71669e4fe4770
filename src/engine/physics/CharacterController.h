#pragma once
#include "engine/physics/Collider.h"

namespace engine {

/// The upright body of a character: found and touched like a capsule. How it walks is the game's affair; the settings
/// for it are only kept.
class CharacterController : public ConvexCollider {
 public:
  Vector3 center;
  float radius = 0.5f, height = 2;
  float slopeLimit = 45, stepOffset = 0.3f, skinWidth = 0.08f, minMoveDistance = 0.001f;

  Convex solid() const override;
  bool raycast(const Ray& ray, float length, FirstTouch& touch) const override;
};

}  // namespace engine
