#pragma once
#include "combat/skills/timeline/BaseEffectHandle.h"

namespace brelm {

// ---- Ghosts trail behind the caster

struct GhostEffectData : EffectWindow {
  GhostEffectData() = default;
  GhostEffectData(int type, int start, int end, int followSpeed)
      : EffectWindow(start, end), m_ghostType(type), m_followSpeed(Thousandths(followSpeed < 1 ? 5000 : followSpeed)) {}
  int m_ghostType = 0;
  float m_followSpeed = 0;
};

class GhostEffect : public EffectEntry<GhostEffect, GhostEffectData> {
 public:
  using EffectEntry::EffectEntry;
};

class GhostEffectHandle : public BaseEffectHandle {
 public:
  void InitByCombo(CSkill& skill, int skillSeq, ActorFightLogicComponent& fightLogic) override;
  void Execute(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info) override;
  EffectExecuteType GetEffectExecuteType() const override { return EffectExecuteType::Logic; }
};

// ---- The caster's mesh vanishes

struct MeshDisappearData : EffectWindow {
  MeshDisappearData() = default;
  MeshDisappearData(int type, int start, int end) : EffectWindow(start, end), m_Scenetype(type) {}
  int m_Scenetype = 0;
};

class MeshDisappear : public EffectEntry<MeshDisappear, MeshDisappearData> {
 public:
  using EffectEntry::EffectEntry;
};

class MeshDisappearHandle : public BaseEffectHandle {
 public:
  void InitByCombo(CSkill& skill, int skillSeq, ActorFightLogicComponent& fightLogic) override;
  void Execute(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info) override;
  void EndExecute(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info, bool isForceStop) override;
  EffectExecuteType GetEffectExecuteType() const override { return EffectExecuteType::View; }
};

// ---- The scene's light is dimmed

struct SceneLightDownEffectData : EffectWindow {
  SceneLightDownEffectData() = default;
  SceneLightDownEffectData(int strength, int start, int end)
      : EffectWindow(start, end), m_lightStrength(Thousandths(strength)) {}
  float m_lightStrength = 1;
};

class SceneLightDownEffect : public EffectEntry<SceneLightDownEffect, SceneLightDownEffectData> {
 public:
  SceneLightDownEffect() { m_IsUpdate = true; }
  explicit SceneLightDownEffect(const SceneLightDownEffectData& data) : EffectEntry(data) { m_IsUpdate = true; }

  /// The scene's when this began.
  float m_baseLightStrength = 1;
};

/// Takes the scene's light from where it is to the entry's strength, for the hero's skills alone. It stays dim until an
/// entry with full strength ends, whoever's it is, or until the hero's effects are cleared.
class LightDownEffectHandle : public BaseEffectHandle {
 public:
  void InitByCombo(CSkill& skill, int skillSeq, ActorFightLogicComponent& fightLogic) override;
  void Execute(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info) override;
  void Update(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info) override;
  void EndExecute(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info, bool isForceStop) override;
  EffectExecuteType GetEffectExecuteType() const override { return EffectExecuteType::View; }
  static void SetLightStrength(float strength);
  /// The light comes back two frames from now, unless another dimming begins first.
  static void RevertLightDownInfo();
};

}  // namespace brelm
