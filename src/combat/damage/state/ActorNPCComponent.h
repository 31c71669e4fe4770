#pragma once
#include "combat/damage/state/ActorCreatureComponent.h"

namespace brelm {

class HurtInfo;
class SceneActor;
struct CreateActorParam;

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
