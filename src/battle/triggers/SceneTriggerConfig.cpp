#include "battle/triggers/SceneTriggerConfig.h"
#include "battle/Fight.h"
#include "schema/tables/scene_triggers.h"

namespace brelm {

SceneTriggerConfig::SceneTriggerConfig(const ResSceneTrigger& row, int taskID)
    : ID(row.ID),
      name(row.name.str()),
      index(row.index),
      type(row.type),
      delayTriggerTime(row.delayTriggerTime),
      numParam(row.numParam),
      strParam(row.strParam),
      m_limitExcuteTime(row.m_RemoveType),
      m_excuteInterval(Fight::Milliseconds(row.excuteInterval)),
      m_taskID(taskID) {
  for (const auto& given : row.condition) {
    const auto one =
        make<SceneTriggerConditionConfig>(static_cast<SceneTriggerConditionType>(given->type), given->NumParam);
    one->StrParam = given->StrParam;
    condition.add(one);
  }
}

}  // namespace brelm
