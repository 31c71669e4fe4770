#include "actors/components/movement/ActorPositionComponent.h"

#include "actors/LockStepRoles.h"
#include "actors/components/collision/ActorColliderComponent.h"
#include "actors/components/collision/WallSlide.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/data/MonsterData.h"
#include "actors/kinds/CardActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/states/ActorStateType.h"
#include "battle/statistics/FightInfoReportHelper.h"
#include "core/events/EventSys.h"
#include "core/settings/Constants.h"
#include "core/settings/LayerConstants.h"
#include "core/time/LockStep.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/base/SharedLogic.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsQuery.h"
#include "engine/scene/Clock.h"
#include "lua/CacheLuaVariable.h"
#include "map/MapDatas.h"
#include "map/collision/GroundQueries.h"
#include "map/collision/MapCollision.h"
#include "net/lockstep/LockStepManager.h"
#include "net/lockstep/LockStepNetMsgLogic.h"
#include "view/effects/AirWallFXMono.h"

namespace brelm {
namespace {

/// The states in which a card's player decides where it goes, and those in which the fight does.
constexpr int ms_syncPosStateMask = ActorStateType::Move | ActorStateType::Skill | ActorStateType::Block;
constexpr int ms_selfPosLerpMask = ActorStateType::Damage | ActorStateType::UnControl | ActorStateType::RollUp;
constexpr int ms_posLerpMask = ms_syncPosStateMask | ms_selfPosLerpMask;

// How fast the view chases, as a part of the way per second: that of cards, and more for each second of a long lag.
constexpr float ms_lerpSpeedLowLag = 4, ms_lerpSpeedHighLag = 25, ms_highLagTime = 0.3f, kMonsterLerpSpeed = 10;
/// For how long the chase goes on after the last logic move, and after a reconnection.
constexpr float ms_deferLerpPosTime = 0.1f, RELOGIN_LOCKSTEP_TIME = 2;

constexpr VInt kLongestStep = 3;

}  // namespace

// ---- Life

void ActorPositionComponent::Initialize() {
  // A placement at height 0 must not inherit the last actor's height.
  m_VectorLockStepPosition = VInt3::zero;
  if (!LockStep::IsOn()) return;
  EventSys::AddHandler(EEventType::ReconnectDataRefresh, weakly(this, &ActorPositionComponent::ReloginTeamHandle));
  m_isRegisterEvents = true;
}

void ActorPositionComponent::UnInitialize() {
  if (m_isRegisterEvents) EventSys::RemoveHander(this);
  m_lastMoveFrame = -1;
  m_lerpPosDelayStopTime = -1;
  m_flastCheckSinceStartup = 0;
  m_isPosChanged = false;
  m_isEnableCheckFall = true;
  SceneActorComponent::UnInitialize();
}

void ActorPositionComponent::InitData(const Ptr<CreateActorParam>&) {
  m_VectorLockStepPosition.y = MapDatas::GetMapHeight(m_VectorLockStepPosition);
  m_isEnableCheckFall = true;
  SetPostion(m_VectorLockStepPosition.vec3(), false);
}

void ActorPositionComponent::OnActorOutSight() {
  if (const auto& map = MapDatas::InstanceIfExists()) map->RemoveMapActor(m_OwnerActor);
}

void ActorPositionComponent::ReloginTeamHandle(const Ptr<Object>&, const Ptr<Object>&) {
  if (m_OwnerActor->IsInSight()) m_lerpPosDelayStopTime = Clock::realTime() + RELOGIN_LOCKSTEP_TIME;
}

// ---- The two positions

void ActorPositionComponent::SetPostion(const Vector3& position, bool syncLogicPosition) {
  m_isPosChanged = true;
  _position = position;
  m_positionVInt = VInt3(position);
  if (syncLogicPosition) SetLogicPosition(m_positionVInt, false);
}

void ActorPositionComponent::SetPosY(float y) {
  if (y > 0) SetPostion(_position.x, y, _position.z, false);
}

void ActorPositionComponent::SyncViewPosition() {
  const Vector3 shown = m_OwnerActor->viewComponent->GetTransformPosition();
  if (shown != _position) SetPostion(shown, false);
  // Written back over the model, it would hold a rider where his ship was.
  m_isPosChanged = false;
}

bool ActorPositionComponent::NeedSyncPos() const {
  return m_isPosChanged && (GetOwner()->StateType & ms_syncPosStateMask);
}

const VInt3& ActorPositionComponent::GetLogicPosition() const {
  return LockStep::IsOn() ? m_VectorLockStepPosition : m_positionVInt;
}

void ActorPositionComponent::SetLogicPosition(const VInt3& pos, bool needSyncViewPosition) {
  SetLockStepPositon(pos.x.v(), pos.y.v(), pos.z.v());
  if (!needSyncViewPosition) return;
  SetPostion(m_VectorLockStepPosition.vec3(), false);
  // As in lockstep battles his shape comes along at once. Left behind, it would push whoever stands there.
  if (!LockStep::IsOn()) m_OwnerActor->moveComponent->UpdateViewMapActor();
}

void ActorPositionComponent::SetLockStepPositon(int32_t x, int32_t y, int32_t z) {
  m_VectorLockStepPosition = {VInt::Raw(x), y != 0 ? VInt::Raw(y) : m_VectorLockStepPosition.y, VInt::Raw(z)};
  m_lastMoveFrame = LockStep::Frame();
  if (LockStep::IsOn()) UpdateMapActorByLogicPosition();
}

bool ActorPositionComponent::IsStopMoveLogic() const { return m_lastMoveFrame < LockStep::Frame(); }
void ActorPositionComponent::UpdateMapActorByLogicPosition() { m_OwnerActor->moveComponent->UpdateLogicMapActor(); }

// ---- Steps

void ActorPositionComponent::ApplyMove(const VInt3& moveVec) { _ApplyMove(moveVec, m_positionVInt, false); }
void ActorPositionComponent::ApplyMoveOnLogic(const VInt3& moveDelta) {
  _ApplyMove(moveDelta, m_VectorLockStepPosition, true);
}

void ActorPositionComponent::UpdateMoveMentLogic(VInt, const VInt3& deltaPos) {
  ApplyMoveOnLogic(deltaPos);
  m_VectorLockStepPosition.y = MapDatas::GetMapHeight(m_VectorLockStepPosition);
  // Missed frames pass too quickly for the chase.
  if (LockStepNetMsgLogic::IsCatchingUp()) SetPostion(m_VectorLockStepPosition.vec3(), false);
  if (m_OwnerActor->GetSceneActorType() != ActorType::Player && !(GetOwner()->StateType & ms_posLerpMask)) {
    m_lerpPosDelayStopTime = Clock::realTime() + ms_deferLerpPosTime;
  }
}

void ActorPositionComponent::_ApplyMove(VInt3 moveDelta, VInt3 nowPos, bool isLogic) {
  VInt length = moveDelta.magnitude();
  if (length <= VInt::zero) return;
  const VInt3 dir = moveDelta / length;
  if (length > kLongestStep) {
    const VInt flatSqr = dir.sqrMagnitude2D();
    if (flatSqr > VInt::Two || flatSqr < VInt::zero) return;  // It has overflowed.
    length = kLongestStep;
    moveDelta = dir * length;
    // Everybody counts the steps that all have seen.
    if (isLogic || !LockStep::IsOn()) ReportCutStep(moveDelta);
  }

  VInt3 newPos = nowPos + moveDelta;
  if (!(LockStep::IsOn() ? SlideOnGrid(dir, length, nowPos, newPos) : SlideOnWalls(dir, length, nowPos, newPos)))
    return;

  if (!isLogic) {
    newPos.y = CanCheckFall() ? GetGroundHeight() : nowPos.y;
    return SetPostion(newPos.vec3(), false);
  }
  SetLogicPosition(newPos, false);
  if (LockStep::IsLogging()) {
    LockStep::Log(m_OwnerActor->m_uniqueID, " Move dt:", moveDelta.ToString(), " n:", newPos.ToString(),
                  " o:", nowPos.ToString());
  }
}

/// Enemies that move faster than any should are a sign of cheating.
void ActorPositionComponent::ReportCutStep(const VInt3& step) const {
  if (!m_OwnerActor->m_isEnemy) return;
  const auto& monster = m_OwnerActor->GetMonsterData();
  const bool isBoss = monster && monster->m_quality >= Constants::BOSS_MIN_QUALITY;
  FightInfoReportHelper::Instance()->AddReportDataValue(
      isBoss ? FightInfoKey::BOSSMoveTotal : FightInfoKey::MonsterMoveTotal, step.magnitude().scalar());
}

bool ActorPositionComponent::SlideOnGrid(const VInt3& dir, VInt length, const VInt3& nowPos, VInt3& newPos) {
  const VInt3 wanted = newPos;
  const bool canMove = MapCollision::Instance()->SmoothMove(nowPos, dir, length, newPos);
  if (newPos != wanted) CheckShowAirWallFX(nowPos, newPos);
  return canMove;
}

bool ActorPositionComponent::SlideOnWalls(VInt3 dir, VInt length, const VInt3& nowPos, VInt3& newPos) {
  if (!GetOwner()->actorColliderComponent) return true;
  // The map knows where there are no walls at all; but not for a platform that moves.
  const VInt3 probeEnd = m_radius > VInt::One ? nowPos + dir * (length + m_radius) : newPos;
  if (!m_OwnerActor->m_isPendant && !MapDatas::CheckColliderArea(nowPos, probeEnd)) return true;

  const VInt3 wanted = std::exchange(newPos, nowPos);
  const std::optional<VInt3> step = WallSlide(m_OwnerActor->gameObject(), nowPos, m_radius).Along(wanted - nowPos);
  if (step) newPos += *step;
  if (newPos != wanted) CheckShowAirWallFX(nowPos, newPos);
  return step.has_value();
}

void ActorPositionComponent::CheckShowAirWallFX(const VInt3&, const VInt3& newPos) {
  const SharedLogic::ForTheView onlySeen;
  const double now = Clock::realTime();
  if (!LockStepRoles::IsHeroHere(m_OwnerActor) || now - m_flastCheckSinceStartup < 1) return;
  m_flastCheckSinceStartup = now;
  const PhysicsFilter airWalls{.layers = 1u << (LayerConstants::AirWall() & 31)};
  for (const Ptr<Collider>& wall : PhysicsQuery::overlapBox(newPos.vec3(), Vector3::one, {}, airWalls, 1)) {
    BrelmTools::GetOrAddComponent<AirWallFXMono>(wall->object())->ShowAirWallFX(newPos.vec3());
  }
}

// ---- The chase

void ActorPositionComponent::LockStepUpdateMove(float deltaTime) {
  if (!LockStep::IsOn() || !LockStepNetMsgLogic::CheckCanPreMove()) return;
  if (GetOwner()->StateType == ActorStateType::Dead) return;
  const bool isCard = m_OwnerActor->GetSceneActorType() == ActorType::Player;
  const float factor = isCard ? CardChaseFactor(deltaTime) : ChaseFactor(deltaTime);
  if (factor > 0) SetPostion(Vector3::lerp(_position, m_VectorLockStepPosition.vec3(), factor), false);
}

float ActorPositionComponent::ChaseFactor(float deltaTime) {
  const bool chases = (GetOwner()->StateType & ms_posLerpMask) || Clock::realTime() <= m_lerpPosDelayStopTime;
  return chases ? kMonsterLerpSpeed * deltaTime : 0;
}

float ActorPositionComponent::CardChaseFactor(float deltaTime) {
  const auto& card = static_cast<const CardActor&>(*m_OwnerActor);
  const double now = Clock::realTime();
  if (!(card.StateType & (card.m_isHero() ? ms_selfPosLerpMask : ms_posLerpMask))) {
    return !card.m_isHero() && now <= m_lerpPosDelayStopTime ? ms_lerpSpeedLowLag * deltaTime : 0;
  }
  if (LockStepNetMsgLogic::IsChasingFrame()) return 1;

  m_lerpPosDelayStopTime = now + ms_deferLerpPosTime;
  const float delay =
      card.StateType & ms_syncPosStateMask ? LockStepManager::Instance()->GetCurrentMoveRequestDelay(card.Rid()) : 0;
  return (ms_lerpSpeedLowLag + std::max(delay - ms_highLagTime, 0.0f) * ms_lerpSpeedHighLag) * deltaTime;
}

// ---- The ground

bool ActorPositionComponent::CanCheckFall() const {
  if (m_OwnerActor->GetSceneActorType() == ActorType::Collection) return true;
  return m_isEnableCheckFall && GetOwner()->StateType != ActorStateType::Climb;
}

/// None while the actor is in the air.
std::optional<VInt> ActorPositionComponent::GroundUnderView(bool isMonsterJump) const {
  if (LockStep::IsOn() && m_OwnerActor->GetSceneActorType() != ActorType::Player) return m_VectorLockStepPosition.y;
  if (isMonsterJump && !CacheLuaVariable::GetMapTypeState(MapKind::MAINCITY)) return std::nullopt;
  return BrelmTools::HeroToGroundDis(m_positionVInt, m_OwnerActor->m_isPendant);
}

VInt ActorPositionComponent::GetGroundHeight() const {
  return GroundUnderView(m_OwnerActor->moveComponent->m_isMonsterJump).value_or(m_positionVInt.y);
}

bool ActorPositionComponent::UpdateHeight(bool isMonsterJump) {
  if (const auto ground = CanCheckFall() ? GroundUnderView(isMonsterJump) : std::nullopt) SetPosY(ground->scalar());
  return false;
}

void ActorPositionComponent::ActorEnableCorretHeight(bool enable, bool isMonsterJump) {
  m_isEnableCheckFall = enable;
  if (enable) UpdateHeight(isMonsterJump);
}

}  // namespace brelm
