#pragma once
#include "core/events/EventArg.h"

namespace brelm {

/// Follows whether a task of the dungeon is counting.
class DungeonTaskParam : public Object {
 public:
  /// Starts to listen.
  static Ptr<DungeonTaskParam> Follow(int taskID);
  void ReleaseEvent();

  int m_fubenTaskID = 0;
  bool m_startCount = false;

 private:
  void HandleStartTaskCountMonsterNum(EventArg task, EventArg) { m_startCount |= argNumber(task) == m_fubenTaskID; }
  void HandleStopTaskCountMonsterNum(EventArg task, EventArg) { m_startCount &= argNumber(task) != m_fubenTaskID; }
};

}  // namespace brelm
