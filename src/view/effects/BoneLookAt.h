#pragma once
#include "Ground.h"
#include "engine/math/Vector3.h"

namespace engine {
class Transform;
}

namespace brelm {

enum class LookAtState { None = 0, Following = 1, Stay = 2, Recover = 3 };

/// Turns a head towards a point, as far as a neck goes.
class HeadLookAt : public Object {
 public:
  void UpdateLookAt(const Vector3& target, float deltaTime);
  void RecoverPose();

  Ptr<Transform> lookAtBone;
  LookAtState lookAtState = LookAtState::None;
};

/// The same for an eye.
class EyeLookAt : public Object {
 public:
  void UpdateLookAt(const Vector3& target, float deltaTime);
  void RecoverPose();

  Ptr<Transform> lookAtBone;
  LookAtState lookAtState = LookAtState::None;
};

}  // namespace brelm
