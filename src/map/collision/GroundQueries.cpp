/*
 * Answers questions about the surroundings of a point, mostly by asking the physics scene with a
 * layer mask: rays for ground and walls, spheres for colliders nearby. Only HeroToGroundDis can do
 * without physics and take the height from the loaded map instead. Nothing is kept between calls.
 */
#include "map/collision/GroundQueries.h"

#include <cmath>

#include "core/settings/LayerConstants.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/PhysicsQuery.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "map/MapDatas.h"

namespace brelm::BrelmTools {
namespace {

/// The highest ground that an actor stands on, above its own height.
constexpr VInt ms_groundDisThreshold = VInt::Two;

PhysicsHit groundBelow(const Vector3& start, float length) {
  return PhysicsQuery::ray(Ray(start, Vector3::down), length,
                           {.layers = static_cast<uint32_t>(LayerConstants::GroundLayerMask())});
}

List<Ptr<Collider>> collidersAround(const Vector3& pos, float radius, int layer) {
  return PhysicsQuery::overlapSphere(pos, radius, {.layers = static_cast<uint32_t>(layer)});
}

float GetAngelLimit(int needCheckAngelLv) { return needCheckAngelLv == 0 ? 5 : needCheckAngelLv == 1 ? 90 : 0; }

}  // namespace

Vector3 GetRayCastGroundPosition(const Vector3& rayxz) {
  // The ray starts at height 1000 whatever the y of the argument, so ground above that is not
  // found.
  const PhysicsHit hit = groundBelow({rayxz.x, 1000, rayxz.z}, PhysicsQuery::kEndless);
  return hit.collider ? Vector3(rayxz.x, hit.point.y + 0.1f, rayxz.z) : Vector3();
}

VInt HeroToGroundDis(const VInt3& heroPos, bool useRaycast) {
  if (useRaycast) {
    // Starting 10 above the position finds ground that the actor has sunk into. Without a hit the
    // answer is 0, not the actor's own height.
    const PhysicsHit hit = groundBelow(heroPos.vec3() + Vector3(0, 10, 0), 2000);
    return hit.collider ? VInt(hit.point.y) : VInt::zero;
  }
  // At height 1 a map height of 3 is taken, as it is just 2 above; 3.5 is not, and the answer is
  // 1.
  const VInt height = MapDatas::GetMapHeight(heroPos);
  return height - heroPos.y > ms_groundDisThreshold ? heroPos.y : height;
}

bool IsWallBetween(const Vector3& from, const Vector3& to) {
  const PhysicsFilter walls{.layers = static_cast<uint32_t>(LayerConstants::BuildingNoneIngoreAndDoorLayerMask()),
                            .ignoreTriggers = true};
  return PhysicsQuery::line(from, to, walls).collider != nullptr;
}

bool CheckHasCollider(const Ptr<Transform>& trans, float radius, int layer, std::string_view targetTag,
                      std::string_view targetTag_sec) {
  const auto isWanted = [&](const Ptr<Collider>& collider) {
    const SceneObject& object = *collider->object();
    return as<BoxCollider>(collider) && object.name().find("_a") == std::string::npos &&
           (object.tag() == targetTag || (!targetTag_sec.empty() && object.tag() == targetTag_sec));
  };
  const auto colliders = collidersAround(trans->position(), radius, layer);
  return std::any_of(colliders.begin(), colliders.end(), isWanted);
}

bool CheckHasCollider(const Vector3& pos, float radius, int layer) {
  const auto colliders = collidersAround(pos, radius, layer);
  return std::any_of(colliders.begin(), colliders.end(),
                     [](const auto& one) { return as<BoxCollider>(one) != nullptr; });
}

bool IsGetPosition(const Vector3& pos, const Vector3& targetPos, const Vector3& dir, int needCheckAngelLv) {
  // Without a direction no angle can be measured, so this comes before the test for nearness and
  // wins over it.
  if (pos != targetPos && dir == Vector3::zero) return false;
  const Vector3 delta = targetPos - pos;
  const Vector3 way = delta.normalized();
  // The limit is a squared length, so near means less than about 1.22 away, height included.
  if (Vector3(way.x, 0, way.z) == Vector3::zero || delta.lengthSquared() < 1.5f) return true;
  // Rounding can carry the cosine past 1, where there is no angle.
  const float cosine = std::clamp(dir.x * way.x + dir.y * 0 + dir.z * way.z, -1.0f, 1.0f);
  // For level 0 a target straight ahead has cosine 1 and angle 0, which is less than 5: false. One
  // straight behind has 180: true.
  return std::acos(cosine) * 57.29578f >= GetAngelLimit(needCheckAngelLv);
}

}  // namespace brelm::BrelmTools
