#pragma once
#include "actors/states/machines/ActorMachineType.h"
#include "actors/states/machines/BaseStateMachine.h"

namespace brelm {

class ActorStateMachineComponent;

/// The machine of an actor, hosted by its ActorStateMachineComponent.
class ActorStateMachine : public BaseStateMachine {
 public:
  ActorStateMachineComponent* m_StateMachineComponent = nullptr;
  SceneActor* m_SceneActor = nullptr;
  ActorMachineType m_machineType = ActorMachineType::NONE;

 protected:
  /// Lets the host check for death.
  void OnSteteUpdateLogic(BaseState* state, VInt deltaTime) override;
};

}  // namespace brelm
