#include "actors/states/machines/BaseState.h"

#include <bit>

#include "actors/states/machines/BaseStateMachine.h"
#include "engine/base/Log.h"

namespace brelm {

void BaseState::HandleEvent(const IStateEvent& evt) {
  if (evt.GetStateType() == 0) return;
  BaseState* next = m_StateMachine->GetState(evt.GetStateType());
  if (!next) return Log::error("Relative state is null!");
  if (TryTransitState(next, evt)) m_StateMachine->GotoState(this, next, evt);
}

void BaseState::StateEnterTransit(int mask, const StateEnterTransitDelegate& guard) {
  AddGuard(m_StateEnterTransit, mask, guard);
}

void BaseState::StateLeaveTransit(int mask, const StateLeaveTransitDelegate& guard) {
  AddGuard(m_StateLeaveTransit, mask, guard);
}

void BaseState::AddGuard(Guards& guards, int mask, const StateEnterTransitDelegate& guard) {
  if (!guard) return;
  for (int bit = 0; bit < m_StateMachine->StateTypeCount(); ++bit) {
    if (!(mask >> bit & 1)) continue;
    StateEnterTransitDelegate& place = guards.at(static_cast<size_t>(bit));
    if (place)
      throw InvalidOperation(concat("State ", GetStateType(), " has a guard for state ", 1 << bit, " already"));
    place = guard;
  }
}

bool BaseState::TryTransitState(BaseState* nextState, const IStateEvent& evt) {
  const auto agrees = [&evt](const Guards& guards, BaseState* other) {
    const auto& guard = guards.at(static_cast<size_t>(std::countr_zero(static_cast<unsigned>(other->GetStateType()))));
    return !guard || guard(other, evt);
  };
  return agrees(m_StateLeaveTransit, nextState) && agrees(nextState->m_StateEnterTransit, this);
}

}  // namespace brelm
