#pragma once
#include <limits>

#include "engine/base/Containers.h"
#include "engine/math/Ray.h"
#include "engine/math/Rotation.h"
#include "engine/physics/Collider.h"

namespace engine {

/// Which colliders a query sees. The layer "Ignore Raycast" is left out unless it is asked for.
struct PhysicsFilter {
  static constexpr uint32_t kDefaultLayers = ~(1u << 2);

  uint32_t layers = kDefaultLayers;
  bool ignoreTriggers = false;
};

struct PhysicsHit {
  Ptr<Collider> collider;
  Vector3 point, normal;
  float distance = 0;
};

/// Questions about the colliders that are switched on, as they are at this moment: something moved or switched a line
/// earlier counts.
///
/// Hits come by distance, then by creation; overlapping colliders by creation. `limit` is the size of the caller's
/// buffer: what comes after is dropped.
class PhysicsQuery {
 public:
  static constexpr float kEndless = std::numeric_limits<float>::infinity();
  static constexpr int kAll = std::numeric_limits<int>::max();

  // ---- A collider in which a ray starts is not hit.

  /// The nearest hit; its collider is none when there is none.
  static PhysicsHit ray(const Ray& ray, float length = kEndless, const PhysicsFilter& filter = {});
  static List<PhysicsHit> rayAll(const Ray& ray, float length = kEndless, const PhysicsFilter& filter = {},
                                 int limit = kAll);
  /// The nearest hit on the way from one point to the other.
  static PhysicsHit line(const Vector3& from, const Vector3& to, const PhysicsFilter& filter = {});

  /// A box on its way. What it overlaps at the start is reported with distance 0 and the point (0, 0, 0).
  static List<PhysicsHit> boxCast(const Vector3& center, const Vector3& extents, const Vector3& direction,
                                  const Rotation& rotation = {}, float length = kEndless,
                                  const PhysicsFilter& filter = {}, int limit = kAll);

  static List<Ptr<Collider>> overlapSphere(const Vector3& center, float radius, const PhysicsFilter& filter = {},
                                           int limit = kAll);
  static List<Ptr<Collider>> overlapBox(const Vector3& center, const Vector3& extents, const Rotation& rotation = {},
                                        const PhysicsFilter& filter = {}, int limit = kAll);
};

}  // namespace engine
