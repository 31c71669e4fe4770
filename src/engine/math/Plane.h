#pragma once
#include "engine/math/Ray.h"

namespace engine {

/// An endless plane: all points p with normal . p + distance = 0.
class Plane {
 public:
  Plane() = default;
  Plane(const Vector3& normal, float distance) : normal(normal), distance(distance) {}
  Plane(const Vector3& normal, const Vector3& point)
      : normal(normal.normalized()), distance(-Vector3::dot(this->normal, point)) {}
  /// Through three points that run clockwise when the normal points at the viewer.
  Plane(const Vector3& a, const Vector3& b, const Vector3& c) : Plane(Vector3::cross(b - a, c - a), a) {}

  /// Positive on the side to which the normal points.
  float distanceTo(const Vector3& point) const { return Vector3::dot(normal, point) + distance; }
  Vector3 closestPoint(const Vector3& point) const { return point - normal * distanceTo(point); }

  /// Whether the ray meets the plane, and how far from its origin. The distance is negative when the plane lies behind
  /// the ray, 0 when the two run side by side; the answer is then false.
  bool raycast(const Ray& ray, float& enter) const {
    const float speed = Vector3::dot(ray.direction, normal);
    enter = approximately(speed, 0) ? 0 : -distanceTo(ray.origin) / speed;
    return enter > 0;
  }

  Vector3 normal = Vector3::up;
  float distance = 0;
};

}  // namespace engine
