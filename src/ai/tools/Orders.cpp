// What the AI tells an actor to do.
#include "actors/LockStepRoles.h"
#include "actors/SceneActor.h"
#include "actors/components/ActorController.h"
#include "actors/components/collision/ActorColliderComponent.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/states/StateEvents.h"
#include "ai/ActorBehaviorComponent.h"
#include "ai/ActorBehaviorTools.h"
#include "ai/AiWorld.h"
#include "core/time/LockStep.h"
#include "core/tools/BrelmTools/Diagnostics.h"
#include "engine/navigation/Navigation.h"
#include "map/paths/AStarFindPath.h"
#include "net/lockstep/LockStepNetMsgLogic.h"
#include "net/lockstep/actions/LockStepData.h"
#include "sdk/account/CAccMgr.h"

namespace brelm {
namespace {

constexpr VInt kDefaultStopDistance = Constants::DEFAULT_NAV_STOPPING_DISTANCE_VINT;

void noteSide(SceneActor& actor, EMoveDirection side) {
  if (actor.m_ActorController) actor.m_ActorController->m_enumMoveDir = side;
}

/// The events are new ones: the shared ones keep the speed and the stop distance of whoever used them last.
MoveEvent moveOrder(const VInt3& dir, EMoveType moveType) {
  MoveEvent order;
  order.m_MoveDir = dir;
  order.m_moveType = moveType;
  order.m_keepMoving = true;
  return order;
}

NavEvent pathOrder(List<VInt3> path, EMoveType moveType, VInt stopDis) {
  NavEvent order;
  order.m_IsMutiPos = true;
  order.m_desPosList = std::move(path);
  order.m_moveType = moveType;
  order.m_stopDis = stopDis;
  return order;
}

void moveStraight(SceneActor& actor, const VInt3& destination, EMoveType moveType, VInt speed) {
  constexpr VInt kTooFar = 500;
  const VInt3 way = destination - actor.GetLogicPosition();
  if (VInt::Abs(way.x) >= kTooFar || VInt::Abs(way.z) >= kTooFar) return;
  MoveEvent order = moveOrder(VInt3(way.x, VInt::zero, way.z).normalized(), moveType);
  order.m_MovePos = destination;
  order.m_MoveSpeed = speed;
  actor.TryChangeState(order);
  noteSide(actor, EMoveDirection::Forward);
}

List<VInt3> gridPath(const SceneActor& actor, const VInt3& from, const VInt3& to) {
  return AStarFindPath::Instance()->FindPath(from, to, actor.GetSceneActorType() == ActorType::Player);
}

}  // namespace

// ---- Straight moves

void ActorBehaviorTools::MoveToTarget(SceneActor* actor, SceneActor* targetActor, VInt moveSpeed, EMoveType moveType) {
  if (actor && targetActor) moveStraight(*actor, targetActor->GetLogicPosition(), moveType, moveSpeed);
}

void ActorBehaviorTools::MoveToPos(SceneActor* actor, const VInt3& targetPos, EMoveType moveType) {
  if (actor) moveStraight(*actor, targetPos, moveType, VInt::MaxValue);
}

void ActorBehaviorTools::SetMoveState(SceneActor* actor, const VInt3& moveDir, EMoveType moveType,
                                      EMoveDirection moveDirType) {
  if (!actor) return;
  actor->TryChangeState(moveOrder(moveDir, moveType));
  noteSide(*actor, moveDirType);
}

// ---- Ways round obstacles

void ActorBehaviorTools::SetNavState(SceneActor* actor, const VInt3& targetPos, EMoveType moveType) {
  SetNavState(actor, targetPos, moveType, VInt::zero, kDefaultStopDistance);
}

void ActorBehaviorTools::SetNavState(SceneActor* actor, SceneActor* targetActor, EMoveType moveType) {
  SetNavState(actor, targetActor, VInt::zero, kDefaultStopDistance, moveType);
}

void ActorBehaviorTools::SetNavState(SceneActor* actor, SceneActor* targetActor, VInt speedAdd, VInt stopDis,
                                     EMoveType) {
  if (targetActor) SetNavState(actor, targetActor->GetLogicPosition(), EMoveType::Run, speedAdd, stopDis);
}

void ActorBehaviorTools::SetNavState(SceneActor* actor, const VInt3& targetPos, EMoveType moveType, VInt speedAdd,
                                     VInt stopDis) {
  if (!CheckCanUseNav(actor, targetPos)) return MoveToPos(actor, targetPos, moveType);
  if (CheckNeedAStar()) return SetLogicNav(actor, targetPos, moveType);
  SetNavState(actor, targetPos, moveType, speedAdd, stopDis, SceneNavType::None);
}

void ActorBehaviorTools::SetNavState(SceneActor* actor, const VInt3& targetPos, EMoveType moveType, VInt speedAdd,
                                     VInt stopDis, SceneNavType) {
  if (!actor) return;
  NavEvent order =
      pathOrder(AStarFindPath::Instance()->FindPath(actor->GetLogicPosition(), targetPos), moveType, stopDis);
  order.m_speedAdd = speedAdd;
  actor->TryChangeState(order);
  noteSide(*actor, EMoveDirection::Forward);
}

void ActorBehaviorTools::SetLogicNav(SceneActor* actor, const VInt3& pos, EMoveType moveType) {
  if (!actor) return;
  if (LockStep::IsLogging()) AiWorld::LogFor(*actor, " SetLogicNav  ", BrelmTools::GetStackInfo(7));
  if (actor->behaviorComponent && !actor->behaviorComponent->CanStartAStar(pos)) return;
  AiWorld::LogFor(*actor, " CanStartAStar()");

  const VInt3 from = actor->GetLogicPosition();
  NavEvent order = pathOrder(gridPath(*actor, from, pos), moveType, kDefaultStopDistance);
  order.m_isAStarNav = true;
  if (LockStep::IsLogging())
    AiWorld::LogFor(*actor, " SetLogicNav pos:", from.GetHashCodeString(), " destPos:", pos.GetHashCodeString(),
                    " listCnt:", order.m_desPosList.count());
  if (!order.m_desPosList.empty()) actor->TryChangeState(order);
}

void ActorBehaviorTools::SetMutiPosNav(SceneActor* actor, const List<VInt3>& posList, VInt stopDis,
                                       EMoveType moveType) {
  if (!actor) return;
  List<VInt3> path;
  VInt3 from = actor->GetLogicPosition();
  for (const VInt3& to : posList) {
    path.addRange(CheckNeedAStar() ? gridPath(*actor, from, to) : AStarFindPath::Instance()->FindPath(from, to));
    from = to;
  }
  actor->TryChangeState(pathOrder(std::move(path), moveType, stopDis));
}

bool ActorBehaviorTools::CheckCanUseNav(SceneActor* actor, const VInt3& targetPos) {
  constexpr float kMeshReach = 2;
  if (!actor || actor->m_isPendant || (actor->behaviorComponent && !actor->behaviorComponent->CanUseNav()))
    return false;
  if (Vector3 onMesh; !Navigation::nearestPoint(targetPos.vec3(), kMeshReach, onMesh)) return false;
  return !actor->actorColliderComponent ||
         actor->actorColliderComponent->CanMove(actor->GetLogicForward(), /*isLogic=*/true);
}

bool ActorBehaviorTools::CheckNeedAStar() { return LockStep::IsOn(); }

// ---- Standing and turning

void ActorBehaviorTools::SetIdleEvent(SceneActor* actor) {
  if (!actor) return;
  noteSide(*actor, EMoveDirection::None);
  const bool isSharedHero = LockStep::IsOn() && LockStepRoles::IsHeroHere(actor);
  if (isSharedHero)
    LockStepNetMsgLogic::SendClientAction(LockStepActionType::ePlayer_MoveDir, LockStepMoveDirData::Stop());
  if (actor->StateType != ActorStateType::Idle) actor->TryChangeState(IdleEvent::Default());
  // Unlike his steps, his guard is never ahead of the server. It has come down if all clients have said so.
  if (isSharedHero && actor->StateType == ActorStateType::Block)
    LockStepNetMsgLogic::SendClientAction(LockStepActionType::ePlayer_Block, LockStepBlockData(Vector3::zero, false));
}

bool ActorBehaviorTools::CheckCanMoveByDir(SceneActor* actor, EMoveDirection dir, VInt dis, int layerMask) {
  return actor && actor->m_ActorController && actor->m_ActorController->CheckCanMoveByDir(dir, dis, layerMask);
}

void ActorBehaviorTools::SetLookAtTarget(SceneActor* actor, SceneActor* target, VInt speed) {
  if (!actor || !target || !actor->moveComponent) return;
  if (actor->StateType == ActorStateType::Damage || actor->StateType == ActorStateType::Dead) return;
  actor->moveComponent->LookAt(target->GetLogicPosition(), speed);
}

void ActorBehaviorTools::LookAtTargetWithOffsetAngle(SceneActor* actor, SceneActor* target, VInt speed,
                                                     VInt offsetAngle) {
  if (target) LookAtPosWithOffsetAngle(actor, target->GetLogicPosition(), speed, offsetAngle);
}

void ActorBehaviorTools::LookAtPosWithOffsetAngle(SceneActor* actor, const VInt3& targetPos, VInt speed,
                                                  VInt offsetAngle) {
  if (actor && actor->moveComponent)
    actor->moveComponent->RotateDirection((targetPos - actor->GetLogicPosition()).RotateY(offsetAngle.scalari()),
                                          speed);
}

}  // namespace brelm
