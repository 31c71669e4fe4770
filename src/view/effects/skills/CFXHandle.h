#pragma once
#include "combat/skills/timeline/BaseEffectHandle.h"

namespace brelm {

/// Spawns the particle effects of skills.
class CFXHandle : public BaseEffectHandle {
 public:
  /// Where an effect is put.
  enum class FxPosType {
    FPT_None = 0,
    FPT_Follow = 1,
    FPT_Self = 2,
    FPT_Bone = 3,
    FPT_SkillLockTarget = 4,
    FPT_SkillRandomLockTarget = 5,
    FPT_PreFxPos = 6,
    FPT_TrackTarget = 7,
    FPT_Camera = 9,
  };

  /// The effects that are alive are counted.
  static void IncreaseFxCount();
  static void DecreaseFxCount();

  void InitByCombo(CSkill& skill, int skillSeq, ActorFightLogicComponent& fightLogic) override;
  void Execute(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info) override;
  void EndExecute(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info, bool isForceStop) override;
  EffectExecuteType GetEffectExecuteType() const override { return EffectExecuteType::Logic; }
};

}  // namespace brelm
