#pragma once
#include <array>

#include "Ground.h"
#include "engine/math/Vector3.h"
#include "engine/physics/PhysicsQuery.h"

namespace brelm {

class BaseSceneActor;

/// What cameras keep out of: buildings and ground that carry this tag.
struct CameraWalls {
  static constexpr char CameraColliderTag[] = "cameraRotate";

  /// The two layers.
  static uint32_t Mask();
  static bool IsTagged(const PhysicsHit& hit);
  static bool IsGround(const PhysicsHit& hit);
  /// Whether three rays of these lengths are free, from the actor's chest to its front left, front and front right.
  static bool HasRoomAhead(const BaseSceneActor& actor, const std::array<float, 3>& lengths, uint32_t layers,
                           bool taggedOnly);
};

}  // namespace brelm
