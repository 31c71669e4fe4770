#pragma once
#include "actors/states/machines/BaseState.h"
#include "schema/enums/FightInfoKey.h"

namespace brelm {

class ActorAnimationComponent;
class ActorStateMachine;
class SceneActor;

/// A state of an actor.
class ActorState : public BaseState {
 public:
  /// Null in a machine of another class.
  ActorStateMachine* m_ActorStateMachine() const;
  /// There from `Init` to `Destroy`.
  SceneActor* m_Owner() const;

 protected:
  /// Null while the owner has no display component.
  ActorAnimationComponent* OwnerAnimation() const;
  /// The owner's current health is below 1.
  bool IsOwnerOutOfHealth() const;
  bool IsOwnerOnMount() const;
  /// No buff keeps the owner from the skill that the event asks for.
  bool IsOwnerFreeToCast(const IStateEvent& evt) const;
  /// For the local player's cards: how often they have done something, and how soon again.
  void CountInReport(FightInfoKey count, FightInfoKey shortestInterval) const;
};

}  // namespace brelm
