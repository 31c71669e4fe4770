/*
 * Places boxes by a matrix and meets them with rays, narrowing one stretch of the ray axis by
 * axis.
 */
#include "engine/math/Bounds.h"

namespace engine {

namespace {

/// Narrows the part of the ray that lies between two faces.
void cutBetween(float origin, float direction, float low, float high, float& enter, float& leave) {
  // Parallel to the faces there is nothing to divide by; a ray outside them gets a `leave` that
  // fails the final test.
  if (direction == 0) {
    if (origin < low || origin > high) leave = -std::numeric_limits<float>::infinity();
    return;
  }
  const float first = (low - origin) / direction, second = (high - origin) / direction;
  // A ray that runs backwards meets the high face first: from 5 with direction -1, the faces 1 and
  // 3 lie at 4 and 2.
  enter = std::max(enter, std::min(first, second));
  leave = std::min(leave, std::max(first, second));
}

}  // namespace

Bounds Bounds::placedBy(const Matrix4& matrix) const {
  Vector3 reach;
  for (const Vector3& axis : {Vector3(extents.x, 0, 0), Vector3(0, extents.y, 0), Vector3(0, 0, extents.z)}) {
    const Vector3 way = matrix.direction(axis);
    // Adding absolute values covers the farthest corner, whichever way the axes were turned.
    reach += Vector3::max(way, -way);
  }
  return {matrix.point(center), reach * 2};
}

bool Bounds::raycast(const Ray& ray, float& enter) const {
  const Vector3 low = min(), high = max();
  float leave = std::numeric_limits<float>::infinity();
  enter = -leave;
  cutBetween(ray.origin.x, ray.direction.x, low.x, high.x, enter, leave);
  cutBetween(ray.origin.y, ray.direction.y, low.y, high.y, enter, leave);
  cutBetween(ray.origin.z, ray.direction.z, low.z, high.z, enter, leave);
  // A negative `leave` means that the box lies behind the origin.
  return leave >= 0 && enter <= leave;
}

}  // namespace engine
