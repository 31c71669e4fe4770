#pragma once
#include <map>
#include <set>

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

/// The events that have come for one kind of condition. In each state a pair of numbers is noted once, and one monster
/// of each model.
class TriggerHistory {
 public:
  void Record(EventArg param1, EventArg param2, const GamePassState& state);
  const List<Ptr<TriggerEventParamData>>& Events() const { return m_events; }

 private:
  struct Seen {
    std::set<std::pair<int64_t, int64_t>> numbers;
    std::set<int64_t> monsters;
  };

  bool CheckTriggerParam(EventArg param1, EventArg param2, const GamePassState& state);

  List<Ptr<TriggerEventParamData>> m_events;
  /// By the state's hash code.
  std::map<int, Seen> m_seen;
};

}  // namespace brelm
