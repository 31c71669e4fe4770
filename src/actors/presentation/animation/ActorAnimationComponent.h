#pragma once
#include "actors/components/SceneActorComponent.h"
#include "actors/presentation/IActorInstComponent.h"
#include "actors/presentation/animation/AnimationContext.h"
#include "core/motion/RootMotion.h"

namespace brelm {

class ActorTransformCacher;
class WeaponGameInstance;
enum class EMoveType;

/// Through here everybody plays an actor's animations: body, mount and weapon keep to matching states and speeds.
///
/// While a lockstep client catches up with the frames before its arrival nothing is shown, but progress and root motion
/// run as they did for everybody else.
class ActorAnimationComponent : public SceneActorComponent,
                                public IActorInstComponent,
                                public IActorLodChangeComponent {
 public:
  ActorAnimationComponent();

  void InitData(const Ptr<CreateActorParam>& data) override;
  void UnInitialize() override;
  void Update(float deltaTime) override;
  void UpdateLogic(VInt deltaTime) override;
  void OnActorInSight() override { PlayForState(); }
  void OnActorOutSight() override { m_rootMotion.m_curAnimationMoveClip = nullptr; }
  void OnActorInst() override;
  void OnActorAfterInst() override { PlayForState(); }
  void OnActorUnInst() override;
  void OnLodChangeInst(bool isNormal) override;

  /// The body's.
  const Ptr<AnimationContext>& m_AnimationContext() const { return m_PlayerAnimationContext; }
  const Ptr<BakedPlayer>& BakedAnimPlayer() const { return m_PlayerAnimationContext->BakedAnimPlayer(); }
  const Ptr<Animator>& m_animator() const { return m_PlayerAnimationContext->TAnimator(); }

  // ---- Playing

  /// On body, mount and weapon; tells whether the body shows it.
  bool PlayAnimator(std::string_view name, float speed = 1, const AnimationPlay& how = {});
  void PlayAnimatorWithWeapon(std::string_view name, float speed, bool isRepeated);
  void PlayWeaponAnimtion(std::string_view animatorName, float speed, bool isRepeated);
  /// Body and mount begin their states anew.
  void SetAnimation();

  /// With `bEnsureAnim` a model that cannot idle stands.
  void PlayIdle(bool bEnsureAnim = false);
  /// Coming to rest from an actor state.
  void PlayPlayerIdle(int idleType);
  void PlayIdleAnim(bool playFightIdle, int preState);
  void PlayMove(float speed = 1);
  void PlayWalk(float speed) { PlayOnBodyAndWeapon("walk", speed, speed); }
  void PlayWalkForward(float speed) { PlayOnBodyAndWeapon("walk_F", speed, speed); }
  void PlayWalkBackward(float speed) { PlayOnBodyAndWeapon("walk_B", speed, speed); }
  void PlayWalkLeft(float speed) { PlayOnBodyAndWeapon("walk_L", speed, speed); }
  void PlayWalkRight(float speed) { PlayOnBodyAndWeapon("walk_R", speed, speed); }
  void PlayFly(float speed) { m_PlayerAnimationContext->PlayFly(speed); }
  void PlaySprint(float speed) { m_PlayerAnimationContext->PlaySprint(speed); }
  void PlayFail(float speed) { m_PlayerAnimationContext->PlayFail(speed); }
  void PlayAppear(float speed) { m_PlayerAnimationContext->PlayAppear(speed); }
  void PlayRollUpStart() { PlayOnFoot("fall_start"); }
  void PlayRollUpLoop() { PlayOnFoot("fall_loop"); }
  void PlayRollUpEnd() { PlayOnFoot("fall_end"); }
  void PlayDizzinessIn() { PlayDizzy("vertigo_in", 1); }
  void PlayDizziness(float speed) { PlayDizzy("vertigo", speed); }
  /// False for an actor who has no such state.
  bool PlayDeath();
  void PlayPoSui(const Delegate<void()>& callback);
  void PlayPlayerBlock(float fade);
  void PlayBlock() { PlayOnBodyAndWeapon("gedang_loop", 1, 1); }
  void PlayBlockRunForward(float speed) { PlayOnBodyAndWeapon("gedang_run_F", speed, 1); }
  void PlayBlockRunBackward(float speed) { PlayOnBodyAndWeapon("gedang_run_B", speed, 1); }
  void PlayBlockRunLeft(float speed) { PlayOnBodyAndWeapon("gedang_run_L", speed, 1); }
  void PlayBlockRunRight(float speed) { PlayOnBodyAndWeapon("gedang_run_R", speed, 1); }
  void PlayBlockBeAttack() { PlayAnimatorWithWeapon("gedang_hit", 1, true); }
  void PlayCompeteEndAnimator(bool win);
  void PlayNpcStandAnim(std::string_view anim, const Delegate<void()>& action, const Delegate<void()>& callback) {
    m_PlayerAnimationContext->PlayNpcStandAnim(anim, action, callback);
  }
  /// An NPC opens or closes his umbrella.
  void PlayRainAnimation(bool isRain);
  /// A flinch over whatever plays. `hitPos`: none, front, right, back, left.
  void OnActorParticialHit(float weight, float speed, int hitPos);

  // ---- Speed

  /// Only with `isLogic` progress and root motion of the logic follow.
  void SetAnimatorSpeed(VInt speed, bool isLogic);
  void PauseAnimation();
  void ResumeAnimation();
  bool CheckCanUpdateSpeed() const;
  /// Hears that a card's speed has changed.
  void UpdateSpeed(const Ptr<Object>& card, const Ptr<Object>&);

  // ---- What plays

  bool HasState(std::string_view name) const { return m_PlayerAnimationContext->HasState(name); }
  bool CheckHasAnimation(std::string_view animName, bool useContain = false) const {
    return m_PlayerAnimationContext->CheckHasAnimation(animName, useContain);
  }
  bool IsMountOnIdleAni() const;
  bool IsMountOnRunAni() const;
  bool IsPlayerOnMountRunAni() const;
  bool IsPlayerOnMountIdleAni() const;
  /// The state is the one for that way of moving.
  bool IsInRunAni(EMoveType moveType) const;
  bool IsInDownGroundAni() const;
  bool NeedUpdateBakeMotionDeltaPosition();

  // ---- Progress and root motion; see RootMotion

  void OnPlayAnimation(std::string_view name, VInt speed, VInt fade) { m_rootMotion.Start(name, speed, fade); }
  /// The baked data have the state.
  bool HasState(int32_t nameHash) const;
  /// By the hash of the clip.
  bool IsPlaying(int32_t nameHash) const;
  /// 1 at the end of the state; good for logic.
  VInt GetNormalizedTime() const;
  /// State, time and end come from `m_rootMotion`: with baked data, and in shared battles, where the model may be
  /// absent.
  bool GoesByRootMotion() const;
  VInt2 GetDeltaAnimationMoveLogic(VInt /*deltaTime*/ = {}) { return m_rootMotion.TakeLogicMove(); }
  Vector2 GetDeltaAnimationMove(float /*deltaTime*/ = 0) { return m_rootMotion.TakeViewMove(); }

  // ---- For the display

  void ResetAnimationMode();
  void SetAnimationMode(AnimationDriveMode mode);
  void ShowAnimator(bool isShow);
  /// `type` is the monster's, or -1.
  void SetAnimatorEnable(bool isEnable, int type);
  void AnimatorEnableOnForceHideStateChange(bool enable);
  /// A baked model moves only the joints that something hangs on.
  void UseBakedJoint(std::string_view jointName, bool bUse);
  void SyncIsOnMount(bool isOnMount) { m_isOnMount = isOnMount; }
  void InitMountAnimator(const Ptr<Animator>& animator);
  void ClearMountAnimator() { m_mountAnimationContext->Clear(); }
  void SetCurrentWeapon(const Ptr<WeaponGameInstance>& weapon) { m_curWeapon = weapon; }

  const Ptr<AnimationContext> m_PlayerAnimationContext, m_mountAnimationContext;
  RootMotion m_rootMotion;

 private:
  void InitInstanceComponents();
  void BindShaderController();
  void PlayForState();
  void GoOn();
  bool PutOff(std::string_view name = "");
  void PlayOnBodyAndWeapon(std::string_view name, float bodySpeed, float weaponSpeed);
  void PlayOnFoot(std::string_view name);
  void PlayDizzy(std::string_view name, float speed);
  void PlayWeaponIdle();
  void ShowUmbrella(bool show);
  void EndRain();
  bool HasUmbrella();

  Ptr<ActorTransformCacher> m_transCacher;
  Ptr<WeaponGameInstance> m_curWeapon;
  std::string m_animBeforeRain;
  bool m_isOnMount = false, m_defaultStand = false;
  /// Something was asked for while the client was catching up.
  bool m_isPutOff = false;
};

}  // namespace brelm
