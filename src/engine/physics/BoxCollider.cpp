/*
 * Gives a box its solid, bounds and ray test, worked out from the transform, center and size as
 * they are at the call.
 */
#include "engine/physics/BoxCollider.h"

#include "engine/physics/Convex.h"
#include "engine/scene/Transform.h"

namespace engine {
namespace {

// A mirroring scale is negative, but extents must not be.
Vector3 absolute(const Vector3& v) { return Vector3::max(v, -v); }

}  // namespace

Convex BoxCollider::solid() const {
  const Transform& place = *transform();
  return Convex::box(place.toWorldPoint(center), absolute(Vector3::scale(size, place.scale())) / 2, place.rotation());
}

Bounds BoxCollider::bounds() const {
  const uint32_t version = transform()->version();
  // The version speaks for the transform; center and size are open fields, so they are compared
  // themselves.
  if (!known_ || known_->version != version || known_->center != center || known_->size != size)
    known_ = Known{version, center, size, solid().bounds()};
  return known_->bounds;
}

bool BoxCollider::raycast(const Ray& ray, float length, FirstTouch& touch) const {
  const Transform& place = *transform();
  const Rotation back = place.rotation().inverse();
  const Bounds box(Vector3::zero, absolute(Vector3::scale(size, place.scale())));
  // In the box's own axes its planes are plain coordinates. Turning changes no lengths, so the
  // distance holds in the world too.
  const Ray local(back * (ray.origin - place.toWorldPoint(center)), back * ray.direction);
  // A touch at distance 0 or behind the start counts as none.
  if (!box.raycast(local, touch.distance) || touch.distance <= 0 || touch.distance > length) return false;

  // It enters by the face whose plane it crosses last. One that it only runs along, it never crosses.
  float last = -INFINITY;
  Vector3 normal;
  const auto cross = [&](float origin, float speed, float extent, const Vector3& axis) {
    if (speed == 0) return;
    // From x = -3 at speed 1 with extent 1, side is -1 and the plane is crossed at (-1 + 3) / 1 =
    // 2.
    const float side = speed > 0 ? -1.0f : 1.0f, crossing = (side * extent - origin) / speed;
    if (crossing <= last) return;
    last = crossing;
    normal = axis * side;
  };
  cross(local.origin.x, local.direction.x, box.extents.x, Vector3::right);
  cross(local.origin.y, local.direction.y, box.extents.y, Vector3::up);
  cross(local.origin.z, local.direction.z, box.extents.z, Vector3::forward);
  touch.normal = place.rotation() * normal;
  touch.point = ray.point(touch.distance);
  return true;
}

}  // namespace engine
