#pragma once
#include "actors/components/SceneActorComponent.h"
#include "actors/presentation/IActorInstComponent.h"
#include "math/VInt.h"

namespace brelm {

class BaseSpecialAttr;
struct HitEvent;

/// Gives its actor, while it is in sight, the special attribute that belongs to its monster type, if there is one.
class ActorSpecialAttrComponent : public SceneActorComponent, public IActorInstComponent {
 public:
  const Ptr<BaseSpecialAttr>& SpecialAttr() const { return m_attr; }

  void OnActorInst() override;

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
