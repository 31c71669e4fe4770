#pragma once
#include "combat/buffs/ActorBuffComponent.h"
#include "combat/damage/specials/ActorCollectComponent.h"
#include "combat/damage/specials/ActorDriveComponent.h"
#include "math/VInt.h"

namespace brelm {

class BaseSpecialAttr;
struct HitEvent;

/// Gives its actor, while it is in sight, the special attribute that belongs to its monster type, if there is one.
class ActorSpecialAttrComponent : public SceneActorComponent {
 public:
  const Ptr<BaseSpecialAttr>& SpecialAttr() const { return m_attr; }

  void OnActorInst();

  void Initialize() override;
  void UnInitialize() override;
  void UpdateLogic(VInt deltaTime) override;
  void OnActorInSight() override;
  void OnActorOutSight() override;

 private:
  void HandleAttacked(const HitEvent& hit);
  void ReleaseAttr();

  Ptr<BaseSpecialAttr> m_attr;
};

}  // namespace brelm
