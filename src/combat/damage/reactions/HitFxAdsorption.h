#pragma once
#include "Ground.h"
#include "combat/damage/reactions/BaseHitEffect.h"
#include "combat/damage/records/DamageKinds.h"
#include "math/VInt.h"
#include "math/VInt3.h"
#include "view/effects/SpringBoneSys.h"

namespace brelm {

class BaseHitEffect;

/// The victim flies to a point beside the attack's effect, a vortex or a hand, shakes there while that lasts, falls and
/// stands up. Only a launch gets it out.
class HitFxAdsorption : public BaseHitEffect {
 public:
  bool IsBeingBack() const override { return true; }

 protected:
  void Reset() override { Restore(); }
  bool ReciveNewHitEffect(BaseHitEffect& next) override { return IsLaunch(next.m_hitType); }
  void PlayEffectDeltail() override;
  void UpdateEffect(VInt deltaTime) override;
  void HandleMove(VInt deltaTime) override;
  void PrepareLeave() override;
  void UpdateLeaving() override;

 private:
  enum class TAdState { None, Fly, OnFace, Ending };
  struct Hold {
    TAdState state = TAdState::None;
    VInt3 m_center, m_shakeDir;
    /// What is left of the hold, of the lying, and until the shake turns.
    VInt m_adsorptionTime, m_hitGroundTime, m_shadkeTime;
    int m_shakeD = -1;
    ESpringManagerType m_oldType = ESpringManagerType::None;
  };

  void Fall(VInt deltaTime);
  void Shake(VInt deltaTime);
  void SetSpringBones(ESpringManagerType parts) const;
  void SetLook(bool isHeld) const;
  void Restore();

  Hold m_hold;
};

}  // namespace brelm
