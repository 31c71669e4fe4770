#include "actors/components/movement/ActorMoveComponentData.h"

#include "actors/LockStepRoles.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/ActorTuning.h"
#include "actors/data/CreatureData.h"
#include "actors/equipment/MountSystem.h"
#include "actors/kinds/CardActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/ActorMountComponent.h"
#include "actors/presentation/animation/ActorAnimationComponent.h"
#include "actors/states/MoveState.h"
#include "battle/statistics/FightInfoReportHelper.h"
#include "battle/teams/BattleTeamMgr.h"
#include "core/events/EventSys.h"
#include "core/settings/Constants.h"
#include "core/time/LockStep.h"
#include "lua/CacheLuaVariable.h"
#include "net/lockstep/LockStepNetMsgLogic.h"
#include "net/lockstep/actions/LockStepData.h"
#include "schema/tables/mounts.h"
#include "tables/TableLoader.h"

namespace brelm {

void ActorMoveComponentData::Init(SceneActor* actor) {
  *this = {};
  m_actor = actor;
  CheckSpeedUpSpeed();
}

bool ActorMoveComponentData::IsOnMount() const {
  return m_actor->viewComponent && m_actor->viewComponent->m_isOnMount();
}

void ActorMoveComponentData::CheckSpeedUpSpeed() {
  if (!IsOnMount()) {
    m_speedUpTime = ActorTuning::Shared().m_normalSpeedUpTime;
  } else if (m_actor->mountComponent && m_actor->mountComponent->IsMounting()) {
    const auto species =
        TableLoader::Instance()->GetEntry<ResMountSpeciesList>(MountSystem::Instance()->FightMountType());
    if (species) m_speedUpTime = Constants::TIME_RATIO_VINT * species->timeOfSpeedChange;
  }
}

// ---- Changes of type

void ActorMoveComponentData::SetMoveType(EMoveType mt, bool isNav) {
  if (m_actor->viewComponent && CanCover(mt) && (mt != _m_moveType || IsOnMount() != m_isOnRide)) {
    m_isOnRide = IsOnMount();
    const EMoveType preType = std::exchange(_m_moveType, mt);
    if (mt == EMoveType::None) {
      TransitToNone(preType);
    } else {
      mt == EMoveType::Run ? TransitToRun(isNav) : TransitToOther();
      m_currentMoveSpeed = GetMoveSpeed();
    }
  }
  m_lastmoveIsNav = isNav;
}

void ActorMoveComponentData::SetFactors(VInt speed, VInt animation) {
  SetCurrentSpeedAdd(speed);
  _m_aniSpeed = animation;
  SetSpeedAdd(_m_currentSpeedAdd);
}

bool ActorMoveComponentData::NeedTransitToStop(EMoveType preType) const {
  if (m_lastmoveIsNav && CacheLuaVariable::GetMapTypeState(MapKind::MAINCITY)) return false;
  return IsOnMount() && preType == EMoveType::FullSpeedRun;
}

void ActorMoveComponentData::TransitToNone(EMoveType preType) {
  m_transitToStop = NeedTransitToStop(preType);
  if (!m_transitToStop) m_currentMoveSpeed = VInt::zero;
  // Whatever the speed, it runs out in one second.
  m_slowDownSpeed = m_currentMoveSpeed;
  SetFactors(VInt::One, VInt::One);
}

void ActorMoveComponentData::TransitToRun(bool isNav) {
  m_enterRunTime = VInt::zero;
  if (isNav || m_actor->GetSceneActorType() != ActorType::Player) return SetFactors(VInt::One, VInt::One);

  constexpr VInt kFreezingAnimSpeed = VInt::Raw(3000);
  const VInt normal = m_actor->GetCreatureData()->m_VnNormalSpeed();
  const bool isFreezing =
      m_actor->attributeComponent->m_actorStateSnapshot.CheckInControll(EActorControllState::C_Freezing);
  SetFactors(normal, isFreezing ? kFreezingAnimSpeed : normal * m_vigilantSpeedScale);
}

void ActorMoveComponentData::TransitToOther() {
  const ActorAttributeComponent& attributes = *m_actor->attributeComponent;
  if (_m_moveType >= EMoveType::WalkForward && _m_moveType <= EMoveType::Walk) {
    SetFactors(attributes.m_walkSpeedAdd, attributes.m_walkAnimSpeed);
  } else {
    SetFactors(_m_moveType == EMoveType::Sprint ? attributes.m_sprintSpeedAdd : VInt::One, VInt::One);
  }
}

void ActorMoveComponentData::TransitToFullSpeedRun(EMoveType, bool) {
  _m_moveType = EMoveType::FullSpeedRun;
  SetFactors(m_vigilantSpeedScale + (m_actor->GetCreatureData()->m_VnFastSpeed() - VInt::One), VInt::One);
  if (m_actor->viewComponent) m_actor->viewComponent->m_animationComponent->SetAnimatorSpeed(m_aniSpeed(), false);
  m_currentMoveSpeed = GetMoveSpeed();
  if (LockStepRoles::IsHeroHere(m_actor)) EventSys::AddEvent(EEventType::ChangeToFullSpeedRun);
}

// ---- Speeds

void ActorMoveComponentData::SetSpeedAdd(VInt add) {
  m_actor->GetCreatureData()->SetValue(CreatureAttributeType::MoveSpeedAdd, CreatureAttributeValueType::BuffScale,
                                       VInt::Max(add, VInt::negativeOne));
}

VInt ActorMoveComponentData::m_aniSpeed() const {
  return LockStepRoles::IsHeroHere(m_actor) ? m_actor->GetCreatureData()->m_MoveAnimSpeedAdd() : _m_aniSpeed;
}

float ActorMoveComponentData::GetMoveAnimSpeedAdd() const {
  return m_actor->GetCreatureData()->m_MoveAnimSpeedAdd().scalar();
}

VInt ActorMoveComponentData::GetMoveSpeed() {
  if (const int frame = LockStep::Frame(); std::exchange(m_moveSpeedCheckFrame, frame) == frame) return m_moveSpeed;

  const CreatureData& data = *m_actor->GetCreatureData();
  const bool isInCity = CacheLuaVariable::Shared().m_isInCity;
  if (m_actor->StateType == ActorStateType::Block && m_actor->ActiveState()) {
    m_moveSpeed = data.m_parryMoveSpeed() * data.m_moveSpeedAdd();
  } else if (isInCity && !m_isOnRide && m_actor->GetSceneActorType() == ActorType::Player) {
    m_moveSpeed = data.m_homeMoveSpeedCoefficient() * data.m_moveSpeed();
  } else {
    m_moveSpeed = data.m_moveSpeed() * data.m_moveSpeedAdd();
  }
  if (!isInCity && LockStepRoles::IsHeroHere(m_actor)) {
    FightInfoReportHelper::Instance()->UpdateForMaxValue(
        m_isOnRide ? FightInfoKey::MilitaryHorseSpeedMax : FightInfoKey::MilitaryWalkSpeedMax, m_moveSpeed.scalar());
  }
  return m_moveSpeed;
}

// ---- Ticks

void ActorMoveComponentData::UpdaetSpeed(VInt deltaTime) {
  if (m_actor->GetSceneActorType() != ActorType::Player || !m_actor->m_ActorController) return;
  if (CacheLuaVariable::Shared().m_isMultiActorGame && !BattleTeamMgr::Instance()->CheckIsMainCard(m_actor->m_SerialID))
    return;
  if (_m_moveType == EMoveType::Run)
    UpdateSpeedUp(deltaTime);
  else if (_m_moveType == EMoveType::None)
    UpdateSpeedDown(deltaTime);
}

void ActorMoveComponentData::UpdateSpeedUp(VInt deltaTime) {
  const MoveState* move = MoveState::Of(m_actor);
  const bool isNavigating = move && move->IsInNavigation();
  if (!isNavigating && CacheLuaVariable::Shared().m_isInCity && !IsOnMount()) return TransitToFullSpeedRun();

  m_enterRunTime += deltaTime;
  if (m_enterRunTime < m_speedUpTime) return;
  if (isNavigating || !LockStep::IsOn()) return TransitToFullSpeedRun();

  // The clients do not agree on when the run began. It is asked for in every tick until a frame has brought it.
  SetCurrentSpeedAdd(VInt::One);
  const int64_t rid = BattleTeamMgr::Instance()->GetPlayerRIDByCard(m_actor->m_SerialID);
  LockStepNetMsgLogic::SendClientAction(
      LockStepActionType::eMonster_Generate,
      LockStepMonsterGenerateData::FullSpeedRun(rid, static_cast<CardActor*>(m_actor)->m_cardID));
}

void ActorMoveComponentData::UpdateSpeedDown(VInt deltaTime) {
  if (!m_transitToStop) return;
  m_currentMoveSpeed -= m_slowDownSpeed * deltaTime;
  if (m_currentMoveSpeed > VInt::zero && IsOnMount()) return;
  m_currentMoveSpeed = VInt::zero;
  m_transitToStop = false;
}

}  // namespace brelm
