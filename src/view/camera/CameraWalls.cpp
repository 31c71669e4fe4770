#include "view/camera/CameraWalls.h"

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

}  // namespace brelm
