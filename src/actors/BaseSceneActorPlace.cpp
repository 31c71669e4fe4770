#include "actors/BaseSceneActor.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/creation/CreateActorParam.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "core/logging/EditorDebug.h"

// Where an actor is and which way it looks.

namespace brelm {

namespace {

/// Out of sight no frame moves the model, and a card that waits for its turn would stay standing in the fight.
void bringModelAlong(const BaseSceneActor& actor) {
  if (!actor.IsInSight() && actor.viewComponent) actor.viewComponent->SyncTransformPositionAndRotation();
}

}  // namespace

Vector3 BaseSceneActor::GetPosition() const {
  if (moveComponent) return moveComponent->GetPosition();
  return _actorParam ? _actorParam->m_position : Vector3::zero;
}

VInt3 BaseSceneActor::GetLogicPosition() const {
  return moveComponent ? moveComponent->GetLogicPosition() : VInt3(GetPosition());
}

void BaseSceneActor::SetPosition(const Vector3& position) {
  if (moveComponent) {
    moveComponent->PositionComponent->SetPostion(position, false);
    return bringModelAlong(*this);
  }
  if (!_actorParam) return EditorDebug::LogError("CreateActorParam   is Null");
  _actorParam->m_position = position;
}

void BaseSceneActor::SetLogicPosition(const VInt3& pos, bool needSyncViewPosition) {
  if (!moveComponent) return SetPosition(pos.vec3());
  moveComponent->PositionComponent->SetLogicPosition(pos, needSyncViewPosition);
  bringModelAlong(*this);
}

Rotation BaseSceneActor::GetRotation() const {
  if (moveComponent) return moveComponent->RotationComponent->GetRotation();
  return _actorParam ? Rotation::euler(_actorParam->m_rotation) : m_rotation;
}

void BaseSceneActor::SetViewRotation(const Rotation& rotation) {
  m_rotation = rotation;
  if (moveComponent) moveComponent->RotationComponent->SetRotation(rotation);
}

Vector3 BaseSceneActor::GetViewForward() const {
  return moveComponent ? moveComponent->RotationComponent->GetViewForword() : Vector3::zero;
}

Vector3 BaseSceneActor::GetViewUp() const {
  return moveComponent ? moveComponent->RotationComponent->up() : Vector3::zero;
}

Vector3 BaseSceneActor::GetViewRight() const {
  return moveComponent ? moveComponent->RotationComponent->GetViewRight() : Vector3::right;
}

VInt3 BaseSceneActor::GetLogicForward() const {
  return moveComponent ? moveComponent->RotationComponent->GetLogicForword() : VInt3::zero;
}

VInt3 BaseSceneActor::GetLogicRight() const {
  return moveComponent ? moveComponent->RotationComponent->GetLogicRight() : VInt3::right;
}

VInt3 BaseSceneActor::GetLogicEulerAngel() const {
  return moveComponent ? moveComponent->RotationComponent->GetLogicEuler() : VInt3::zero;
}

Vector3 BaseSceneActor::GetViewEulerAngel() const {
  if (moveComponent) return moveComponent->RotationComponent->EulerAngle();
  return _actorParam ? _actorParam->m_rotation : Vector3::zero;
}

void BaseSceneActor::SetViewEulerAngel(const Vector3& degrees) {
  if (moveComponent) return moveComponent->RotationComponent->SetEulerAngle(degrees);
  if (_actorParam) _actorParam->m_rotation = degrees;
}

Vector3 BaseSceneActor::GetViewLocalEulerAngel() const {
  return viewComponent ? viewComponent->GetLocalEulerAngles() : GetViewEulerAngel();
}

void BaseSceneActor::SetViewLocalEulerAngel(const Vector3& degrees) {
  if (viewComponent) viewComponent->SetLocalEulerAngles(degrees);
}

VInt BaseSceneActor::GetViewRadius() const { return moveComponent ? moveComponent->radius() : VInt::PointFive; }

void BaseSceneActor::OnActorEnableCorrectHeight(bool enable) {
  if (moveComponent) moveComponent->OnActorEnableCorrectHeight(enable);
}

VInt BaseSceneActor::RefreshLogicDistHeroSqLogic(const VInt3& heroPos) {
  m_DistHeroSqLogic = VInt3::DistanceSqr2D(GetLogicPosition(), heroPos);
  m_DistHeroSq = m_DistHeroSqLogic.scalar();
  return m_DistHeroSqLogic;
}

}  // namespace brelm
