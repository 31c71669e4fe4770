#pragma once
#include "actors/containers/BaseActorContainer.h"
#include "engine/base/SharedLogic.h"
#include "math/VInt3.h"

namespace brelm {

class BaseSceneActor;
class CardActor;
class SceneActor;

/// Holds the hero: the actor that the player steers and the camera follows.
class ControlActorContainer final : public BaseActorContainer {
 public:
  SceneActor* ControlActor() const {
    SharedLogic::check("who the hero is");
    return m_controlActor;
  }
  BaseSceneActor* BaseControlActor() const;
  /// nullptr also while the hero is a vehicle.
  CardActor* GetControlCardActor() const;
  /// Queues the event `SetHero`, unless it is nullptr.
  void SetControlActor(SceneActor* actor);
  void ClearActor() { SetControlActor(nullptr); }
  /// -1 without a hero.
  int64_t ActorSerialId() const;
  /// Zero without a hero.
  VInt3 GetControlActorPos() const;
  Vector3 GetControlActorViewPos() const;
  /// Makes the actor the hero, hands it the player's input and lets it enter.
  void ControllActorEnter(SceneActor* actor, bool isPlay);

  void Init() override;
  void Dispose() override;

 private:
  void ChangeCameraFollowTarget(const Ptr<Object>& cardID, const Ptr<Object>& other);

  SceneActor* m_controlActor = nullptr;
};

}  // namespace brelm
