#include "battle/triggers/DungeonTaskParam.h"
#include "core/events/EventSys.h"
#include "lua/calls/BossCalls.h"

namespace brelm {

Ptr<DungeonTaskParam> DungeonTaskParam::Follow(int taskID) {
  const auto task = make<DungeonTaskParam>();
  task->m_fubenTaskID = taskID;
  task->m_startCount = CSCallLua::DungeonTasksys_CheckGetTask(taskID);
  EventSys::AddHandler(EEventType::Dungeon_Task_Start, bind(task, &DungeonTaskParam::HandleStartTaskCountMonsterNum));
  EventSys::AddHandler(EEventType::Dungeon_Task_Finish, bind(task, &DungeonTaskParam::HandleStopTaskCountMonsterNum));
  return task;
}

void DungeonTaskParam::ReleaseEvent() { EventSys::RemoveHander(this); }

}  // namespace brelm
