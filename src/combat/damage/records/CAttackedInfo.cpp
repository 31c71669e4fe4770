#include "combat/damage/records/CAttackedInfo.h"

#include <string>

#include "actors/SceneActor.h"
#include "actors/components/ActorAttributeComponent.h"
#include "combat/damage/records/CDamageInfo.h"
#include "combat/damage/records/HitSet.h"
#include "combat/damage/records/RepeatableEffectInfo.h"
#include "combat/skills/entries/CFx.h"
#include "core/settings/Constants.h"
#include "math/VInt.h"
#include "math/VInt2.h"
#include "math/VInt3.h"

namespace brelm {
namespace {

struct DamageSequence {
  int ms_damageSeqDistribute = 0;
};

}  // namespace

CAttackedInfo::CAttackedInfo() = default;

CAttackedInfo::CAttackedInfo(int damageId, const List<int>& time, int skillLevel, int index, int repeatTime,
                             int skillId, int skillNumber, int damageType, int cardId, bool repeatMutex, int skillPri,
                             int groupId, int formulaValue, int canStayTime)
    : RepeatableEffectInfo(repeatTime, time),
      m_attackedInfoid(damageId),
      m_attInfo(make<CDamageInfo>(damageId, skillLevel, cardId, skillNumber, formulaValue)),
      m_skillId(skillId),
      m_skillNumber(skillNumber),
      m_skillPri(skillPri),
      m_damageType(damageType),
      m_DamageIndex(index),
      m_groupID(groupId),
      m_canStayTime(VInt(canStayTime) * Constants::TIME_RATIO),
      m_repeatMutex(repeatMutex) {
  if (!m_attInfo->m_resDamage)
    Log::warning(concat("Skill ", skillId, " hits without effect: there is no damage ", damageId));
}

Ptr<CAttackedInfo> CAttackedInfo::OfDamageRow(int damageId, ActorAttributeComponent* attacker) {
  const auto entry = make<CAttackedInfo>();
  entry->SetRepeatInfo(1, VInt2::zero);
  entry->m_attackedInfoid = damageId;
  entry->m_attInfo = make<CDamageInfo>(damageId);
  entry->m_attacker = attacker;
  entry->m_skillId = entry->m_DamageIndex = -1;
  entry->m_damageType = 1;
  entry->m_qualityLimit = 0;
  return entry;
}

Ptr<CAttackedInfo> CAttackedInfo::Clone() const {
  const Ptr<CAttackedInfo> copy = CloneForCast();
  copy->m_origTime = VInt2::zero;
  return copy;
}

Ptr<CAttackedInfo> CAttackedInfo::CloneForCast() const {
  const auto copy = make<CAttackedInfo>(*this);
  copy->m_curRepeatTime = 1;
  copy->m_lastExecuteTime = VInt::negativeOne;
  copy->m_targetedCreatures.clear();
  return copy;
}

void CAttackedInfo::Reset() {
  RepeatableEffectInfo::Reset();
  m_repeatIndex = -1;
  m_lastExecuteTime = VInt::negativeOne;
  m_targetedCreatures.clear();
  m_DefenserCreatureDataList->Clear();
  m_dmgSeq = GenDamageSeq();
}

bool CAttackedInfo::CanStayWhenSkillInterrupt() const {
  return m_canStayTime < VInt::zero || (m_canStayTime > VInt::zero && RunTime > m_canStayTime);
}

void CAttackedInfo::OnRepeat() {
  m_DefenserCreatureDataList->Clear();
  ++m_repeatIndex;
  m_dmgSeq = GenDamageSeq();
}

int CAttackedInfo::GenDamageSeq() { return processState<DamageSequence>().ms_damageSeqDistribute++; }

void CAttackedInfo::AddFXDamageTrigger(const Ptr<CFx>& fx, const Ptr<CAttackedInfo>& atkInfo,
                                       const std::string& dmgType) {
  if (!m_fxTriggerDataList) m_fxTriggerDataList = make<FXTriggerList>();
  m_fxTriggerDataList->items.add({fx, atkInfo});
  if (m_fxTriggerDataList->items.count() == 1)
    m_attInfo->AddDamageTrigger(DamageTriggerType::TriggerFXDamage, "", 0, dmgType);
}

SceneActor* CAttackedInfo::AttackerActor() const { return m_attacker ? m_attacker->GetOwner() : nullptr; }

VInt3 CAttackedInfo::AttackerPos() const {
  if (m_interruptPos != VInt3::zero) return m_interruptPos;
  return AttackerActor() ? AttackerActor()->GetLogicPosition() : VInt3::zero;
}

VInt3 CAttackedInfo::AttackerForward() const {
  if (m_interruptForward != VInt3::zero) return m_interruptForward;
  return AttackerActor() ? AttackerActor()->GetLogicForward() : VInt3::zero;
}

}  // namespace brelm
