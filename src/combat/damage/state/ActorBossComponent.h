#pragma once
#include "combat/damage/state/ActorNPCComponent.h"

namespace brelm {

class HurtInfo;
class SceneActor;

/// That of an elite or a boss: it is on the list of bosses while in sight, and has the great health bar.
class ActorBossComponent : public ActorNPCComponent {
 public:
  void HandleDeath() override;

  void OnActorInSight() override;
  void OnActorOutSight() override;

 protected:
  void OnUpdateHurt(SceneActor* attacker, const Ptr<HurtInfo>& hurt) override;

 private:
  void LeaveBossList();
};

}  // namespace brelm
