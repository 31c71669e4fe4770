#include "engine/physics/BoxCollider.h"

#include "engine/physics/Convex.h"
#include "engine/scene/Transform.h"

namespace engine {
namespace {

Vector3 absolute(const Vector3& v) { return Vector3::max(v, -v); }

}  // namespace

Convex BoxCollider::solid() const {
  const Transform& place = *transform();
  return Convex::box(place.toWorldPoint(center), absolute(Vector3::scale(size, place.scale())) / 2, place.rotation());
}

Bounds BoxCollider::bounds() const {
  const uint32_t version = transform()->version();
  if (!known_ || known_->version != version || known_->center != center || known_->size != size)
    known_ = Known{version, center, size, solid().bounds()};
  return known_->bounds;
}

bool BoxCollider::raycast(const Ray& ray, float length, FirstTouch& touch) const {
  const Transform& place = *transform();
  const Rotation back = place.rotation().inverse();
  const Bounds box(Vector3::zero, absolute(Vector3::scale(size, place.scale())));
  const Ray local(back * (ray.origin - place.toWorldPoint(center)), back * ray.direction);
  if (!box.raycast(local, touch.distance) || touch.distance <= 0 || touch.distance > length) return false;

  // The face is the one on which the point lies, or nearly so.
  const Vector3 way = local.point(touch.distance), room = box.extents - absolute(way);
  Vector3 normal(0, 0, way.z < 0 ? -1.0f : 1.0f);
  if (room.x <= room.y && room.x <= room.z) {
    normal = Vector3(way.x < 0 ? -1.0f : 1.0f, 0, 0);
  } else if (room.y <= room.z) {
    normal = Vector3(0, way.y < 0 ? -1.0f : 1.0f, 0);
  }
  touch.normal = place.rotation() * normal;
  touch.point = ray.point(touch.distance);
  return true;
}

}  // namespace engine
