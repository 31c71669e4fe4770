#include "actors/states/machines/BaseState.h"

#include <bit>

#include "actors/states/machines/BaseStateMachine.h"
#include "engine/base/Log.h"

namespace brelm {

void BaseState::HandleEvent(const IStateEvent& evt) {
  if (evt.GetStateType() == 0) return;
  BaseState* next = m_StateMachine->GetState(evt.GetStateType());
  if (!next) return Log::error("Relative state is null!");
  if (!Agrees(m_StateLeaveTransit, next, evt)) return OnHeld(next, evt);
  if (!Agrees(next->m_StateEnterTransit, this, evt)) return next->OnRefused(this, evt);
  next->OnAccepted(this, evt);
  m_StateMachine->GotoState(this, next, evt);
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

bool BaseState::Agrees(const Guards& guards, BaseState* other, const IStateEvent& evt) {
  const auto& guard = guards.at(static_cast<size_t>(std::countr_zero(static_cast<unsigned>(other->GetStateType()))));
  return !guard || guard(other, evt);
}

bool BaseState::TryTransitState(BaseState* nextState, const IStateEvent& evt) {
  return Agrees(m_StateLeaveTransit, nextState, evt) && Agrees(nextState->m_StateEnterTransit, this, evt);
}

}  // namespace brelm
