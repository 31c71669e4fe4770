#pragma once
#include "actors/components/SceneActorComponent.h"
#include "actors/presentation/effects/IActorDisableEffect.h"
#include "combat/skills/timeline/SkillEffectHandle.h"

namespace brelm {

class ActorEffectController;
class BaseEffectHandle;
class CCombo;
class CSkill;
class CSound;

/// How the attack of a play is ended.
struct AttackClearing {
  /// The actor goes idle whatever it does.
  bool isForceIdle = false;
  /// Entries, effects and the camera are left as they are.
  bool retainEffect = false;
  /// The play that is meant; -1 is all of them.
  int clearSeq = -1;
  /// Entries that could stay go too, unless the skill has come to its own end.
  bool clearAll = false;
  /// Cooldown and costs are given back, for the keys that allow it.
  bool revertConsume = false;
  /// Even effects that would outlive their play go.
  bool clearAllFX = false;
  bool skillEnd = false;
};

/// Carries out the skill that an actor plays. It owns the timeline, and keeps the play's time and speed, the hit stop,
/// the effects that were spawned and the actors that were hit.
class ActorFightLogicComponent : public SceneActorComponent, public IActorDisableEffect {
 public:
  // ---- A play
  /// 1, 2, 3 and so on: the number by which a play's entries and effects are known.
  int GetNextSeq() { return ++m_seq; }
  /// Clears the effects of play `clearSkillSeq` and queues the skill's entries. Those that begin at 0 have started when
  /// this returns, unless the combo is played beside the skill state.
  void HandleEventPlayAttack(const Ptr<CCombo>& currentCombo, int skillSeq, bool isChargeSkill, int clearSkillSeq,
                             bool skipSkilState);
  void ClearAttack(const AttackClearing& how);
  void ClearAttack(bool isForceIdle, bool retainEffect, int clearSeq, bool clearAll, bool revertConsume,
                   bool clearAllFX, bool skillEnd) {
    ClearAttack({isForceIdle, retainEffect, clearSeq, clearAll, revertConsume, clearAllFX, skillEnd});
  }
  /// The entries and effects alone.
  void ClearEffect(int clearSeq, bool clearAll, bool revertConsume, bool clearAllFX, bool skillEnd);
  /// Ends slow frames, and what cannot stay of all plays.
  void Clear();
  /// Ends every entry and forgets the effects.
  void OnActorUnInst();
  void RemoveEffect() { OnActorUnInst(); }

  /// The one that began last; it may be played beside the skill state.
  const Ptr<CCombo>& CurCombo() const { return m_combo; }
  Ptr<CSkill> CurSkill() const;
  const Ptr<CCombo>& StateCombo() const { return m_stateCombo; }
  VInt m_curSkillPlayedTime() const { return SkillRunTime; }

  // ---- Entries
  void QueueEffect(const Ptr<BaseEffectInfo>& info);
  /// From outside of a skill: an attack is prepared first.
  void HandleQueueEffect(const Ptr<BaseEffectInfo>& info);
  /// Starts or ends an entry that stands on no timeline.
  void HandleEffect(bool isStart, bool isForceStop, BaseEffectInfo& info);
  void StartExecuteEffect(BaseEffectInfo& info);
  void UpdateEffect(BaseEffectInfo& info);
  void EndExecuteEffect(BaseEffectInfo& info, bool isForceStop);
  static EffectExecuteType GetEffectUpdateType(const BaseEffectInfo& info);
  /// The one handle of that kind.
  static BaseEffectHandle& GetHandle(EffectType type);
  /// The kinds that act on the camera or the whole screen.
  static bool IsSomeEffectType(EffectType type);
  SkillEffectHandle& skillEffectHandle() { return m_effectsHandle; }

  // ---- Speed
  VInt GetPlaySpeed() const;
  /// Skill, animation and effects run at 1 / this.
  VInt SkillSlowRate() const { return m_SkillSlowRate; }
  void SetSkillSlowRate(VInt rate);
  /// The same by the speed, 0 to 1.
  void ChangeSpeed(float speed);
  /// The hit stop: the skill stands still for so many seconds. One that runs is made longer, never shorter.
  void HandlePauseAnimation(VInt lastTime);
  bool PauseAnimation() const { return m_pauseAnimationEndTime > VInt::zero; }

  // ---- Hits and armour
  void RecordHits(const List<SceneActor*>& actors);
  /// Lets the AI choose among those that were hit, if it has nobody alive.
  void RefreshHitLockTarget();
  void ClearTarget();
  /// These three go by the skill state's own skill, whatever is cast beside it.
  bool GetSkillSuperArmor();
  int GetCurSkillSuperArmorLevel() const;
  bool IsCastingWeakSkill();

  // ---- Effects and sounds
  void AddFxComponent(const Ptr<ActorEffectController>& effect);
  /// The effect has switched itself off.
  void ActorDisableEffectHandle(ActorEffectController* effect) override;
  /// Ends those of that play, or of all with a negative number, that allow it; by force every one.
  void ClearFx(int clearSeq, bool forceToClear);
  Ptr<ActorEffectController> GetIndexFx(int skillSeq, int index) const;
  int skillEffectLayer();
  void PlayGameStateSound(const CSound& sound);
  void PlayGameStateSound(const std::string& name);

  // ---- Called by the actor
  void Initialize() override;
  void UnInitialize() override;
  void Update(float deltaTime) override;
  void UpdateLogic(VInt deltaTime) override;
  void OnActorOutSight() override;

  /// Seconds of the present play, at its speed.
  VInt SkillRunTime;
  /// Its start on the actor clock.
  VInt m_curSkillStartTime;
  bool m_isChargeSkill = false;
  /// Whether this play, and the one before, have hit anybody; the rendered frame of the last hit.
  bool m_isSkillHitActors = false, m_isLastSkillHitActors = false;
  int m_recordHitFrame = 0;
  /// Whom position moves aim at, and where.
  LifePtr<SceneActor> m_posMoveTarget;
  VInt3 m_posMoveTargetPos;

 private:
  void InitAttackInfoList(int skillSeq);
  Ptr<CSkill> StateSkill() const;
  bool HasCutShots() const;
  void _ChangePlaySpeed(VInt speed);
  void SetEffectsPaused(bool paused);
  void EndPause();
  void ForgetLife();

  SkillEffectHandle m_effectsHandle{*this};
  Ptr<CCombo> m_combo;
  /// That of the skill state.
  Ptr<CCombo> m_stateCombo;
  int m_seq = 0;
  VInt m_SkillSlowRate = VInt::One;
  /// On the actor clock; -1 without a hit stop.
  VInt m_pauseAnimationEndTime = VInt::negativeOne;
  List<Ptr<ActorEffectController>> m_currentFX;
  List<LifePtr<SceneActor>> m_hitActors;
};

}  // namespace brelm
