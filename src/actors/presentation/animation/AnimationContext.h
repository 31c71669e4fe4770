#pragma once
#include "actors/presentation/animation/AnimationPlay.h"
#include "actors/presentation/model/AnimationDriveMode.h"
#include "engine/animation/Playback.h"
#include "math/VInt.h"

namespace engine {
class Animator;
class AnimatorController;
class BakedPlayer;
}  // namespace engine

namespace brelm {

/// Plays the states of one model, whether bones or baked movements drive it, and keeps its coarse twin in step.
///
/// It remembers the state that was asked for last, also without a model, so that the next model can go on with it. A
/// model that is switched off takes every state too, and stands at its beginning until it is seen again.
/// Logic reads a state's progress from a clock of its own that runs by ticks, never from the picture.
///
/// A play tells whether the model shows the state now. Callers try another when it does not.
class AnimationContext : public Object {
 public:
  using AnimMgrDelegate = Delegate<void()>;

  // ---- The model

  void SetAnimator(const Ptr<Animator>& animator, const Ptr<BakedPlayer>& bakedPlayer, bool isPlayer,
                   bool isReplayAnimation, const std::string& name);
  /// Other states for the same model.
  void SetAnimator(const Ptr<AnimatorController>& replace, bool continueCurAnimate);
  void SetLowAnimator(const Ptr<Animator>& animator, const Ptr<BakedPlayer>& bakedPlayer);
  /// The twin, which has kept step, is the model now.
  void ExchangeLowAnimator();
  /// Another model goes on where this one is.
  void ExchangeLodAnimator(const Ptr<Animator>& animator, const Ptr<BakedPlayer>& bakedPlayer, bool isNormal);
  void ExchangeNormalAnimator(const Ptr<Animator>& animator, const Ptr<BakedPlayer>& bakedPlayer) {
    ExchangeLodAnimator(animator, bakedPlayer, true);
  }
  /// For a model that has both. The state begins anew.
  void ToggleAnimPlayerMode(AnimationDriveMode mode);
  void ResetAnimator();
  void ResetIsBakedAnim();
  /// Lets go of the model; `Clear` forgets the state as well.
  void ClearOnUnInst();
  void Clear();

  const Ptr<Animator>& TAnimator() const { return m_model.animator; }
  const Ptr<BakedPlayer>& BakedAnimPlayer() const { return m_model.baked; }
  AnimationDriveMode AnimMode() const { return m_animMode; }
  bool IsBakedAnim() const;
  /// It has an animator; a hero's must have got its own states.
  bool IsAnimatorFinish() const;
  bool NeedUpdateLowAnimator() const { return m_isNormalAnimator && m_low.animator; }
  bool NeedUpdateLowBakedPlayer() const { return m_isNormalAnimator && m_low.baked; }
  CullingMode AnimatorCullMode() const;
  void SetAnimatorCullMode(CullingMode mode);
  void SetFloat(std::string_view name, float value);

  // ---- States

  bool HasState(std::string_view name) const;
  /// A clip has the name, or has it in its name.
  bool CheckHasAnimation(std::string_view an, bool useContain = false) const;
  /// What the model shows, not what was asked for.
  bool IsPlaying(std::string_view name) const;
  bool IsInDownGroundAni() const;
  static bool IsDownGroundState(int32_t nameHash);
  bool CheckCurrentStateNameIsStartWith(std::string_view value) const { return m_currentStateName.starts_with(value); }
  /// The state counts as asked for, and nothing plays.
  void Remember(std::string_view name);

  // ---- Playing

  bool PlayAnimator(std::string_view name, float speed = 1, const AnimationPlay& how = {});
  /// The remembered state from its start; a callback that waited is dropped.
  void ResumeBeforeAnimation(bool bForce);
  /// The remembered state from there on. Its clock and its callback stay.
  void GoOnAt(float progress);
  /// Over the present state, on another layer.
  void PlayParticialAnim(std::string_view name, int layer, float speed, float weight);
  // Straight to the model: nothing is remembered.
  void Play(std::string_view stateName, int layer = 0, float normalizedTime = 0);
  void CrossFade(std::string_view stateName, float normalizedTransitionDuration, int layer = 0,
                 float normalizedTimeOffset = 0);

  // ---- Time

  void Update(float deltaTime);
  void UpdateLogicTime(VInt time) { m_fAnimatorTotleTime += time * m_currentSpeed; }
  /// 1 at the end of the state, by the logic's clock. A state of unknown length lasts 5 seconds.
  VInt GetNormalizedTimeLogic();
  float GetNormalizedTime() { return GetNormalizedTimeLogic().scalar(); }
  /// Tells whether the length is known. On lockstep maps what bones play lasts 2 seconds.
  bool CheckAnimationLength();
  /// The state has ended; one that loops, when it has played for `time`, unless that is 0.
  bool IsStop(float time = 0);

  float AnimSpeed() const { return m_currentSpeed; }
  float GetAnimatorSpeed() const { return m_currentSpeed; }
  void SetAnimSpeed(float speed);
  void UpdateSpeed(float speed) { SetAnimSpeed(speed); }
  void PauseAnimation();
  void ResumeAnimation();

  // ---- States by what they mean. Heroes have others in the main city. `hitPos`: none, front, right, back, left.

  bool PlayIdle(float speed = 1);
  /// Coming to rest from the actor state `idleType`.
  void PlayPlayerIdle(int idleType, float speed = 1);
  void PlayMainCityIdle(float speed = 1) { PlayAnimator("stand_run_end", speed); }
  void PlayMove(float speed = 1);
  void PlayMoveIn(float speed = 1) { PlayAnimator("run_in", speed); }
  void PlayMoveInMainCity(float speed = 1);
  void PlayMoveStartMainCity(float speed = 1) { PlayAnimator("stand_run_start", speed); }
  void PlaySprint(float speed = 1);
  void PlayWalk(float speed = 1) { PlayAnimator("walk", speed); }
  void PlayWalkForward(float speed = 1) { PlayAnimator("walk_F", speed); }
  void PlayWalkBackward(float speed = 1) { PlayAnimator("walk_B", speed); }
  void PlayWalkLeft(float speed = 1) { PlayAnimator("walk_L", speed); }
  void PlayWalkRight(float speed = 1) { PlayAnimator("walk_R", speed); }
  void PlayFly(float speed = 1) { PlayAnimator("fly", speed); }
  void PlayFail(float speed = 1) { PlayAnimator("qiecuo_fail01", speed); }
  void PlayDizzinessIn(float speed = 1) { PlayAnimator("vertigo_in", speed); }
  void PlayDizziness(float speed = 1) { PlayAnimator("vertigo", speed); }
  void PlayPoSui(float speed, const AnimMgrDelegate& cb) { PlayAnimator("posui", speed, {.callback = cb}); }
  /// False when the model can only hold the block, not raise it.
  bool PlayPlayerBlock(float speed, float fade);
  void PlayBlock(float speed = 1) { PlayAnimator("gedang_loop", speed); }
  void PlayBlockBeAttack(float speed = 1) { PlayAnimator("gedang_hit", speed); }
  void PlayBlockRunForward(float speed = 1) { PlayAnimator("gedang_run_F", speed); }
  void PlayBlockRunBackward(float speed = 1) { PlayAnimator("gedang_run_B", speed); }
  void PlayBlockRunLeft(float speed = 1) { PlayAnimator("gedang_run_L", speed); }
  void PlayBlockRunRight(float speed = 1) { PlayAnimator("gedang_run_R", speed); }
  void PlayCompeteAnimator(float speed, const AnimMgrDelegate& callBack) {
    PlayAnimator("pinzhao_start", speed, {.callback = callBack});
  }
  void PlayCompeteLoopAnimator() { PlayAnimator("pinzhao_loop_piaodai"); }
  void PlayCompeteEndAnimator(bool win) { PlayAnimator(win ? "pinzhao_win" : "pinzhao_fail"); }
  /// Who lies on the ground already stays there, unless forced.
  bool PlayDeath(bool forcePlay, float speed = 1);
  void PlayResurrection(float speed = 1) { PlayAnimator("die", speed); }
  void PlayVictory(float speed = 1) { PlayAnimator("victory", speed); }
  void PlayCollapse(float speed = 1) { PlayAnimator("collapse", speed); }
  void PlayCollapse1(float speed = 1) { PlayAnimator("collapse01", speed); }
  void PlayCollapse2(float speed = 1) { PlayAnimator("collapse02", speed); }
  void PlayInscene(float speed = 1) { PlayAnimator("appearance", speed); }
  void PlayChuChang01(float speed = 1) { PlayAnimator("chuchang01", speed); }
  void PlayChuChang02(float speed = 1) { PlayAnimator("chuchang02", speed); }
  void playStrop(float speed = 1) { PlayAnimator("huasuo", speed); }
  void playStropDown(float speed = 1) { PlayAnimator("huasuodown", speed); }
  void playStropEnd(float speed = 1) { PlayAnimator("huasuoend", speed); }
  void playStand(float speed = 1) { PlayAnimator("stand", speed); }
  void playStandby(float speed, std::string_view standName) { PlayAnimator(standName, speed); }
  void PlayDisapper(float speed = 1) { PlayAnimator("disappear", speed); }
  void PlayNoramlAttacked(int hitPos, float speed = 1) { PlayFromSide("hit_", hitPos, speed); }
  void PlayFloatingUp(int hitPos, float speed = 1) { PlayFromSide("floating_up_", hitPos, speed); }
  void PlayFloatingDown(int hitPos, float speed = 1) { PlayFromSide("floating_loop_", hitPos, speed); }
  void PlayStandUp(int hitPos, float speed = 1) { PlayFromSide("standup_", hitPos, speed); }
  /// `action` runs after each `ResumeBeforeAnimation`.
  bool PlayNpcStandAnim(std::string_view anim, const Delegate<void()>& action, const AnimMgrDelegate& callback);
  // No model has states for these.
  void PlayAppear(float = 1) {}
  void PlayFight2Idle(float = 1) {}
  void PlayUIStand(float = 1) {}
  void PlayDodge(float = 1) {}

  /// The state that was asked for last, and the hash of the one that was begun last.
  std::string m_currentStateName;
  int32_t m_currentStateHash = 0;
  /// How long it has played at its speed, by frames and by ticks.
  float m_playAnimTime = 0;
  VInt m_fAnimatorTotleTime;
  /// The model is a hero's.
  bool IsPlayerActor = false;
  std::string ActorName;

 private:
  struct Model {
    Ptr<Animator> animator;
    Ptr<BakedPlayer> baked;
  };

  template <class Use>
  void ForDrivers(Use use) const;
  void ShowAtOnce() const;
  void Begin(std::string_view name, const std::string& previous, const AnimationPlay& how);
  bool HasReachedCallBack();
  bool IsHeroInCity() const;
  void PlayFromSide(std::string_view prefix, int hitPos, float speed);

  Model m_model, m_low;
  AnimationDriveMode m_animMode = AnimationDriveMode::Animator;
  bool m_isNormalAnimator = true, m_isAnimatorRunTimeFinish = false, m_nextIdleFade = false;
  AnimMgrDelegate m_playEndCB;
  float m_dstProcess = 0.99f;
  Delegate<void()> m_standAnimAction;
  float m_currentSpeed = 1, m_pauseAnimationSpeed = 1;
  /// In seconds; below 0 while it is not known.
  VInt m_fAnimatorLength;
};

}  // namespace brelm
