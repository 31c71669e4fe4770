/*
 * Answers ray, sweep and overlap questions by going through the list of enabled colliders afresh
 * on each call. forEach applies the filter, a cheap test of the bounds comes next, and the exact
 * test of the shape is left for the colliders that remain. Single rays keep the nearest touch as
 * they go, while the queries for several hits collect first and then sort and cut.
 */
#include "engine/physics/PhysicsQuery.h"

#include <algorithm>

#include "engine/base/SharedLogic.h"
#include "engine/physics/ColliderList.h"
#include "engine/physics/Convex.h"
#include "engine/scene/SceneObject.h"

namespace engine {
namespace {

template <class Visit>
void forEach(const PhysicsFilter& filter, Visit visit) {
  SharedLogic::check("where models are");
  for (const Ptr<Collider>& one : ColliderList::get().enabled) {
    Collider& collider = *one.raw();
    const SceneObject* object = collider.object().raw();
    // The mask has one bit per layer: the default has bit 2 clear, so an object on layer 2 is
    // passed over. A collider whose object is gone is skipped before its layer is read.
    if (!object || !(filter.layers >> object->layer() & 1) || (filter.ignoreTriggers && collider.isTrigger)) continue;
    if (collider.isActive()) visit(collider);
  }
}

/// Most colliders are nowhere near a ray, and their bounds tell it sooner than their shapes. A little room is left for
/// rounding.
bool isNear(const Collider& collider, const Ray& ray, float length) {
  Bounds bounds = collider.bounds();
  bounds.expand(Vector3::one * 1e-3f);
  float enter;
  return bounds.raycast(ray, enter) && enter <= length;
}

/// By distance; the list of colliders has seen to the order of creation.
List<PhysicsHit> sorted(List<PhysicsHit> hits, int limit) {
  hits.sort([](const PhysicsHit& a, const PhysicsHit& b) { return a.distance < b.distance; });
  // The cut comes after the sorting, so a limit of 2 with five hits keeps the two nearest and not
  // the first two found.
  if (hits.count() > limit) hits.erase(hits.begin() + limit, hits.end());
  return hits;
}

List<Ptr<Collider>> overlapping(const Convex& solid, const PhysicsFilter& filter, int limit) {
  List<Ptr<Collider>> found;
  const Bounds bounds = solid.bounds();
  forEach(filter, [&](Collider& collider) {
    // The count is tested first, so once the limit is reached no further shapes are examined.
    if (found.count() < limit && collider.bounds().intersects(bounds) && collider.overlaps(solid)) found.add(&collider);
  });
  return found;
}

}  // namespace

PhysicsHit PhysicsQuery::ray(const Ray& ray, float length, const PhysicsFilter& filter) {
  PhysicsHit nearest;
  // The distance doubles as the reach of the search: with a length of 100 and a touch at 30, the
  // colliders that follow are tested up to 30 only.
  nearest.distance = length;
  forEach(filter, [&](Collider& collider) {
    FirstTouch touch;
    if (!isNear(collider, ray, nearest.distance) || !collider.raycast(ray, nearest.distance, touch)) return;
    // At equal distance the earlier collider stays. The first touch is taken even at exactly the
    // full length.
    if (!nearest.collider || touch.distance < nearest.distance)
      nearest = {&collider, touch.point, touch.normal, touch.distance};
  });
  // A miss gives a fresh hit with distance 0, not one that still carries the length.
  return nearest.collider ? nearest : PhysicsHit();
}

List<PhysicsHit> PhysicsQuery::rayAll(const Ray& ray, float length, const PhysicsFilter& filter, int limit) {
  List<PhysicsHit> hits;
  forEach(filter, [&](Collider& collider) {
    FirstTouch touch;
    if (isNear(collider, ray, length) && collider.raycast(ray, length, touch))
      hits.add({&collider, touch.point, touch.normal, touch.distance});
  });
  return sorted(std::move(hits), limit);
}

PhysicsHit PhysicsQuery::line(const Vector3& from, const Vector3& to, const PhysicsFilter& filter) {
  return ray(Ray(from, to - from), Vector3::distance(from, to), filter);
}

List<PhysicsHit> PhysicsQuery::boxCast(const Vector3& center, const Vector3& extents, const Vector3& direction,
                                       const Rotation& rotation, float length, const PhysicsFilter& filter, int limit) {
  List<PhysicsHit> hits;
  const Convex box = Convex::box(center, extents, rotation);
  const Vector3 way = direction.normalized();
  const Ray middle(center, way);
  const Vector3 size = box.bounds().size();
  forEach(filter, [&](Collider& collider) {
    // Seen from its middle, the moving box is a point and everything else larger by its size.
    Bounds bounds = collider.bounds();
    bounds.expand(size);
    float enter;
    // A middle already inside the grown bounds skips the ray test, so that colliders overlapped at
    // the start still reach sweptBy.
    if (!bounds.contains(center) && (!bounds.raycast(middle, enter) || enter > length)) return;
    FirstTouch touch;
    if (collider.sweptBy(box, way, length, touch)) hits.add({&collider, touch.point, touch.normal, touch.distance});
  });
  return sorted(std::move(hits), limit);
}

List<Ptr<Collider>> PhysicsQuery::overlapSphere(const Vector3& center, float radius, const PhysicsFilter& filter,
                                                int limit) {
  return overlapping(Convex::sphere(center, radius), filter, limit);
}

List<Ptr<Collider>> PhysicsQuery::overlapBox(const Vector3& center, const Vector3& extents, const Rotation& rotation,
                                             const PhysicsFilter& filter, int limit) {
  return overlapping(Convex::box(center, extents, rotation), filter, limit);
}

}  // namespace engine
