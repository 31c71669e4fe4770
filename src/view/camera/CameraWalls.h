#pragma once
#include "Ground.h"
#include "engine/math/Vector3.h"
#include "engine/physics/PhysicsQuery.h"

namespace brelm {

/// What cameras keep out of: buildings and ground that carry this tag.
struct CameraWalls {
  static constexpr char CameraColliderTag[] = "cameraRotate";

  /// The two layers.
  static uint32_t Mask();
  static bool IsTagged(const PhysicsHit& hit);
  static bool IsGround(const PhysicsHit& hit);
};

}  // namespace brelm
