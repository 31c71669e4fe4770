#pragma once
#include "combat/skills/timeline/BaseEffectHandle.h"
#include "math/VInt3.h"
#include "records/Record.h"

namespace brelm_resource {
struct ResCallMinion;
}  // namespace brelm_resource

namespace brelm {

class SceneActor;

/// A card calls a monster to its side. It stays as long as the window is, and then leaves with a skill.
struct CallMinionData : EffectWindow {
  CallMinionData() = default;
  explicit CallMinionData(const Ptr<ResCallMinion>& row);
  /// Its numbers: unused, milliseconds of leaving, monster, yaw, buff, 1 for the caster's attributes. Its texts: the
  /// key to cast at once, that to leave with, "x,z" from the caster in thousandths.
  Ptr<ResCallMinion> m_row;
};

class CallMinion : public EffectEntry<CallMinion, CallMinionData> {
 public:
  using EffectEntry::EffectEntry;
  bool CanStayWhenSkillInterrupt() const override { return true; }
};

class CallMinionHandle : public BaseEffectHandle {
 public:
  void InitByCombo(CSkill& skill, int skillSeq, ActorFightLogicComponent& fightLogic) override;
  void Execute(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info) override;
  EffectExecuteType GetEffectExecuteType() const override { return EffectExecuteType::Logic; }
  /// What a call is measured from.
  static void GetInScenesPosAndDir(const SceneActor& card, VInt3& pos, VInt3& dir);
};

}  // namespace brelm
