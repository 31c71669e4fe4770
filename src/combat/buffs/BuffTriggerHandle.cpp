#include "combat/buffs/BuffTriggerHandle.h"

#include "actors/SceneActor.h"
#include "combat/buffs/ActorBuffAddEvent.h"
#include "combat/buffs/BuffAddData.h"
#include "combat/skills/CSkill.h"
#include "combat/skills/timeline/ActorFightLogicComponent.h"
#include "combat/skills/timeline/BaseEffectInfo.h"
#include "combat/skills/timeline/EffectType.h"
#include "core/time/ActorClock.h"
#include "math/VInt.h"

namespace brelm {

BuffTrigger::BuffTrigger(const BuffAddData& data)
    : m_buffId(data.m_id),
      m_formulaValue(data.m_formulaValue),
      m_effectRate(data.m_effectRate),
      m_duration(data.m_duration),
      m_bindSkill(data.m_bindSkill) {
  constexpr VInt kLongestBinding = 10;
  m_type = EffectType::BuffEffect;
  m_time = {data.m_startTime, data.m_startTime};
  if (m_bindSkill) m_time.y += m_duration > VInt::zero ? m_duration : kLongestBinding;
}

void BuffTriggerHandle::InitByCombo(CSkill& skill, int skillSeq, ActorFightLogicComponent& fightLogic) {
  for (const BuffAddData& data : skill.m_buffList) {
    if (data.m_id == 0) continue;
    const Ptr<BuffTrigger> trigger = make<BuffTrigger>(data);
    trigger->m_SkillStartPlayTime = ActorClock::Now();
    trigger->m_skillSeq = skillSeq;
    fightLogic.QueueEffect(trigger);
  }
}

void BuffTriggerHandle::Execute(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info) {
  const auto& trigger = static_cast<const BuffTrigger&>(info);
  SceneActor* owner = fightLogic.GetOwner();
  if (trigger.m_bindSkill) owner->HanleRemoveBuff(trigger.m_buffId);
  owner->HandleAddTargetBuff({.m_targetActor = owner,
                              .m_sourceActor = owner,
                              .m_buffId = trigger.m_buffId,
                              .m_effectRate = trigger.m_effectRate,
                              .m_duration = trigger.m_duration,
                              .m_nFormulaValue = trigger.m_formulaValue});
}

void BuffTriggerHandle::EndExecute(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info, bool) {
  const auto& trigger = static_cast<const BuffTrigger&>(info);
  if (trigger.m_bindSkill && fightLogic.GetOwner()) fightLogic.GetOwner()->HanleRemoveBuff(trigger.m_buffId);
}

}  // namespace brelm
