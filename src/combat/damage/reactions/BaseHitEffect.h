#pragma once
#include <string>

#include "Ground.h"
#include "combat/damage/reactions/DamageAnimType.h"
#include "combat/damage/reactions/HardPhysical.h"
#include "combat/damage/records/DamageKinds.h"
#include "math/VInt.h"
#include "math/VInt3.h"

namespace brelm {

class ActorAnimationComponent;
class CDamageInfo;
class CHard;
class DamageState;
class HurtInfo;
class SceneActor;
class SpringBoneSys;

enum class HitEffectProcess { None = 0, Init = 1, DelayPlaying = 2, Effecting = 3, Leaving = 4, DeathWait = 5 };

/// What one stagger does with its victim: moves it along the curve, plays its animations, says when it is over and what
/// becomes of further blows. Effects are pooled; each use begins with `InitEffectByHard`, and most never get to play
/// because the running one takes their blow in.
class BaseHitEffect : public Object {
 public:
  // ---- For the damage state
  void InitEffectByHard(DamageState& state, BeHitPos side, const Ptr<CHard>& hard, const Ptr<HurtInfo>& hurt);
  bool IsValid() const { return m_isValid; }
  /// Off lockstep maps it first waits for the blow's delay.
  void PlayEffect();
  /// True: the new effect takes this one's place.
  bool ReciveNewEffect(BaseHitEffect& next) { return ReciveNewHitEffect(next); }
  void Update(VInt deltaTime);
  void HandleViewMove(float deltaTime);
  void LateUpdate();
  /// Before it goes back to its pool.
  void BaseReset();

  bool IsDuringEffect() const { return m_process != HitEffectProcess::None; }
  HitEffectProcess m_curProcess() const { return m_process; }
  virtual bool IsBeingBack() const { return m_physical.m_horizonSpeed > VInt::zero; }
  virtual bool IsCatchHard() const { return false; }
  SceneActor* m_Attacker() const;
  /// The curve that this blow gives a victim at that height.
  HardPhysical::Curve CurveFrom(VInt height) const;
  /// In the logic and in the view.
  static void SetHeight(const SceneActor& actor, VInt height);
  /// For the log of a lockstep battle.
  std::string ClassName() const;

  /// That of the stagger when the effect began; it names the pool.
  HitType m_hitType = HitType::HT_None;
  Ptr<CHard> m_hard;
  Ptr<HurtInfo> m_hurtInfo;
  DamageAnimType m_damageAniType = DamageAnimType::None;
  BeHitPos m_hitPos = BeHitPos::F;
  HardPhysical m_physical;
  VInt3 m_moveDir;
  /// The victim is drawn to `m_attackPos`, and stops `m_randomDis` short of it.
  bool m_isMoveToAttackPos = false;
  VInt3 m_attackPos;
  VInt m_randomDis;
  bool m_ignoreUpSpringSwitch = false;

 protected:
  /// Overrides begin with this one.
  virtual void InitEffect();
  virtual void Reset() {}
  virtual bool ReciveNewHitEffect(BaseHitEffect& next);
  virtual void PlayEffectDeltail() {}
  virtual void LateUpdateEffect(VInt) {}
  virtual void UpdateEffect(VInt) {}
  virtual void HandleMove(VInt deltaTime);
  /// A living victim begins to recover.
  virtual void PrepareLeave() {}
  virtual void UpdateLeaving() { m_process = HitEffectProcess::None; }
  virtual bool IsInRotating() const { return false; }

  /// A dead victim does not recover: it lies for a moment, or the effect is over at once.
  void RequestLeave();
  /// Slows the animation to a stagger time that is longer than it. Tells whether it did.
  bool isPlayHardTimeSpeed(bool isFloating);
  /// The standard length of a blow's animation.
  static VInt HitTime(bool isFloating);
  void PlayAnimation(DamageAnimType type, VInt speed = VInt::One, float fade = 0);
  /// For a further blow on a victim that has been felled: none brings it to its feet.
  void JoltOnGround();
  bool IsAniEnd(VInt endTime) const;
  bool ActorHasAni(DamageAnimType type) const;
  void MoveDir(const VInt3& direction, VInt distance) const;
  VInt LogicHeight() const;
  void SetHeight(VInt height) const;
  /// Advances the curve, and gives the victim its height.
  void FollowCurveUp(VInt deltaTime);
  void ShowShadow(bool show) const;
  /// None without a display.
  SpringBoneSys* SpringBones() const;
  bool IgnoresHitMove() const;
  const CDamageInfo& Damage() const;
  ActorAnimationComponent* Animation() const;
  /// Throws NullReference when it has gone.
  SceneActor& Victim() const;

  DamageState* m_targetState = nullptr;
  LifePtr<SceneActor> m_targetActor;
  HitEffectProcess m_process = HitEffectProcess::None;
  VInt m_effectPassTime;
  VInt m_fHardSpeed = VInt::One;
  /// The part of the curve's way that the victim has gone.
  VInt m_horizonDis;
  /// What the attacker's distance leaves of launch and push.
  VInt m_vSpeedPowerDesc = VInt::One, m_powerDescHorizonDis = VInt::One;
  /// The victim had no health when the effect began.
  bool m_playerDeath = false;
  bool m_isValid = false;

 private:
  void InitPull();
  void InitPower(VInt distance);
  void FallOffMount() const;
  void AimAtPullPoint();
  void LerpViewHeight(VInt deltaTime) const;

  VInt m_deathWaitTime, m_updateDeltaTime;
  float m_viewLogicUpdateDiffTime = 0;
};

}  // namespace brelm
