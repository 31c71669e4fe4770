#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "combat/damage/reactions/BaseHitEffect.h"
#include "engine/math/Vector3.h"
#include "math/VInt.h"
#include "math/VInt3.h"
#include "records/Record.h"
#include "view/effects/SpringBoneSys.h"

namespace engine {
class Transform;
}  // namespace engine

namespace brelm_resource {
struct ResProgramAniConfig;
}  // namespace brelm_resource

namespace brelm {

class ActorEffectController;
class BaseHitEffect;
class CProgramAni;
class SceneActor;

/// The catch. The victim hangs on a bone of the attacker until a certain blow of the same attacker releases it, or the
/// attacker stops and drops it. For the logic it stands where the attacker does.
class HitFollowTransform : public BaseHitEffect {
 public:
  bool IsCatchHard() const override { return true; }
  /// Drops the victim at once.
  void Interrupt();
  /// A bit for each digit of the text.
  static ESpringManagerType ParseSpringType(std::string_view text);

 protected:
  void InitEffect() override;
  void Reset() override;
  bool ReciveNewHitEffect(BaseHitEffect& next) override;
  void PlayEffectDeltail() override;
  void UpdateEffect(VInt deltaTime) override;
  void LateUpdateEffect(VInt deltaTime) override;
  void UpdateLeaving() override;

 private:
  /// The side that is seen; there only if both actors were, and had their bones.
  struct Grip {
    /// Hangs on the attacker's bone and carries the victim.
    Ptr<Transform> m_targetTrans;
    /// The victim's bone that is brought to it.
    LifePtr<Transform> m_followNodeTrans;
    Ptr<Transform> m_origParent;
    /// The victim's size, and the same as the hand has it.
    Vector3 m_ownScale, m_heldScale;
    Ptr<CProgramAni> m_CPGAni;
    /// The victim still slides into the hold, and has so far to go.
    bool m_isLerp = false;
    VInt m_curOffset;
    bool m_setSpringBoneSys = true;
    ESpringManagerType m_oldSpringType = ESpringManagerType::AllRibbon;
    /// The effects of the victim's buffs, which stay upright on the ground, and where each belongs.
    List<std::pair<Ptr<ActorEffectController>, Vector3>> m_transFxNormalXZ;
  };

  /// False without the bones for it.
  bool IsShownHolding();
  bool TakeHold(SceneActor& attacker);
  Ptr<Transform> FindBone(const SceneActor& actor, const std::string& name, std::string_view exclude,
                          const char* complaint) const;
  void StandWithAttacker() const;
  void LetGo();
  void SetDown() const;
  bool IsStillHeld() const;
  void Release(const BaseHitEffect& next);
  VInt3 GetFixedPositionOutWall(const VInt3& target, const VInt3& attacker, bool keepHeight) const;
  void TLateUpdateEffect(VInt deltaTime);

  Ptr<ResProgramAniConfig> m_config;
  std::optional<Grip> m_grip;
  bool m_triggerByPeerless = false, m_isInterrupt = false, m_isCarried = false;
  /// One that nobody sees lasts until its release, or its longest time.
  bool m_endsWithAttacker = false;
};

}  // namespace brelm
