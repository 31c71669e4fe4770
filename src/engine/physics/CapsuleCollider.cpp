#include "engine/physics/CapsuleCollider.h"

#include <algorithm>
#include <cmath>

#include "engine/physics/CharacterController.h"
#include "engine/physics/Convex.h"
#include "engine/physics/RoundShapes.h"
#include "engine/scene/Transform.h"

namespace engine {
namespace {

/// The way along the ray to a sphere, NaN when it passes by.
float wayToSphere(const Ray& ray, const Vector3& center, float radius) {
  const Vector3 to = center - ray.origin;
  const float ahead = Vector3::dot(to, ray.direction);
  return ahead - std::sqrt(radius * radius - (to - ray.direction * ahead).lengthSquared());
}

/// The way along the ray to the side of a capsule, NaN when it meets none or first passes an end.
float wayToSide(const Ray& ray, const Vector3& end, const Vector3& otherEnd, float radius) {
  const Vector3 spine = otherEnd - end, axis = spine.normalized();
  const Vector3 across = ray.direction - axis * Vector3::dot(ray.direction, axis);
  const float speed = across.length();
  if (speed < 1e-5f) return NAN;
  const Vector3 from = ray.origin - end;
  // Seen along the axis the capsule is a circle and the ray a line.
  const Ray flat(from - axis * Vector3::dot(from, axis), across);
  const float way = wayToSphere(flat, Vector3::zero, radius) / speed;
  const float height = Vector3::dot(ray.point(way) - end, axis);
  return height >= 0 && height <= spine.length() ? way : NAN;
}

Vector3 nearestOnSpine(const Convex& solid, const Vector3& point) {
  const Vector3 &end = solid.points[0], spine = solid.points[solid.count - 1] - end;
  const float size = spine.lengthSquared();
  return size > 0 ? end + spine * clamp01(Vector3::dot(point - end, spine) / size) : end;
}

}  // namespace

bool raycastRound(const Ray& ray, float length, const Convex& solid, FirstTouch& touch) {
  if (Vector3::distance(nearestOnSpine(solid, ray.origin), ray.origin) <= solid.radius) return false;
  const Vector3 &end = solid.points[0], &otherEnd = solid.points[solid.count - 1];
  float nearest = INFINITY;
  for (const float way : {wayToSphere(ray, end, solid.radius), wayToSphere(ray, otherEnd, solid.radius),
                          solid.count > 1 ? wayToSide(ray, end, otherEnd, solid.radius) : NAN}) {
    if (way >= 0 && way < nearest) nearest = way;
  }
  if (nearest > length || nearest == INFINITY) return false;
  touch.distance = nearest;
  touch.point = ray.point(nearest);
  touch.normal = (touch.point - nearestOnSpine(solid, touch.point)).normalized();
  return true;
}

Convex capsuleSolid(const Transform& place, const Vector3& center, float radius, float height, int axis) {
  // Scripts can set any number. No error: one collider would end the queries and contacts of all the others.
  axis = std::clamp(axis, 0, 2);
  const Vector3& scale = place.scale();
  float across[3] = {std::abs(scale.x), std::abs(scale.y), std::abs(scale.z)};
  const float along = std::exchange(across[axis], 0);
  const float width = radius * std::max({across[0], across[1], across[2]});
  const Vector3 axes[] = {Vector3::right, Vector3::up, Vector3::forward};
  const Vector3 half = place.rotation() * axes[axis] * std::max(height * along / 2 - width, 0.0f);
  const Vector3 middle = place.toWorldPoint(center);
  return Convex::capsule(middle - half, middle + half, width);
}

Convex CapsuleCollider::solid() const {
  return capsuleSolid(*transform(), center, radius, height, static_cast<int>(direction));
}

bool CapsuleCollider::raycast(const Ray& ray, float length, FirstTouch& touch) const {
  return raycastRound(ray, length, solid(), touch);
}

Convex CharacterController::solid() const { return capsuleSolid(*transform(), center, radius, height, 1); }

bool CharacterController::raycast(const Ray& ray, float length, FirstTouch& touch) const {
  return raycastRound(ray, length, solid(), touch);
}

}  // namespace engine
