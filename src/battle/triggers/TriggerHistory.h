#pragma once
#include <set>
#include <tuple>
#include "battle/GamePassState.h"
#include "core/events/EventArg.h"

namespace brelm {

/// An event that has come, and the state of the dungeon at that time.
struct TriggerEventParamData : Object {
  Ptr<Object> GetParam1() const { return m_param1; }
  Ptr<Object> GetParam2() const { return m_param2; }
  Ptr<GamePassState> GetState() const { return m_state; }

  Ptr<Object> m_param1, m_param2;
  Ptr<GamePassState> m_state;
};

/// The events that have come for one kind of condition. A pair of numbers is noted once, a monster once for each model
/// and state.
class TriggerHistory {
 public:
  void Record(EventArg param1, EventArg param2, const GamePassState& state);
  const List<Ptr<TriggerEventParamData>>& Events() const { return m_events; }

 private:
  bool CheckTriggerParam(EventArg param1, EventArg param2, const GamePassState& state);

  List<Ptr<TriggerEventParamData>> m_events;
  std::set<std::tuple<int64_t, int64_t, int, int>> m_seenNumbers;
  std::set<std::tuple<int64_t, int, int>> m_seenMonsters;
};

}  // namespace brelm
