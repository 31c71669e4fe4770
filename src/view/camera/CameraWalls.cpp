/*
 * Classifies what a physics ray has hit and tests whether the space in front of an actor is free.
 * A hit without a collider counts as neither tagged nor ground.
 */
#include "view/camera/CameraWalls.h"

#include "actors/BaseSceneActor.h"
#include "core/settings/LayerConstants.h"
#include "engine/physics/Collider.h"
#include "engine/scene/SceneObject.h"

namespace brelm {

uint32_t CameraWalls::Mask() {
  return static_cast<uint32_t>(LayerConstants::BuildingLayerMask() | LayerConstants::GroundLayerMask());
}

bool CameraWalls::IsTagged(const PhysicsHit& hit) {
  return hit.collider && hit.collider->object()->tag() == CameraColliderTag;
}

bool CameraWalls::IsGround(const PhysicsHit& hit) {
  return hit.collider && hit.collider->object()->layer() == LayerConstants::Ground();
}

bool CameraWalls::HasRoomAhead(const BaseSceneActor& actor, const std::array<float, 3>& lengths, uint32_t layers,
                               bool taggedOnly) {
  constexpr float kTurns[] = {-30, 0, 45};
  const Vector3 chest = actor.GetViewPosition() + actor.GetViewUp();
  for (size_t i = 0; i < lengths.size(); ++i) {
    // Each length belongs to the turn with the same index: the first to 30 degrees left, the last
    // to 45 right.
    const Vector3 way = Rotation::angleAxis(kTurns[i], Vector3::up) * actor.GetViewForward();
    const PhysicsHit hit = PhysicsQuery::ray({chest, way}, lengths[i], {layers});
    // With taggedOnly, a ray whose hit lacks the tag counts as free.
    if (taggedOnly ? IsTagged(hit) : bool(hit.collider)) return false;
  }
  return true;
}

}  // namespace brelm
