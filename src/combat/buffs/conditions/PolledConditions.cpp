#include "combat/buffs/conditions/PolledConditions.h"

#include <algorithm>
#include <utility>

#include "actors/SceneActor.h"
#include "actors/presentation/ActorMountComponent.h"
#include "actors/states/ActorStateType.h"
#include "battle/statistics/CFightInfoSys.h"
#include "combat/buffs/ActorBuffComponent.h"
#include "combat/buffs/Buff.h"
#include "combat/buffs/BuffKinds.h"
#include "combat/buffs/conditions/BuffConditionBase.h"
#include "combat/damage/Fighter.h"
#include "combat/damage/records/TableLists.h"
#include "combat/damage/state/ActorRageComponent.h"
#include "combat/skills/CSkill.h"
#include "combat/skills/combos/CCombo.h"
#include "core/settings/Constants.h"
#include "core/start/GameRoot.h"
#include "core/time/ActorClock.h"
#include "core/time/LockStep.h"
#include "math/VInt.h"

namespace brelm {

bool BuffDeathCondition::Check() { return IsInState(ActorStateType::Dead); }

bool BuffEndCondition::Check() { return m_buff.HasRunOut(); }

bool BuffIDExistCondition::Check() {
  return Target().buffComponent &&
         std::ranges::any_of(Target().buffComponent->BuffList(), [this](const Ptr<Buff>& buff) {
           return buff->m_id == m_buffID && !buff->m_isEnd() && buff->m_buffStackCount() >= m_stackCount &&
                  (!m_checkSource || buff->m_sourceActor == m_buff.m_sourceActor);
         });
}

bool BuffTypeExistCondition::HasType(bool fromOwnSource) const {
  return Target().buffComponent && std::ranges::any_of(Target().buffComponent->BuffList(), [&](const Ptr<Buff>& buff) {
           return SharesAny(buff->m_buffTypeList(), buffTypeArr) && !buff->m_isEnd() &&
                  (!fromOwnSource || buff->m_sourceActor == m_buff.m_sourceActor);
         });
}

void BuffHPCondition::Init() {
  BuffConditionBase::Init();
  m_prevHP = Fighter::Health(m_targetActor);
}

bool BuffHPCondition::Check() {
  if (m_type == TriggerBuffType::HPLess) return Target().HPRatio() <= m_hpConditionValue;
  if (m_type == TriggerBuffType::HPGreater) return Target().HPRatio() >= m_hpConditionValue;
  const int64_t health = Fighter::Health(m_targetActor);
  return std::exchange(m_prevHP, health) == health;
}

BuffTimeCondition::BuffTimeCondition(const Buff& buff)
    : BuffConditionBase(buff), m_loopTime(ParseFloat(1) * Constants::TIME_RATIO_VINT) {
  Required(1, false);
}

void BuffTimeCondition::Init() {
  BuffConditionBase::Init();
  m_startTime = ActorClock::Now();
}

bool BuffTimeCondition::Check() {
  // One player's pause does not stop a lockstep battle.
  if (!LockStep::IsOn() && GameRoot::Instance() && GameRoot::Instance()->m_bePause()) return false;
  const VInt elapsed = ActorClock::Now() - m_startTime;
  if (elapsed > VInt::zero && elapsed < m_loopTime) return false;
  m_startTime += elapsed;
  return true;
}

void BuffPeerlessCondition::Init() {
  BuffConditionBase::Init();
  peerlessNum = m_type == TriggerBuffType::PeerlessNum ? ParseInt(1) : FullStages();
}

bool BuffPeerlessCondition::Check() {
  if (!Target().RageComponent) return false;
  const int stages = FullStages();
  return m_type == TriggerBuffType::PeerlessNum ? stages >= peerlessNum : stages > std::exchange(peerlessNum, stages);
}

int BuffPeerlessCondition::FullStages() const {
  return Target().RageComponent ? static_cast<int>(Target().RageComponent->GetRageProcess()) : 0;
}

void BuffSkillReleaseCondition::Init() {
  BuffConditionBase::Init();
  m_comboSign = -1;
}

bool BuffSkillReleaseCondition::Check() {
  const Ptr<CCombo> combo = Fighter::CurrentCombo(m_targetActor);
  const int sign = combo ? combo->m_initFrame : -1;
  return std::exchange(m_comboSign, sign) != sign && combo && combo->m_skill &&
         m_skillKinds.contains(combo->m_skill->m_skillPri);
}

void BuffComboCondition::Init() {
  BuffConditionBase::Init();
  m_maxCombo = m_combo;
  m_isReadyCheckCombo = false;
}

bool BuffComboCondition::Check() {
  const int chain = CFightInfoSys::Instance()->GetPlayerChainCombo(Target().m_SerialID);
  if (m_type == TriggerBuffType::Combo) {
    if (m_combo >= 1) return chain >= m_combo;
    return std::exchange(m_isReadyCheckCombo, chain > m_combo) && chain <= m_combo;
  }
  if (chain >= m_maxCombo) {
    m_maxCombo += m_combo;
    return true;
  }
  // The step just reached is no fall.
  if (m_maxCombo - chain > m_combo) m_maxCombo = m_combo;
  return false;
}

void BuffActorShapeCondition::Init() {
  BuffConditionBase::Init();
  m_canTrigger = Target().GetCreatureData() && AllInts().contains(Fighter::ShapeOf(m_targetActor));
}

bool BuffCheckRideState::Check() {
  return (Target().mountComponent && Target().mountComponent->IsMounting()) == m_checkRideOn;
}

}  // namespace brelm
