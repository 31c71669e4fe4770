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
  Seen& seen = m_seen[state.GetHashCode()];
  if (const auto number = argNumber(param1)) return seen.numbers.emplace(*number, argNumber(param2).value_or(0)).second;
  if (const auto* monster = argAs<NPCActor>(param1)) return seen.monsters.insert(monster->GetLastID()).second;
  return true;
}

}  // namespace brelm
