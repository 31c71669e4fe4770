#pragma once

#include "Ground.h"
#include "engine/base/Ptr.h"
#include "engine/math/Rotation.h"

namespace engine {
class Transform;
}

namespace brelm {

enum class eLookAtState { none = 0, following = 1, stay = 2, recover = 3 };

/// Turns a bone towards a point, on top of its animated pose and anew in every frame. Bones look along their -x.
class BoneLookAtBase : public Object {
 public:
  /// There is nothing to undo: without updates the animation has the bone again.
  virtual void RecoverPose() {}
  /// Nothing without a bone.
  virtual void UpdateLookAt(const Vector3& /*target*/, float /*deltaTime*/) {}

  Ptr<Transform> lookAtBone;
  /// Degrees in a second.
  float followSpeed = 120, recoverSpeed = 80;
  eLookAtState lookAtState = eLookAtState::none;

 protected:
  Vector3 WorldRotateAxis() const;
  Vector3 LocalRotateAxis() const;

  Rotation m_curRotate;
};

/// A head follows from the start angle on, goes no further than the stay angle, and lets go at the recover angle.
class HeadLookAt : public BoneLookAtBase {
 public:
  void UpdateLookAt(const Vector3& target, float deltaTime) override;

  float startLookAtAngle = 4, stayLookAtAngle = 40, recoverLookAtAngle = 80;
};

/// An eye turns further sideways than up and down. It lets go when it is given the state `recover` of its head.
class EyeLookAt : public BoneLookAtBase {
 public:
  void UpdateLookAt(const Vector3& target, float deltaTime) override;

  float maxLookAtAngleX = 18, maxLookAtAngleY = 1.6f;

 private:
  Rotation GoalFor(const Vector3& target) const;
};

}  // namespace brelm
