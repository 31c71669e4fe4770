#pragma once
#include "combat/skills/timeline/BaseEffectHandle.h"
#include "records/Record.h"

namespace brelm_resource {
struct ResSkillWarning;
}  // namespace brelm_resource

namespace brelm {

class ActorComponent;

/// A marker on the ground that shows where an enemy's skill will strike.
struct WarningData : EffectWindow {
  enum class WarningType { WS_NONE = 0, WS_Rectangle = 1, WS_Line = 2, WS_Circle = 3, WS_Sector = 4 };
  /// At whom it lies.
  static constexpr int kAtCaster = 0, kAtAITarget = 1, kAtGivenActor = 3;

  WarningData() = default;
  explicit WarningData(const ResSkillWarning& row);

  int m_warningTarget = kAtCaster;
  WarningType m_warningType = WarningType::WS_NONE;
  /// Of a sector: its angle and its size.
  float m_scaleX = 0, m_scaleZ = 0;
  /// Forward and to the right of that actor.
  float m_offsetX = 0, m_offsetZ = 0;
  /// From the caster; 0 sets no limit.
  float m_maxWarningRange = 0;
};

class Warning : public EffectEntry<Warning, WarningData> {
 public:
  using EffectEntry::EffectEntry;
};

class WarningHandle : public BaseEffectHandle {
 public:
  using WarningType = WarningData::WarningType;

  void InitByCombo(CSkill& skill, int skillSeq, ActorFightLogicComponent& fightLogic) override;
  void Execute(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info) override;
  EffectExecuteType GetEffectExecuteType() const override { return EffectExecuteType::Logic; }

  /// Shows the marker from `start` to `end`, if the caster is an enemy of the hero. It then removes itself.
  static void HandleWarning(ActorFightLogicComponent& fightLogic, const WarningData& warning, VInt start, VInt end,
                            ActorComponent* given = nullptr);
};

}  // namespace brelm
