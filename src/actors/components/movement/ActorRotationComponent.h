#pragma once
#include <optional>

#include "actors/components/SceneActorComponent.h"
#include "engine/base/SharedLogic.h"
#include "engine/math/Rotation.h"
#include "math/VInt3.h"

namespace brelm {

/// Which way an actor faces, twice: the view rotation, which its model shows, and the logic forward with its yaw, on
/// which all clients of a lockstep battle agree. On other maps logic reads the view. Only vehicles tilt.
///
/// Speeds are degrees per second; the largest VInt and infinity mean at once.
class ActorRotationComponent : public SceneActorComponent {
 public:
  void UnInitialize() override;
  void InitData(const Ptr<CreateActorParam>& data) override;
  /// An NPC of the scene turns back to how it was placed.
  void OnActorOutSight() override;

  // ---- The view

  const Rotation& GetRotation() const { return m_rotation; }
  const Vector3& GetViewForword() const { return _viewForward; }
  const VInt3& GetViewForwordVInt() const {
    SharedLogic::check("which way an actor is shown");
    return m_viewForwardVInt;
  }
  Vector3 GetViewRight() const { return m_rotation * Vector3::right; }
  Vector3 up() const { return m_rotation * Vector3::up; }
  const Vector3& EulerAngle() const;

  void SetRotation(const Rotation& rotation);
  /// The yaw alone counts.
  void SetRotation(float eulerX, float eulerY, float eulerZ, bool needSyncLogicRotation);
  void SetEulerAngle(const Vector3& degrees) { SetRotation(Rotation::euler(degrees)); }
  void SetForword(Vector3 forward);
  void FlyRotation(const Rotation& rotation) { SetRotation(rotation); }
  void LookAt(const Vector3& curPos, const Vector3& targetPos) { SetRotation(Rotation::look(targetPos - curPos)); }
  /// Takes over how the model is turned.
  void SyncViewRotation();
  void ResetIsRotationChanged() { m_isRotationChanged = false; }

  // ---- Turns of the view. The animated one ends some 16 degrees short; the interpolated one arrives.

  void LookDirection(const Vector3& dir, float speed);
  /// Not while dizzy or frozen.
  void LookAt(float rotY, float rotationSpeed);
  void LerpRotation(const Rotation& target, float rotateSpeed);
  void DisableLerpRotation() { m_enableRotationLerp = false; }
  void UpdateRotation(float deltaTime);
  void UpdateLerpRotation(float deltaTime);
  /// The logic turn in a lockstep battle, the animated one elsewhere.
  bool isRotating() const;
  /// As the view will stand after the turn that is under way, if any.
  const Rotation& GetGoalRotation() const;
  void SetIsRotating(bool isRotating) { animateRotation = isRotating; }

  // ---- Logic

  const VInt3& GetLogicForword() const;
  VInt3 GetLogicRight() const;
  VInt3 GetLogicEuler() const;
  Rotation GetLogicRotation() const { return Rotation::look(GetLogicForword().vec3()); }
  /// For an actor of which only a part turns: the model stays as it is.
  void SetLogicRotation(const Rotation& rotation);
  const VInt3& GetLockStepForward() const { return m_VectorLockStepForward; }
  const VInt3& GetLockStepEuler() const { return m_lockstepEuler; }
  void SetLockStepForward(VInt eulerY);
  void SetLockStepForward(VInt3 dir);

  /// Turns view and logic; not while dizzy, frozen or in slow motion.
  void LookAt(VInt rotY, VInt rotationSpeed);
  void LookDirectionLogic(const VInt3& dir, VInt speed);
  /// Starts the logic turn, the short way round.
  void SetToLogicEuler(VInt toEuler);
  void SetRotaEnable(bool enable);
  /// Only actors that the AI drives turn by ticks.
  void UpdateRotationLogic(VInt deltaTime);

  static float ViewSpeed(VInt speed) {
    return VInt::IsNaN(speed) ? std::numeric_limits<float>::infinity() : speed.scalar();
  }
  static bool CheckEulerIsUseful(const VInt3& dir) { return dir.x.v() != 0 || dir.z.v() != 0; }
  bool CheckCanRotateByActorControllState() const;
  /// Nor while it follows a path.
  bool CanRotate() const;

  bool m_isRotationChanged = false;

 private:
  void Store(const Rotation& rotation, const Vector3& forward);
  void AnimateTo(const Rotation& target, float speed);
  void TurnLogic(VInt yaw, VInt speed);
  bool IsLogged() const;

  Rotation m_rotation, m_originRotation;
  Vector3 _viewForward;
  VInt3 m_viewForwardVInt;
  /// Worked out when somebody asks.
  mutable std::optional<Vector3> _EulueAngle;

  bool animateRotation = false;
  Rotation toQuat;
  float rotateSpeed = 0;

  bool m_enableRotationLerp = false;
  Rotation m_targetRotation;
  float m_rotateSpeed = 0;

  VInt3 m_lockstepEuler, m_VectorLockStepForward;
  bool logicRotation = false;
  VInt toLogicEuler, logicRotateSpeed = VInt::MaxValue;
};

}  // namespace brelm
