#pragma once
#include "actors/containers/BaseActorContainer.h"

namespace brelm {

class SceneActor;

/// Holds the hero: the actor that the player steers and the camera follows.
class ControlActorContainer final : public BaseActorContainer {
 public:
  SceneActor* ControlActor() const { return m_controlActor; }
  /// Queues the event `SetHero`, unless it is nullptr.
  void SetControlActor(SceneActor* actor);
  void ClearActor() { SetControlActor(nullptr); }
  /// -1 without a hero.
  int64_t ActorSerialId() const;
  /// Makes the actor the hero, hands it the player's input and lets it enter.
  void ControllActorEnter(SceneActor* actor, bool isPlay);

  void Init() override;
  void Dispose() override;

 private:
  void ChangeCameraFollowTarget(const Ptr<Object>& cardID, const Ptr<Object>& other);

  SceneActor* m_controlActor = nullptr;
};

}  // namespace brelm
