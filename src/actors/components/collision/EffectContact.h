#pragma once
#include "actors/components/SceneActorComponent.h"
#include "math/VInt3.h"

namespace brelm {

class EffectActor;

/// On an effect that is an actor: finds who enters and leaves the square around it. Only winds tell them.
class ActorEffectComponent : public SceneActorComponent {
 public:
  void OnActorInSight() override;
  /// All who are inside leave.
  void OnActorOutSight() override;
  void Update(float deltaTime) override;
  void UpdateLogic(VInt deltaTime) override;

  void RefreshNearActors();

 private:
  using Actors = List<LifePtr<SceneActor>>;
  Actors FilterColliders() const;
  void SetInside(Actors inside);

  /// Half the side of the square.
  VInt m_radius;
  Actors m_collideActors;
};

/// On cards and NPCs: the winds that the owner stands in push it, harder for the first two seconds.
class ActorColliderEffectComponent : public SceneActorComponent {
 public:
  void UnInitialize() override;
  void OnActorOutSight() override { m_winds.clear(); }
  void UpdateLogic(VInt deltaTime) override;

  void HandleCollideEffectActor(bool enter, EffectActor* effectActor);
  void HandleActorDestory(const Ptr<Object>& effectActor, const Ptr<Object>&);

 private:
  struct Wind {
    LifePtr<EffectActor> actor;
    /// The actor time at which the owner came in.
    VInt startTime;
  };

  void UpdateWindEffect();

  List<Wind> m_winds;
};

/// On actors that react to the hero's touch: the touch ends with them.
class ActorCheckCollisionHeroComponent : public SceneActorComponent {
 public:
  void OnActorDestory() override;
};

}  // namespace brelm
