#include "combat/buffs/conditions/EventConditions.h"

#include <span>
#include <utility>

#include "actors/SceneActor.h"
#include "actors/data/CreatureData.h"
#include "actors/kinds/CardActor.h"
#include "actors/states/ActorStateType.h"
#include "battle/statistics/CFightInfoSys.h"
#include "combat/buffs/ActorBuffComponent.h"
#include "combat/buffs/Buff.h"
#include "combat/buffs/BuffEvents.h"
#include "combat/buffs/BuffKinds.h"
#include "combat/buffs/BuffSelector.h"
#include "combat/buffs/conditions/BuffConditionBase.h"
#include "combat/damage/Fighter.h"
#include "core/time/ActorClock.h"
#include "math/VInt.h"

namespace brelm {

bool BuffAttackCondition::Check() { return BuffAttackedCondition::Check() && IsInState(ActorStateType::Skill); }

// ---- Blows

void BlowCountingCondition::Init() {
  TriggerCondition::Init();
  m_triggerNum = 0;
  m_skillSeq = -1;
  m_skillGroupList.clear();
  m_repeatIndexs.clear();
}

bool BlowCountingCondition::Check() {
  if (m_triggerNum == 0) return false;
  m_buffStackCount = std::exchange(m_triggerNum, 0);
  return true;
}

bool BlowCountingCondition::IsNewBlow(std::span<const int> blow) {
  if (m_isConditionTrigger) return true;
  const int skillSeq = blow[0], group = blow[1], repeat = blow[2];
  if (std::exchange(m_skillSeq, skillSeq) != skillSeq) {
    m_skillGroupList.clear();
    m_repeatIndexs.clear();
  }
  if (!m_skillGroupList.contains(group)) {
    m_skillGroupList.add(group);
  } else if (repeat < 0 || m_repeatIndexs.contains(repeat)) {
    return false;
  }
  repeat < 0 ? m_repeatIndexs.clear() : m_repeatIndexs.add(repeat);
  return true;
}

bool BuffHitCondition::Check() {
  if (!IsInState(ActorStateType::Skill)) m_triggerNum = 0;
  return BlowCountingCondition::Check();
}

void BuffHitCondition::OnEvent(const BuffTriggerEvent& event) {
  if (event.Is(TriggerBuffType::Hit, 5) && IsNewBlow(event.m_conditions.subspan(2))) ++m_triggerNum;
}

void BuffCritCondition::OnEvent(const BuffTriggerEvent& event) {
  if (event.Is(TriggerBuffType::Crit, 3) && IsNewBlow(event.m_conditions) && !m_buff.CheckIsInterval()) ++m_triggerNum;
}

void BuffHitSpecificCondition::OnEvent(const BuffTriggerEvent& event) {
  if (!event.Is(TriggerBuffType::Hit, 5) || m_buff.CheckIsInterval()) return;
  if ((m_shape != 0 && m_shape != event.m_conditions[0]) || (m_faction != 0 && m_faction != event.m_conditions[1]))
    return;
  if ((m_buffID <= 0 || CarriesBuff(event.m_param1)) && IsNewBlow(event.m_conditions.subspan(2))) ++m_triggerNum;
}

bool BuffHitSpecificCondition::CarriesBuff(const SceneActor* victim) const {
  if (!victim || !victim->buffComponent) return false;
  return BuffSelector::TypeOrId(m_buffID).by == BuffSelector::By::Type
             ? victim->buffComponent->GetMasks().types.contains(m_buffID)
             : victim->buffComponent->Constains(m_buffID);
}

// ---- Being hurt

void BuffNoneDamageCondition::Init() {
  TriggerCondition::Init();
  m_startTime = ActorClock::Now();
}

bool BuffNoneDamageCondition::Check() { return ActorClock::Now() - m_startTime >= m_noneDamageTime; }

void BuffNoneDamageCondition::OnEvent(const BuffTriggerEvent& event) {
  if (event.Is(TriggerBuffType::Attacked) && !m_buff.CheckIsInterval()) m_startTime = ActorClock::Now();
}

void BuffCheckDamageCondition::Init() {
  TriggerCondition::Init();
  m_damageInfos.clear();
}

bool BuffCheckDamageCondition::Check() {
  const VInt now = ActorClock::Now();
  while (!m_damageInfos.empty() && now - m_damageInfos.front().m_initTime > m_checkDuration) m_damageInfos.pop_front();
  VInt threshold = Target().GetCreatureData()->m_maxHP() * m_checkRatio;
  for (const Taken& taken : m_damageInfos) threshold -= VInt(taken.m_damageValue);
  return threshold <= VInt::zero;
}

void BuffCheckDamageCondition::OnEvent(const BuffTriggerEvent& event) {
  if (event.Is(TriggerBuffType::DurationDamageValue, 1))
    m_damageInfos.push_back({ActorClock::Now(), event.m_conditions[0]});
}

// ---- Kills and buffs

BuffKillCondition::BuffKillCondition(const Buff& buff) : TriggerCondition(buff) {
  constexpr int kMostShapes = 3;
  if (m_type != TriggerBuffType::KillType) {
    m_killCount = Required(1, false);
    return;
  }
  for (int number = 1; number <= kMostShapes; ++number) {
    if (ParseInt(number) > 0) m_targetKillTypeList.add(ParseInt(number));
  }
}

void BuffKillCondition::Init() {
  TriggerCondition::Init();
  m_curKillCount = m_type == TriggerBuffType::MultiKill ? KillsOfPlayer() : 0;
}

bool BuffKillCondition::Check() {
  if (!Fighter::AsCard(m_targetActor)) return false;
  if (m_type == TriggerBuffType::KillType) return TriggerCondition::Check();
  const int kills = KillsOfPlayer();
  if (kills - m_curKillCount < m_killCount) return false;
  if (m_type == TriggerBuffType::MultiKill) m_curKillCount = kills;
  return true;
}

bool BuffKillCondition::Matches(const BuffTriggerEvent& event) const {
  return event.Is(TriggerBuffType::KillType, 1) && m_targetKillTypeList.contains(event.m_conditions[0]);
}

int BuffKillCondition::KillsOfPlayer() const {
  const CardActor* card = Fighter::AsCard(m_targetActor);
  return card ? CFightInfoSys::Instance()->GetPlayerKillCount(card->Rid()) : 0;
}

bool BuffGetBuffCondition::Matches(const ActorGetBuffTriggerEvent& event) const {
  const Buff& got = event.m_getBuff;
  return m_awaited.Matches(got) && (!m_checkSource || got.m_sourceActor == m_buff.m_sourceActor);
}

}  // namespace brelm
