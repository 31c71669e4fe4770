#pragma once
#include "engine/math/Vector3.h"

namespace engine {

/// A half-line from a point into a direction of length 1.
class Ray {
 public:
  Ray() = default;
  Ray(const Vector3& origin, const Vector3& direction) : origin(origin), direction(direction.normalized()) {}

  Vector3 point(float distance) const { return origin + direction * distance; }

  Vector3 origin, direction = Vector3::forward;
};

}  // namespace engine
