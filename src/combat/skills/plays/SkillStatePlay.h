#pragma once
#include "combat/skills/SkillTiming.h"
#include "engine/math/Rotation.h"

namespace brelm {

class ActorFightLogicComponent;
class CCombo;
class CSkill;
class ReportKey;
class SceneActor;
enum class SkillLockType;

/// One play of a skill within the skill state: it starts animation and timeline, lets the hero aim and walk, moves the
/// actor as the animation does, and ends the attack. Special kinds of skills change a step or two.
class SkillStatePlay : public Object {
 public:
  struct Start {
    /// The play that this one replaces, or 0, and whether its effects must go.
    int lastSkillSeq = 0;
    bool isClearFx = false;
    bool isRelease = false, isForce = false;
    /// The actor was not casting before.
    bool isFirstEnterSkill = false;
  };

  static SkillPlayType GetSkillStateType(int skillKind);

  virtual void Init(SceneActor* actor, const Ptr<CCombo>& combo, const Start& start);
  virtual void Enter();
  /// Asked only of skills whose hard time has no end.
  virtual bool IsFinish();
  virtual void Leave(bool interrupt);
  /// Another skill takes over without a `Leave`.
  virtual void Replace();
  /// The times are scaled by the speed of the skill.
  void Update(float deltaTime);
  void UpdateLogic(VInt deltaTime);

  const Ptr<CCombo>& Combo() const { return m_combo; }
  int SelfSkillSeq() const { return m_selfSkillSeq; }

  /// The turn by which the one looks at the other; its own without a target or at the same place.
  static Rotation GetAttackRotation(SceneActor* own, SceneActor* target);
  /// A statue has no animation.
  static bool CanPlayAnimator(SceneActor* actor);

 protected:
  virtual void DoSkill();
  virtual void UpdateSkill(VInt deltaTime);
  void ClearAttack(bool interrupt);
  /// Where the combo wants that.
  void HideWeapon(bool hide);
  /// The card whose doings the battle's report counts, or 0.
  int ReportedCard() const;
  /// The actor clock in whole seconds.
  static int ReportedTime();
  /// Counts one more use by that card, and notes its time.
  void ReportUse(const ReportKey& count, const ReportKey& timePoint, int time) const;
  /// Where the stick points; ahead without one.
  Vector3 SteeredForward() const;
  CSkill& skill() const;
  ActorFightLogicComponent& fightLogic() const;

  /// It owns the state that owns this.
  SceneActor* m_sceneActor = nullptr;
  Ptr<CCombo> m_combo;
  Start m_start;

 private:
  void PlaySkillCheck();
  void PlayAnimation();
  void ReportCast();
  void ReportDuration();
  void HandleLockTarget();
  SceneActor* GetLockTarget(SkillLockType type);
  void UpdateMountGait(bool isSteered);
  void Walk(const VInt3& moveDir, VInt deltaTime);
  void HandleRotateDuringSkill(VInt deltaTime);
  bool HandleRotateDuringSkillWithoutTarget(VInt deltaTime);
  void UpdateMonsterMove(float deltaTime);
  void UpdateMonsterMoveLogic(VInt deltaTime);
  void UpdateEnterCompeteState();

  int m_selfSkillSeq = 0;
  LifePtr<SceneActor> m_lockTarget;
  /// Its effects belong to a combine skill, and outlive it.
  bool m_isInCombineSkill = false;
  VInt m_startTime;
};

}  // namespace brelm
