#include "battle/triggers/TriggerHistory.h"
#include "actors/kinds/NPCActor.h"

namespace brelm {

void TriggerHistory::Record(EventArg param1, EventArg param2, const GamePassState& state) {
  if (!CheckTriggerParam(param1, param2, state)) return;
  const auto event = make<TriggerEventParamData>();
  event->m_param1 = param1;
  event->m_param2 = param2;
  event->m_state = state.Copy();
  m_events.add(event);
}

bool TriggerHistory::CheckTriggerParam(EventArg param1, EventArg param2, const GamePassState& state) {
  if (const auto number = argNumber(param1))
    return m_seenNumbers.emplace(*number, argNumber(param2).value_or(0), state.pass, state.batch).second;
  if (const auto* monster = argAs<NPCActor>(param1))
    return m_seenMonsters.emplace(monster->GetLastID(), state.pass, state.batch).second;
  return true;
}

}  // namespace brelm
