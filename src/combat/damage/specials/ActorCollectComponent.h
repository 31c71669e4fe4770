#pragma once
#include "actors/components/SceneActorComponent.h"
#include "math/VInt.h"
#include "records/Record.h"

namespace brelm_resource {
struct ResCollectionItem;
}  // namespace brelm_resource

namespace brelm {

class CardActor;
class SceneActor;

/// Something on the map that is gathered by standing still on it. In a lockstep battle the first card to stand long
/// enough wins it; elsewhere the interface only hears whether the hero stands there.
class ActorCollectComponent : public SceneActorComponent {
 public:
  /// Those that touch it now.
  void HandleCollideActors(const List<SceneActor*>& actors);

  void Initialize() override;
  void Update(float deltaTime) override;
  void UpdateLogic(VInt deltaTime) override;
  void OnActorInSight() override;
  void OnActorOutSight() override;

 private:
  struct ActorCollectData {
    LifePtr<CardActor> m_sceneActor;
    VInt m_collectTime;
  };

  Ptr<ResCollectionItem> Row();
  void ReportHero(bool isCollecting, VInt time);
  void ShowCollectable(bool show);

  /// In the order of their arrival.
  List<ActorCollectData> m_collectingActors;
  bool m_heroCollecting = false, m_showBreath = false;
  float m_showBreathTime = 0;
};

}  // namespace brelm
