#pragma once
#include "combat/skills/timeline/BaseEffectHandle.h"
#include "combat/skills/timeline/BaseEffectInfo.h"
#include "combat/skills/timeline/EffectType.h"
#include "math/VInt.h"

namespace brelm {

class ActorFightLogicComponent;
class CSkill;
struct BuffAddData;

/// The moment of a skill at which its caster gets a buff. One that is bound to the skill lasts to the end of the
/// window.
class BuffTrigger : public BaseEffectInfo {
 public:
  explicit BuffTrigger(const BuffAddData& data);

  int m_buffId, m_buffLevel = 1, m_formulaValue;
  VInt m_effectRate, m_duration;
  bool m_bindSkill;
};

class BuffTriggerHandle : public BaseEffectHandle {
 public:
  void InitByCombo(CSkill& skill, int skillSeq, ActorFightLogicComponent& fightLogic) override;
  void Execute(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info) override;
  void EndExecute(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info, bool isForceStop) override;
  EffectExecuteType GetEffectExecuteType() const override { return EffectExecuteType::Logic; }
};

}  // namespace brelm
