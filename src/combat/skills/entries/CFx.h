#pragma once
#include "combat/skills/timeline/BaseEffectInfo.h"
#include "engine/math/Vector3.h"
#include "records/Record.h"

namespace engine {
class Transform;
}  // namespace engine

namespace brelm_resource {
struct ResEffect;
}  // namespace brelm_resource

namespace brelm {

class SceneActor;

/// A particle effect of a skill.
class CFx : public BaseEffectInfo {
 public:
  /// The position of an effect that is not played by itself, but where the one before it hits.
  static constexpr int kHitPosition = 6;

  CFx() { m_type = EffectType::CFXEffect; }
  CFx(const ResEffect& row, int index, int skillID, int skillNumber);
  /// With a hit effect of its own, and nothing of a play.
  Ptr<CFx> Clone() const;

  std::string m_fxName, m_boneName;
  /// Its place among the effects of the skill's row.
  int m_fxIndex = 0;
  /// Where and how it is placed; see CFXHandle::FxPosType.
  int m_position = 0;
  int m_isDisappear = 0;
  int m_skillID = 0, m_skillNumber = 0;
  bool m_isErase = false, m_ignoreDelayTime = false, m_isLookSpeed = false, m_ignoreHideCtrl = false;
  Ptr<CFx> m_hitFx;

  // ---- Of the present play; the handle's
  int m_skillLevel = 0;
  uint32_t m_fxLoadID = 0;
  Vector3 m_origin;
  LifePtr<SceneActor> m_target;
  Ptr<Transform> m_fxTrans;
};

}  // namespace brelm
