/*
 * Keeps the enabled colliders in one list for the whole process, sorted by creation number, and
 * answers convex queries by building the present solid at each call. The contact search relies on
 * that order.
 */
#include "engine/physics/Collider.h"

#include <algorithm>

#include "engine/physics/ColliderList.h"
#include "engine/physics/Convex.h"
#include "engine/scene/Transform.h"

namespace engine {

Collider::Collider() : creation_(++ColliderList::get().made) {}

void Collider::onEnable() {
  ++activation_;
  ColliderList::get().add(*this);
}

void Collider::onDisable() { ColliderList::get().remove(*this); }

void ColliderList::add(Collider& collider) {
  const auto isBefore = [](const Ptr<Collider>& one, uint64_t creation) { return one.raw()->creation() < creation; };
  // Switching on again restores the old place instead of appending: with 1 and 3 enabled, 2 goes
  // between them.
  enabled.insert(std::lower_bound(enabled.begin(), enabled.end(), collider.creation(), isBefore), &collider);
}

void ColliderList::remove(Collider& collider) { std::erase(enabled, &collider); }

Bounds ConvexCollider::bounds() const { return solid().bounds(); }

bool ConvexCollider::sweptBy(const Convex& moving, const Vector3& direction, float length, FirstTouch& touch) const {
  return sweep(moving, direction, length, solid(), touch);
}

bool ConvexCollider::overlaps(const Convex& other) const { return overlap(other, solid()); }

bool ConvexCollider::overlaps(const Collider& other) const { return other.overlaps(solid()); }

}  // namespace engine
