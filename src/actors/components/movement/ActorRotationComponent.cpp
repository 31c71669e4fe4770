/*
 * Keeps an actor's facing in two copies that turn separately: a float rotation for the model and a
 * fixed-point yaw with its forward vector for logic. View turns go through `SetRotation` or
 * `SetForword` into `Store`; logic turns end in `SetLockStepForward`. A gradual turn stores a goal
 * and raises a flag, and one of the three update methods then carries it on, call by call, until
 * it clears that flag. Outside lockstep battles the logic getters answer from the view.
 */
#include "actors/components/movement/ActorRotationComponent.h"

#include "actors/SceneActor.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/states/MoveState.h"
#include "combat/skills/timeline/ActorFightLogicComponent.h"
#include "core/time/LockStep.h"
#include "core/tools/BrelmTools/Diagnostics.h"
#include "map/props/SceneTableData.h"

namespace brelm {
namespace {

constexpr int kTurnStackDepth = 15;

/// Vehicles tilt, everybody else stands upright. Scripts may keep the component for longer than its actor lives.
bool tilts(const SceneActor* owner) {
  if (!owner) throw InvalidOperation("the actor who was to turn has gone");
  return owner->IsVehicle();
}

}  // namespace

// ---- Life

void ActorRotationComponent::UnInitialize() {
  m_VectorLockStepForward = VInt3::zero;
  toLogicEuler = VInt::zero;
  logicRotateSpeed = VInt::MaxValue;
  m_isRotationChanged = logicRotation = animateRotation = m_enableRotationLerp = false;
  SceneActorComponent::UnInitialize();
}

// Whatever rotation is set by now is the one that `OnActorOutSight` restores, so the actor must
// have been turned before this runs.
void ActorRotationComponent::InitData(const Ptr<CreateActorParam>&) { m_originRotation = m_rotation; }

void ActorRotationComponent::OnActorOutSight() {
  const auto& attributes = GetOwner()->attributeComponent;
  if (attributes && attributes->sceneTableData && attributes->sceneTableData->m_sceneNPC) SetRotation(m_originRotation);
}

// ---- The view

void ActorRotationComponent::Store(const Rotation& rotation, const Vector3& forward) {
  m_rotation = rotation;
  _viewForward = forward;
  m_viewForwardVInt = VInt3(forward);
  // The cached angles belong to the old rotation; left in place, `EulerAngle` would go on
  // returning them. The flag below goes up even if the new rotation equals the old.
  _EulueAngle.reset();
  m_isRotationChanged = true;
}

const Vector3& ActorRotationComponent::EulerAngle() const {
  // The reference points into the cache, which the next `Store` empties, so copy the angles before
  // turning the actor.
  if (!_EulueAngle) _EulueAngle = m_rotation.eulerAngles();
  return *_EulueAngle;
}

void ActorRotationComponent::SetRotation(const Rotation& rotation) {
  const bool isTilted = !approximately(rotation.x, 0) || !approximately(rotation.z, 0);
  const Rotation kept = isTilted && !tilts(GetOwner()) ? Rotation::euler(0, rotation.eulerAngles().y, 0) : rotation;
  Store(kept, kept * Vector3::forward);
}

void ActorRotationComponent::SetRotation(float, float eulerY, float, bool needSyncLogicRotation) {
  SetRotation(Rotation::euler(0, eulerY, 0));
  if (needSyncLogicRotation) SetLockStepForward(VInt(eulerY));
}

void ActorRotationComponent::SetForword(Vector3 forward) {
  if (std::abs(forward.lengthSquared() - 1) > 0.001f) forward = forward.normalized();
  // Flattening shortens the vector, hence the second normalisation: (0, 0.6, 0.8) becomes (0, 0,
  // 0.8) and then (0, 0, 1).
  if (!approximately(forward.y, 0) && !tilts(GetOwner())) forward = Vector3(forward.x, 0, forward.z).normalized();
  Store(Rotation::look(forward), forward);
}

void ActorRotationComponent::SyncViewRotation() {
  const Rotation shown = m_OwnerActor->viewComponent->GetTransformRotation();
  if (shown != m_rotation) SetRotation(shown);
  // The model has it already.
  m_isRotationChanged = false;
}

// ---- Turns of the view

void ActorRotationComponent::AnimateTo(const Rotation& target, float speed) {
  toQuat = target;
  rotateSpeed = speed;
  animateRotation = true;
  // Both turns write the same rotation, so the interpolated one is cancelled lest it pull towards
  // its own goal.
  DisableLerpRotation();
}

void ActorRotationComponent::LookDirection(const Vector3& dir, float speed) {
  AnimateTo(Rotation::look({dir.x, 0, dir.z}), speed);
}

void ActorRotationComponent::LookAt(float rotY, float rotationSpeed) {
  if (GetOwner()->isBuffState()) return;
  const Rotation target = Rotation::euler(EulerAngle().x, rotY, EulerAngle().z);
  if (!std::isinf(rotationSpeed)) return AnimateTo(target, rotationSpeed);
  SetRotation(target);
  DisableLerpRotation();
}

void ActorRotationComponent::LerpRotation(const Rotation& target, float speed) {
  m_targetRotation = target;
  m_rotateSpeed = speed;
  m_enableRotationLerp = true;
}

void ActorRotationComponent::UpdateRotation(float deltaTime) {
  // The dot product of two unit quaternions is the cosine of half the angle between them: 0.99
  // means about 8.1 degrees, so a turn may end up to 16.2 short. The test precedes the step, so
  // the flag drops in the call after the one that came near enough.
  constexpr float kNearEnough = 0.99f;
  if (!animateRotation) return;
  // A rotation and its negative are the same turn.
  animateRotation = std::abs(Rotation::dot(m_rotation, toQuat)) < kNearEnough;
  if (animateRotation) SetRotation(Rotation::rotateTowards(m_rotation, toQuat, rotateSpeed * deltaTime));
}

void ActorRotationComponent::UpdateLerpRotation(float deltaTime) {
  if (!m_enableRotationLerp) return;
  const float angle = m_rotation == m_targetRotation ? 0 : Rotation::angle(m_rotation, m_targetRotation);
  // Dividing by the angle still left keeps the speed roughly even: at 180 degrees per second and
  // 0.1 s, 90 degrees left gives 18 / 90 = 0.2, and the next call 18 / 72 = 0.25. No angle left
  // counts as arrived, which also avoids dividing by zero.
  const float fraction = angle > 0 ? std::min(m_rotateSpeed * deltaTime / angle, 1.0f) : 1;
  m_enableRotationLerp = fraction < 1;
  SetRotation(Rotation::lerp(m_rotation, m_targetRotation, fraction));
}

bool ActorRotationComponent::isRotating() const { return LockStep::IsOn() ? logicRotation : animateRotation; }

const Rotation& ActorRotationComponent::GetGoalRotation() const {
  return animateRotation ? toQuat : m_enableRotationLerp ? m_targetRotation : m_rotation;
}

// ---- Logic

const VInt3& ActorRotationComponent::GetLogicForword() const {
  return LockStep::IsOn() ? m_VectorLockStepForward : m_viewForwardVInt;
}

void ActorRotationComponent::SetLogicRotation(const Rotation& rotation) {
  // Bypasses `Store`, so neither the model's rotation nor the changed flag is touched. Outside
  // lockstep battles `GetLogicForword` returns this direction until the next `Store` overwrites
  // it.
  m_viewForwardVInt = VInt3(rotation * Vector3::forward);
  SetLockStepForward(m_viewForwardVInt);
}

VInt3 ActorRotationComponent::GetLogicRight() const {
  const VInt3& forward = GetLogicForword();
  return {forward.z, forward.y, -forward.x};
}

VInt3 ActorRotationComponent::GetLogicEuler() const { return LockStep::IsOn() ? m_lockstepEuler : VInt3(EulerAngle()); }

void ActorRotationComponent::SetLockStepForward(VInt eulerY) {
  m_VectorLockStepForward = VInt3::forward.RotateY(IntMath::degToRad(eulerY));
  // The yaw is kept as given, not wrapped into one turn; `SetToLogicEuler` relies on yaws such as
  // 370 surviving here.
  m_lockstepEuler.y = eulerY;
}

void ActorRotationComponent::SetLockStepForward(VInt3 dir) {
  if (dir.sqrMagnitude().scalari() != 1) dir.Normalize();
  m_VectorLockStepForward = dir;
  m_lockstepEuler.y = IntMath::GetEulerYByDir(dir);
}

void ActorRotationComponent::TurnLogic(VInt yaw, VInt speed) {
  if (VInt::IsNaN(speed)) return SetLockStepForward(yaw);
  SetToLogicEuler(yaw);
  logicRotateSpeed = speed;
}

bool ActorRotationComponent::IsLogged() const { return LockStep::IsLogging() && GetOwner()->UsingAI1(); }

void ActorRotationComponent::LookAt(VInt rotY, VInt rotationSpeed) {
  const auto& fightLogic = GetOwner()->fightLogicComponent;
  if (!CheckCanRotateByActorControllState() || (fightLogic && fightLogic->SkillSlowRate() != VInt::One)) return;
  // The view has a check of its own and may decline while logic turns. `ViewSpeed` maps the
  // at-once marker to infinity, so both sides read it alike.
  LookAt(rotY.scalar(), ViewSpeed(rotationSpeed));
  TurnLogic(rotY, rotationSpeed);
  if (IsLogged()) {
    LockStep::Log(m_OwnerActor->m_uniqueID, " LookAt rotY:", rotY.ToString(),
                  BrelmTools::GetStackInfo(kTurnStackDepth));
  }
}

void ActorRotationComponent::LookDirectionLogic(const VInt3& dir, VInt speed) {
  // Without x or z there is no yaw to work out. The view is left alone here.
  if (!CheckEulerIsUseful(dir)) return;
  const VInt yaw = IntMath::GetEulerYByDir(dir);
  TurnLogic(yaw, speed);
  if (IsLogged()) {
    LockStep::Log(m_OwnerActor->m_uniqueID, " LookDir dir:", dir.ToString(), " euler:", yaw.ToString(),
                  BrelmTools::GetStackInfo(kTurnStackDepth));
  }
}

void ActorRotationComponent::SetToLogicEuler(VInt toEuler) {
  logicRotation = true;
  const VInt way = toEuler - m_lockstepEuler.y;
  // Whole turns that leave at most half of one.
  const int64_t excess = std::max<int64_t>(VInt::Abs(way).i - VInt::Num180.i, 0);
  // Rounds up to whole turns on the raw values. From yaw 350 to 10 the way is -340, the excess 160
  // and the result one turn, so the goal becomes 370 and the actor turns 20 degrees forward
  // instead of 340 back. A way of exactly 180 has no excess and stays.
  const VInt turns = VInt::Num360 * ((excess + VInt::Num360.i - 1) / VInt::Num360.i);
  toLogicEuler = way > VInt::zero ? toEuler - turns : toEuler + turns;
}

void ActorRotationComponent::SetRotaEnable(bool enable) {
  // Switching on resumes towards the goals last stored in `toQuat` and `toLogicEuler`.
  logicRotation = animateRotation = enable;
  if (IsLogged()) {
    LockStep::Log(m_OwnerActor->m_uniqueID, " SetRotaEnable logicRotation:", enable,
                  BrelmTools::GetStackInfo(kTurnStackDepth));
  }
}

void ActorRotationComponent::UpdateRotationLogic(VInt deltaTime) {
  if (!logicRotation || !GetOwner()->UsingAI1()) return;
  const VInt current = m_lockstepEuler.y, left = VInt::Abs(toLogicEuler - current);
  // The clamp prevents overshooting: at speed 100 and a tick of 0.1 s the step is 10 with 20
  // degrees left, but 5 with 5 left. As `left` is measured before the step, a tick that arrives
  // from further off still counts as turning, and the next one ends the turn.
  const VInt step = VInt::IsNaN(logicRotateSpeed) ? left : VInt::Clamp(logicRotateSpeed * deltaTime, VInt::zero, left);
  SetLockStepForward(toLogicEuler > current ? current + step : current - step);
  logicRotation = left >= VInt::Num0_1;
}

bool ActorRotationComponent::CheckCanRotateByActorControllState() const {
  const auto& attributes = GetOwner()->attributeComponent;
  return !attributes || !attributes->m_actorStateSnapshot.CheckInControll(EActorControllState::C_BuffUnControl);
}

bool ActorRotationComponent::CanRotate() const {
  const MoveState* move = MoveState::Of(GetOwner());
  return !(move && move->IsInNavigation()) && CheckCanRotateByActorControllState();
}

}  // namespace brelm
