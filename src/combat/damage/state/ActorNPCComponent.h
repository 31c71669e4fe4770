#pragma once
#include "combat/buffs/ActorBuffComponent.h"
#include "combat/damage/specials/ActorCollectComponent.h"
#include "combat/damage/specials/ActorDriveComponent.h"
#include "combat/damage/state/ActorCreatureComponent.h"
#include "combat/damage/state/ActorDamageDeriveComponent.h"

namespace brelm {

class CreateActorParam;
class HurtInfo;
class SceneActor;

/// The life of a monster or an NPC: its bar, its birth effects, its corpse.
class ActorNPCComponent : public ActorCreatureComponent {
 public:
  void HandleCountKillMsg(SceneActor* killer, const Ptr<HurtInfo>& hurt) override;
  void HandleDeath() override;

  void InitData(const Ptr<CreateActorParam>& data) override;
  void OnActorInSight() override;
  void OnActorDestory() override;

 private:
  void ShowBar(bool show);

  bool m_needAddBirthFX = true;
};

}  // namespace brelm
