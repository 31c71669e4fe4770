/*
 * Builds the sphere in the world from the current transform on each call, and casts rays against
 * that same solid.
 */
#include "engine/physics/SphereCollider.h"

#include <algorithm>

#include "engine/physics/Convex.h"
#include "engine/physics/RoundShapes.h"
#include "engine/scene/Transform.h"

namespace engine {

Convex SphereCollider::solid() const {
  const Vector3& scale = transform()->scale();
  // Mirrored scales count by their size: (1, -3, 2) turns a radius of 0.5 into 1.5.
  const float largest = std::max({std::abs(scale.x), std::abs(scale.y), std::abs(scale.z)});
  return Convex::sphere(transform()->toWorldPoint(center), radius * largest);
}

bool SphereCollider::raycast(const Ray& ray, float length, FirstTouch& touch) const {
  return raycastRound(ray, length, solid(), touch);
}

}  // namespace engine
