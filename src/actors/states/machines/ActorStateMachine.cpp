#include "actors/states/machines/ActorStateMachine.h"

#include "actors/states/machines/ActorStateMachineComponent.h"

namespace brelm {

void ActorStateMachine::OnSteteUpdateLogic(BaseState* state, VInt deltaTime) {
  if (!m_StateMachineComponent) return;
  if (const auto listeners = m_StateMachineComponent->m_OnUpdateLocgicStateEvent) listeners(state, deltaTime);
}

}  // namespace brelm
