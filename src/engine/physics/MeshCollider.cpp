/*
 * Answers queries against a triangle mesh placed in the world by the object's transform. Rays go
 * into the mesh's own space and their hits come back out; for solids, only the box goes in, and
 * the triangles near it come out as convex solids for the exact test. Without a mesh nothing is
 * ever hit.
 */
#include "engine/physics/MeshCollider.h"

#include "engine/physics/Convex.h"
#include "engine/scene/Transform.h"

namespace engine {

Bounds MeshCollider::bounds() const {
  return mesh ? mesh->bounds().placedBy(transform()->localToWorld()) : Bounds(transform()->position(), Vector3::zero);
}

bool MeshCollider::raycast(const Ray& ray, float length, FirstTouch& touch) const {
  if (!mesh) return false;
  const Matrix4 toWorld = transform()->localToWorld(), toLocal = toWorld.inverse();
  // The direction keeps its stretch, so that lengths are those of the world.
  const auto* triangle = mesh->raycast(toLocal.point(ray.origin), toLocal.direction(ray.direction), length);
  if (!triangle) return false;
  // `length` is this method's own copy, which the mesh has shortened to the hit; on a miss `touch`
  // is left untouched.
  touch.distance = length;
  touch.point = ray.point(length);
  const Vector3 a = toWorld.point(triangle->corners[0]);
  touch.normal =
      Vector3::cross(toWorld.point(triangle->corners[1]) - a, toWorld.point(triangle->corners[2]) - a).normalized();
  // Only the seen side is met, and in a mirrored mesh the corners turn the other way.
  if (Vector3::dot(touch.normal, ray.direction) > 0) touch.normal = -touch.normal;
  return true;
}

template <class Visit>
void MeshCollider::near(const Bounds& box, Visit visit) const {
  if (!mesh) return;
  const Matrix4 toWorld = transform()->localToWorld();
  mesh->near(box.placedBy(toWorld.inverse()), [&](const CollisionMesh::Triangle& triangle) {
    visit(Convex::triangle(toWorld.point(triangle.corners[0]), toWorld.point(triangle.corners[1]),
                           toWorld.point(triangle.corners[2])));
  });
}

bool MeshCollider::sweptBy(const Convex& moving, const Vector3& direction, float length, FirstTouch& touch) const {
  Bounds way = moving.bounds();
  // An endless way is cut where the mesh ends.
  const float reach = (bounds().center - way.center).length() + bounds().extents.length() + way.extents.length();
  // With centres 10 apart and extents of length 2 and 1, the way is cut at 13. An infinite length
  // would also turn the zero parts of the direction into NaN.
  way.encapsulate(moving.movedBy(direction * std::min(length, reach)).bounds());
  bool isFound = false;
  near(way, [&](const Convex& triangle) {
    FirstTouch one;
    if (!sweep(moving, direction, length, triangle, one) || (isFound && one.distance >= touch.distance)) return;
    touch = one;
    isFound = true;
  });
  return isFound;
}

bool MeshCollider::overlaps(const Convex& solid) const {
  bool isFound = false;
  // The walk cannot be stopped early, so after the first hit the costly test is skipped instead.
  near(solid.bounds(), [&](const Convex& triangle) { isFound = isFound || overlap(solid, triangle); });
  return isFound;
}

bool MeshCollider::overlaps(const Collider& other) const {
  // A convex collider answers by handing its solid back to the overload above. Another mesh would
  // only hand the question back, without end, so it is turned away first.
  return !dynamic_cast<const MeshCollider*>(&other) && other.overlaps(*this);
}

}  // namespace engine
