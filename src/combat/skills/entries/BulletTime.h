#pragma once
#include "combat/skills/timeline/BaseEffectHandle.h"
#include "records/Record.h"

namespace brelm_resource {
struct ResSkillDisplayBulletTime;
}  // namespace brelm_resource

namespace brelm {

/// The whole game slows down so that a stretch of the hero's skill lasts longer. Never on lockstep maps.
struct BulletTimeData : EffectWindow {
  BulletTimeData() = default;
  explicit BulletTimeData(const ResSkillDisplayBulletTime& row);

  /// The real time that the stretch lasts.
  VInt m_duration = VInt::One;
  /// Above 0 the stretch is so long and begins with the first hit; else it is the rest of the window.
  VInt m_timeOnHit;
};

class BulletTime : public EffectEntry<BulletTime, BulletTimeData> {
 public:
  using EffectEntry::EffectEntry;
  /// The scale that it has set.
  float m_timeScale = 1;
  /// It has set it, or has found that it must not.
  bool m_isEffected = false;
};

class BulletHandle : public BaseEffectHandle {
 public:
  void InitByCombo(CSkill& skill, int skillSeq, ActorFightLogicComponent& fightLogic) override;
  void Execute(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info) override;
  void Update(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info) override;
  void EndExecute(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info, bool isForceStop) override;
  EffectExecuteType GetEffectExecuteType() const override { return EffectExecuteType::View; }
};

}  // namespace brelm
