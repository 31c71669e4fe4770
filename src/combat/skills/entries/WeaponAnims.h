#pragma once
#include "combat/skills/timeline/BaseEffectHandle.h"

namespace brelm {

/// The weapon plays an animation of its own from the start of the skill. A skill that stops before the end of the
/// window puts the weapon back to rest.
struct SkillWeaponAnimData : EffectWindow {
  SkillWeaponAnimData() = default;
  SkillWeaponAnimData(std::string name, int timeMs) : EffectWindow(0, timeMs), m_animName(std::move(name)) {}
  std::string m_animName;
  bool m_isChargeSkill = false;
};

class SkillWeaponAnim : public EffectEntry<SkillWeaponAnim, SkillWeaponAnimData> {
 public:
  using EffectEntry::EffectEntry;
};

class SkillWeaponAnimHandle : public BaseEffectHandle {
 public:
  void InitByCombo(CSkill& skill, int skillSeq, ActorFightLogicComponent& fightLogic) override;
  void Execute(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info) override;
  void EndExecute(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info, bool isForceStop) override;
  EffectExecuteType GetEffectExecuteType() const override { return EffectExecuteType::View; }
};

/// Asks a weapon for an animation.
struct SkillWeaponAnimEvent {
  static SkillWeaponAnimEvent Default() { return {}; }
  static SkillWeaponAnimEvent GetSkillWeaponAnimEvent(std::string name, bool repeated, VInt speed) {
    return {std::move(name), repeated, speed};
  }
  std::string m_animName;
  bool m_isRepeated = false;
  VInt m_animSpeed;
};

/// A state that the weapon has within a window. Skills carry these; no handle plays them.
struct WeaponAnimData : EffectWindow {
  WeaponAnimData() = default;
  WeaponAnimData(int start, int end, int state) : EffectWindow(start, end), m_state(state) {}
  int m_state = 0;
};

class WeaponAnim : public EffectEntry<WeaponAnim, WeaponAnimData> {
 public:
  using EffectEntry::EffectEntry;
};

}  // namespace brelm
