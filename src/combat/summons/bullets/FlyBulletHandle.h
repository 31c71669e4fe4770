#pragma once
#include "combat/skills/timeline/BaseEffectHandle.h"

namespace brelm {

/// Shoots the bullets of a skill when their time has come. They fly on when the skill ends or is interrupted.
class FlyBulletHandle : public BaseEffectHandle {
 public:
  void InitByCombo(CSkill& combo, int skillSeq, ActorFightLogicComponent& componenet) override;
  void Execute(ActorFightLogicComponent& componenet, BaseEffectInfo& effecInfo) override;
  EffectExecuteType GetEffectExecuteType() const override { return EffectExecuteType::Logic; }
};

}  // namespace brelm
