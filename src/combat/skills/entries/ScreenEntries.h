#pragma once
#include "combat/skills/timeline/BaseEffectHandle.h"
#include "records/Record.h"

namespace engine {
class Camera;
}  // namespace engine

namespace brelm_resource {
struct ResSkillSceneDisappear;
struct ResSkillShowWindow;
}  // namespace brelm_resource

namespace brelm {

class SceneActor;

// ---- A window is open for a while when a card of the player casts. A timer closes it, whatever becomes of the skill.

struct ShowWindowEffectInfoData : EffectWindow {
  static constexpr int kJointAttack = 1;

  ShowWindowEffectInfoData() = default;
  explicit ShowWindowEffectInfoData(const ResSkillShowWindow& row);
  int m_wndType = kJointAttack;
  std::string m_strParams;
  int m_state = 0;
};

class ShowWindowEffectInfo : public EffectEntry<ShowWindowEffectInfo, ShowWindowEffectInfoData> {
 public:
  using EffectEntry::EffectEntry;
  bool CanStayWhenSkillInterrupt() const override { return m_curPhase == Phase::Using; }
};

class ShowWindowHandle : public BaseEffectHandle {
 public:
  void InitByCombo(CSkill& skill, int skillSeq, ActorFightLogicComponent& fightLogic) override;
  void Execute(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info) override;
  EffectExecuteType GetEffectExecuteType() const override { return EffectExecuteType::View; }
  /// Empty for a type without a window.
  static std::string GetWindowNameByType(int type);
};

// ---- The controls are hidden in the same way. Of several hidings the last says when they come back.

using HideOperationUIData = EffectWindow;

class HideOperationUI : public EffectEntry<HideOperationUI, HideOperationUIData> {
 public:
  using EffectEntry::EffectEntry;
};

class HideOperationUIHandle : public BaseEffectHandle {
 public:
  void InitByCombo(CSkill& skill, int skillSeq, ActorFightLogicComponent& fightLogic) override;
  void Execute(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info) override;
  EffectExecuteType GetEffectExecuteType() const override { return EffectExecuteType::View; }

 private:
  int ms_timerSeq = -1;
};

// ---- Those who are no cards vanish from a cone in front of the hero, where a cut shot will stand.

struct SceneDisappearData : EffectWindow {
  SceneDisappearData() = default;
  explicit SceneDisappearData(const ResSkillSceneDisappear& row);
  /// Half of the opening, in degrees.
  float n_angle = 0;
  float m_raduis = 0;
};

class SceneDisappear : public EffectEntry<SceneDisappear, SceneDisappearData> {
 public:
  using EffectEntry::EffectEntry;
  Ptr<Camera> m_camera;
  int m_oldCullMask = 0;
  List<LifePtr<SceneActor>> m_dispearTargets;
};

class SceneDisappearHandle : public BaseEffectHandle {
 public:
  void InitByCombo(CSkill& skill, int skillSeq, ActorFightLogicComponent& fightLogic) override;
  void Execute(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info) override;
  void EndExecute(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info, bool isForceStop) override;
  EffectExecuteType GetEffectExecuteType() const override { return EffectExecuteType::View; }
};

}  // namespace brelm
