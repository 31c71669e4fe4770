#pragma once
#include "Ground.h"
#include "combat/damage/reactions/BaseHitEffect.h"
#include "combat/damage/reactions/DamageAnimType.h"
#include "math/VInt.h"

namespace brelm {

class CAttackedInfo;

/// A flinch. A victim that it has killed keeps this effect, and only twitches under light blows.
class HitEffect : public BaseHitEffect {
 protected:
  void InitEffect() override;
  bool ReciveNewHitEffect(BaseHitEffect& next) override;
  void PlayEffectDeltail() override { PlayAnimation(m_damageAniType, m_fHardSpeed); }
  void UpdateEffect(VInt deltaTime) override;
};

/// The same with a push, and as long as the stagger says.
class HitBeatBack : public HitEffect {
 protected:
  void InitEffect() override;
  void UpdateEffect(VInt deltaTime) override;
};

/// The next blow finds its victim as if in the air.
class HitLargeBeatBack : public HitBeatBack {};

/// The victim falls and stands up. Only a launch or a catch lifts it meanwhile.
class HitBeatDown : public BaseHitEffect {
 protected:
  void InitEffect() override;
  bool ReciveNewHitEffect(BaseHitEffect& next) override;
  void PlayEffectDeltail() override { PlayAnimation(m_damageAniType, m_fHardSpeed); }
  void UpdateEffect(VInt deltaTime) override;
  void PrepareLeave() override { PlayAnimation(DamageAnimType::standup); }
  void UpdateLeaving() override;
};

/// Draws its victim over the ground to the centre of the attack.
class HitAdsorptionGround : public BaseHitEffect {
 public:
  /// A time of the skill, counted from the start of the attack's window.
  static VInt GetAdsorptionTimeValue(VInt value, const Ptr<CAttackedInfo>& attack);

 protected:
  void InitEffect() override;
  void PlayEffectDeltail() override { PlayAnimation(m_damageAniType, m_fHardSpeed); }
  void UpdateEffect(VInt deltaTime) override;
  void HandleMove(VInt deltaTime) override;

 private:
  VInt m_leftAdsorptionTime;
};

/// Holds the victim while a Peerless begins. Any blow takes its place.
class PeerlessPreControll : public BaseHitEffect {
 protected:
  void InitEffect() override;
  bool ReciveNewHitEffect(BaseHitEffect&) override { return true; }
  void PlayEffectDeltail() override;
  void UpdateEffect(VInt deltaTime) override;
};

}  // namespace brelm
