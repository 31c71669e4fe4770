#pragma once
#include "Ground.h"
#include "combat/damage/reactions/BaseHitEffect.h"
#include "math/VInt.h"
#include "math/VInt3.h"

namespace brelm {

class BaseHitEffect;
class SceneActor;

/// The juggle. The victim is launched, may be launched again in the air, lands, perhaps with a bounce, lies open to
/// blows for a moment, then invincible, and stands up.
class HitFloating : public BaseHitEffect {
 public:
  /// After enough blows, or shortly after the first landing.
  bool CanRollUp() const;
  /// The victim wants to act: it gets up now if it has lain for the least time.
  void CheckEndFullGround();
  /// Whether this body, in flight, knocks the other monster up. It loses speed when it does.
  bool CanHitOtherFloat(SceneActor* other);
  /// Hangs in the air, slowed, for so long.
  void EnterPeerlessControl(VInt duration);
  void LeavePeerlessControl();

  bool IsBeingBack() const override { return true; }

 protected:
  void InitEffect() override;
  void Reset() override;
  bool ReciveNewHitEffect(BaseHitEffect& next) override;
  void PlayEffectDeltail() override;
  void UpdateEffect(VInt deltaTime) override;
  void PrepareLeave() override;
  void UpdateLeaving() override;
  void FaceBackAlongAttack() const;

 private:
  struct Juggle {
    int m_hitTimes = 1, m_groundTimes = 0, m_hitOtherCount = 0;
    /// What is left of the present phase of lying.
    VInt m_hitGroundTime;
    bool m_isFullGround = false;
    /// The time of the first landing.
    VInt m_beginCanRollUpTime;
    VInt m_leftPeerlessCtrlTime;
    VInt m_curAnimaSpeed = VInt::One;
    /// What this juggle has to undo.
    bool isInvincible = false, hidesShadow = false;
  };

  void Relaunch(const BaseHitEffect& next);
  void UpdateGrounded();
  void Bounce();
  void Land(float fade);
  void UpdateAirborne();
  void UpdateLying(VInt deltaTime);
  VInt m_totalHitGroundTime() const;
  void SetCurveSpeed(VInt speed, bool hangs);
  void EndInvincibility();
  void SetHitPosFloatingZhong();
  void CoverHitDirZhongJi();

  Juggle m_juggle;
};

/// A juggle in a whirl: the victim is drawn to its centre, and no blow reaches it for the time of the stagger.
class HitRotating : public HitFloating {
 protected:
  void InitEffect() override;
  void UpdateEffect(VInt deltaTime) override;
  void HandleMove(VInt deltaTime) override;
  bool IsInRotating() const override { return m_leftRotateTime > VInt::zero; }

 private:
  VInt m_leftRotateTime;
  VInt3 m_centerPos;
};

}  // namespace brelm
