#include "actors/components/movement/ActorMoveComponent.h"

#include "actors/LockStepRoles.h"
#include "actors/SceneActor.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/ActorController.h"
#include "actors/components/collision/ActorCollider.h"
#include "actors/components/collision/ActorColliderComponent.h"
#include "actors/components/collision/ActorShoveComponent.h"
#include "actors/kinds/CardActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/states/MoveState.h"
#include "ai/ActorBehaviorComponent.h"
#include "combat/damage/reactions/DamageState.h"
#include "core/time/LockStep.h"
#include "engine/navigation/Navigation.h"
#include "engine/scene/Clock.h"
#include "map/MapDatas.h"
#include "map/collision/GroundQueries.h"
#include "math/geometry/MathUtil.h"
#include "net/lockstep/LockStepManager.h"
#include "net/lockstep/LockStepNetMsgLogic.h"
#include "net/lockstep/actions/LockStepData.h"
#include "net/lockstep/actions/PlayerActions.h"
#include "sdk/account/CAccMgr.h"

namespace brelm {
namespace {

/// Gives the shape its pose; tells whether that is a new one on the ground.
bool follow(ActorColliderBase& shape, const VInt3& position, const VInt3& forward) {
  if (shape.m_pos.IsEqualXZ(position) && shape.m_forward.IsEqualXZ(forward)) return false;
  shape.UpdateData(position, forward);
  return true;
}

/// Whom a ship carries goes on from where it has brought him, unless he was placed or turned anew.
void goOnFromModel(ActorPositionComponent& position, ActorRotationComponent& rotation) {
  if (!position.m_isPosChanged) position.SyncViewPosition();
  if (!rotation.m_isRotationChanged) rotation.SyncViewRotation();
}

}  // namespace

ActorMoveComponent::ActorMoveComponent()
    : RotationComponent(AddInherentComponent<ActorRotationComponent>()),
      PositionComponent(AddInherentComponent<ActorPositionComponent>()),
      m_actuallyYPos([this] { return GetActuallyYPos(); }) {}

void ActorMoveComponent::UnInitialize() {
  SetRadius(VInt::zero);
  StoreColliders();
  ResetDeltaPosition();
  ResetDeltaLogicPosition();
  m_needSyncLockStepMove = m_isMonsterJump = false;
  m_nextSendMoveTime = 0;
  m_actuallyYPos.Dirty();
  SceneActorCompositeComponent::UnInitialize();
}

void ActorMoveComponent::OnActorInSight() {
  SceneActorCompositeComponent::OnActorInSight();
  UpdateMapActor();
  m_needSyncLockStepMove = true;
}

// ---- The two steps

void ActorMoveComponent::Update(float deltaTime) {
  if (m_OwnerActor->m_isPendant && m_OwnerActor->m_isInView()) goOnFromModel(*PositionComponent, *RotationComponent);
  const VInt3 wanted(std::exchange(m_DeltaPosition, Vector3::zero));
  if (LockStepNetMsgLogic::IsInStartingPhase()) return;

  const bool isLockStep = LockStep::IsOn();
  if (!isLockStep || m_OwnerActor->GetSceneActorType() == ActorType::Player) {
    const VInt3 delta = GetDeltaPosition(VInt(deltaTime), wanted, false);
    if (!delta.IsEqualXZ(VInt3::zero)) {
      PositionComponent->ApplyMove(delta);
      UpdatePositionNeedSyncLockStepMove();
    }
  }
  PositionComponent->LockStepUpdateMove(deltaTime);
  RotationComponent->UpdateRotation(deltaTime);
  RotationComponent->UpdateLerpRotation(deltaTime);
  UpdateViewMapActor();
  if (isLockStep) SendLockStepMove();
}

void ActorMoveComponent::UpdateLogic(VInt deltaTime) {
  if (!LockStep::IsOn()) return;
  RotationComponent->UpdateRotationLogic(deltaTime);
  const VInt3 delta = GetDeltaPosition(deltaTime, std::exchange(m_DeltaLogicPosition, VInt3::zero), true);
  if (delta != VInt3::zero) PositionComponent->UpdateMoveMentLogic(deltaTime, delta);
}

/// What the crowd makes of a move.
VInt3 ActorMoveComponent::GetDeltaPosition(VInt deltaTime, VInt3 delta, bool isLogic) {
  const SceneActor& owner = *GetOwner();
  VInt3 shove;
  if (owner.actorShoveComponent &&
      owner.actorShoveComponent->GetShoveVec(deltaTime, shove, isLogic || !LockStep::IsOn())) {
    delta += shove;
  }
  const auto& crowd = owner.actorColliderComponent;
  if (delta == VInt3::zero || !crowd) return delta;
  if (owner.StateType == ActorStateType::Skill) {
    if (!crowd->CanMove(delta, isLogic)) return VInt3::zero;
    if (owner.GetSceneActorType() != ActorType::Player) return delta;
  }
  return crowd->GetAvoidSceneBlockVec(delta, isLogic);
}

// ---- Placing and moving

void ActorMoveComponent::SetPostion(float x, float y, float z, bool syncLogicPosition) {
  PositionComponent->SetPostion(x, y, z, syncLogicPosition);
}

void ActorMoveComponent::SetRotation(const Vector3& euler, bool needSyncLogicRotation) {
  RotationComponent->SetRotation(euler.x, euler.y, euler.z, needSyncLogicRotation);
}

void ActorMoveComponent::OnActorTransfer(const VInt3& pos) {
  ResetDeltaPosition();
  ResetDeltaLogicPosition();
  const VInt ground = BrelmTools::HeroToGroundDis(pos, m_OwnerActor->m_isPendant);
  SetPostion(pos.x.scalar(), ground.scalar(), pos.z.scalar(), true);
}

void ActorMoveComponent::AddDeltaPosition(const Vector3& delta) {
  if (GetOwner()->StateType != ActorStateType::Compete) m_DeltaPosition += delta;
}

void ActorMoveComponent::AddDeltaLogicPosition(const VInt3& delta) {
  if (!LockStep::IsOn()) return;
  m_DeltaLogicPosition += delta;
  if (LockStep::IsLogging()) {
    LockStep::Log(m_OwnerActor->m_uniqueID, " DtPos ", delta.GetHashCodeString(), " ",
                  m_DeltaLogicPosition.GetHashCodeString());
  }
}

void ActorMoveComponent::UpdateForwardPosOnFly() {
  constexpr float kFlySpeed = 5;
  const Vector3& forward = RotationComponent->GetViewForword();
  const Vector3 way = Vector3(forward.x, 0, forward.z).normalized();
  if (way != Vector3::zero) PositionComponent->SetPostion(GetPosition() + way * kFlySpeed * Clock::delta(), false);
}

// ---- Turning

void ActorMoveComponent::RotateDirection(VInt3 dir, VInt rotationSpeed) {
  if (!RotationComponent->CanRotate() || GetOwner()->isBuffState()) return;
  dir.y = VInt::zero;
  if (VInt::IsNaN(rotationSpeed)) {
    SetForword(dir.normalized().vec3());
  } else {
    RotationComponent->LookDirection(dir.vec3(), rotationSpeed.scalar());
  }
  if (IsLockStepHero()) return SendTurn(dir);
  if (!LockStepRoles::IsSteeredByPlayer(*GetOwner())) RotationComponent->LookDirectionLogic(dir, rotationSpeed);
}

void ActorMoveComponent::LookAt(const VInt3& pos, VInt rotationSpeed) {
  if (!RotationComponent->CanRotate()) return;
  const VInt3 way = pos - GetLogicPosition();
  LookAt(pos.vec3(), ActorRotationComponent::ViewSpeed(rotationSpeed));
  if (IsLockStepHero()) return SendTurn({way.x, VInt::zero, way.z});
  // Another player's card turns with his report, as it does on his own client.
  if (!LockStepRoles::IsSteeredByPlayer(*GetOwner())) RotationComponent->LookDirectionLogic(way, rotationSpeed);
}

void ActorMoveComponent::LookAt(const Vector3& pos, float rotationSpeed) {
  if (GetOwner()->isBuffState()) return;
  if (m_OwnerActor->viewComponent) m_OwnerActor->viewComponent->UpdateHeadLookAtParams(pos, rotationSpeed);
  if (std::isinf(rotationSpeed)) {
    LookAt(Vector3(pos.x, GetPosition().y, pos.z));
  } else {
    RotationComponent->LookDirection(pos - GetPosition(), rotationSpeed);
  }
}

// ---- Size and distances

ActorColliderBase* ActorMoveComponent::collider() const { return m_collider.get(); }
ActorColliderBase* ActorMoveComponent::colliderLogic() const { return m_colliderLogic.get(); }
ActorController* ActorMoveComponent::m_actorController() const {
  return GetOwner() ? GetOwner()->m_ActorController.get() : nullptr;
}

VInt ActorMoveComponent::GetActuallyYPos() const {
  const ActorController* controller = m_actorController();
  if (!controller) return GetLogicPosition().y;
  return GetLogicPosition().y + (LockStep::IsOn() ? controller->m_HeightLogic : controller->height());
}

VInt ActorMoveComponent::GetDistanceToView(const VInt3& position) const {
  return MathUtil::Get2DDistance(GetLogicPosition(), position, MathUtil::AxleType::y) - radius();
}

VInt ActorMoveComponent::GetDistanceToView(BaseSceneActor* actor, VInt offsetDistance) const {
  if (!actor) return VInt::MaxValue;
  const VInt3 from = GetLogicPosition() + RotationComponent->GetLogicForword() * offsetDistance;
  return MathUtil::Get2DDistance(from, actor->GetLogicPosition(), MathUtil::AxleType::y) - actor->GetViewRadius();
}

bool ActorMoveComponent::IsReachedDestination(const VInt3& destPos, VInt stopDistance, VInt& remainingDistance) const {
  remainingDistance = VInt3::DistanceSqr2D(destPos, GetLogicPosition());
  return remainingDistance < stopDistance;
}

std::optional<List<Vector3>> ActorMoveComponent::CalculateNavPath(const Vector3& endPos) const {
  NavigationPath path = Navigation::path(GetPosition(), endPos);
  if (path.status != NavigationPath::Status::Complete) return std::nullopt;
  return std::move(path.corners);
}

// ---- The model and the map

void ActorMoveComponent::SyncViewPositionAndRotation() {
  PositionComponent->SyncViewPosition();
  RotationComponent->SyncViewRotation();
}

void ActorMoveComponent::ResetPositionAndRotationChanged() {
  PositionComponent->ResetIsPosChanged();
  RotationComponent->ResetIsRotationChanged();
}

void ActorMoveComponent::SyncViewAndUpdateY() {
  SyncViewPositionAndRotation();
  PositionComponent->UpdateHeight(m_isMonsterJump);
}

void ActorMoveComponent::UpdateMapActor() {
  const auto& shape = m_colliderLogic ? m_colliderLogic : m_collider;
  const VRect bound = shape ? shape->GetBound() : VRect(GetLogicPosition().xz(), VInt2(radius(), radius()));
  MapDatas::Instance()->UpdateMapActor(m_OwnerActor, bound);
}

void ActorMoveComponent::UpdateViewMapActor() {
  if (!m_collider) return;
  const bool hasMoved =
      follow(*m_collider, PositionComponent->GetPositionVInt(), RotationComponent->GetViewForwordVInt());
  if (hasMoved && !LockStep::IsOn() && m_OwnerActor->IsInSight()) UpdateMapActor();
}

void ActorMoveComponent::UpdateLogicMapActor() {
  if (m_colliderLogic && !follow(*m_colliderLogic, GetLogicPosition(), RotationComponent->GetLogicForword())) return;
  if (LockStep::IsOn()) UpdateMapActor();
}

// ---- The other clients

bool ActorMoveComponent::IsLockStepHero() const { return LockStep::IsOn() && LockStepRoles::IsHeroHere(m_OwnerActor); }

void ActorMoveComponent::SendTurn(const VInt3& direction) const {
  LockStepNetMsgLogic::SendClientAction(
      LockStepActionType::ePlayer_MoveDir,
      LockStepMoveDirData(direction.normalized().vec3(), GetLogicPosition().vec3(), false));
}

void ActorMoveComponent::UpdatePositionNeedSyncLockStepMove() {
  if (IsLockStepHero() && PositionComponent->NeedSyncPos()) m_needSyncLockStepMove = true;
}

void ActorMoveComponent::SendLockStepMove() {
  constexpr float ms_sendMoveInterval = 0.066f;
  const SceneActor* hero = GetOwner();
  if (!LockStepRoles::IsHeroHere(hero) || (hero->behaviorComponent && hero->behaviorComponent->OffLinePlayer)) return;
  // His last reports may have gone with the link. He repeats them when he has seen what became of him meanwhile.
  const bool isCatchingUp = LockStepNetMsgLogic::IsCatchingUp();
  if (isCatchingUp || RotationComponent->m_isRotationChanged) m_needSyncLockStepMove = true;
  // Where a captive is, everybody knows from his captor.
  if (DamageState::IsCaught(hero)) m_needSyncLockStepMove = false;
  const double now = Clock::realTime();
  if (isCatchingUp || now < m_nextSendMoveTime) return;

  const auto send = [](const LockStepMoveDirData& report) {
    return LockStepNetMsgLogic::SendClientAction(LockStepActionType::ePlayer_MoveDir, report);
  };
  const MoveState* move = MoveState::Of(hero);
  if (m_needSyncLockStepMove &&
      send({RotationComponent->GetViewForword(), GetPosition(), move && move->m_IsMoving})) {
    m_needSyncLockStepMove = false;
    m_nextSendMoveTime = now + ms_sendMoveInterval;
  }
  // Whoever was struck as he ran, or cast a skill, has not told that he stopped.
  const auto* card = dynamic_cast<const CardActor*>(hero);
  if (card && card->StateType == ActorStateType::Idle && LockStepManager::Instance()->m_move->OwesStop(card->Rid()))
    send(LockStepMoveDirData::Stop());
}

}  // namespace brelm
