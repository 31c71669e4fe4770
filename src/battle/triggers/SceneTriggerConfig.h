#pragma once
#include "math/VInt.h"
#include "schema/enums/SceneTriggerConditionType.h"
#include "schema/enums/SceneTriggerExecuteType.h"

namespace brelm_resource {
struct ResSceneTrigger;
}

namespace brelm {

/// One condition of a trigger. Each kind reads its parameters by position.
struct SceneTriggerConditionConfig : Object {
  /// No condition: it is neither waited for nor counted.
  static constexpr int kNone = -1;

  SceneTriggerConditionConfig() = default;
  SceneTriggerConditionConfig(SceneTriggerConditionType kind, List<int> numbers = {})
      : type(static_cast<int>(kind)), NumParam(std::move(numbers)) {}

  bool Is(SceneTriggerConditionType kind) const { return type == static_cast<int>(kind); }

  int type = kNone;
  List<int> NumParam;
  List<std::string> StrParam;
};

/// What a trigger does and when: a row of the trigger table, or one that code has put together.
struct SceneTriggerConfig : Object {
  /// Kinds above this are written in the scripts.
  static constexpr int kLuaBegin = 10000;
  /// The one of them that plays a plot.
  static constexpr int kLuaPlotKind = 10002;

  SceneTriggerConfig() = default;
  SceneTriggerConfig(const brelm_resource::ResSceneTrigger& row, int taskID);

  bool Is(SceneTriggerExecuteType kind) const { return type == static_cast<int>(kind); }
  bool IsLuaKind() const { return type > kLuaBegin; }
  /// In a lockstep battle what only this client knows may bring about sights and sounds, but nothing that changes the
  /// fight.
  static bool MayFollowOwnPlayer(int kind);
  /// The same for scripts that add, disable or skip a trigger. A refusal is in the log.
  static bool MayScriptsChange(int kind);

  int ID = -1;
  std::string name;
  /// Of the triggers that wait for one event the lowest is tested first.
  int index = 0;
  int type = 0;
  /// Milliseconds.
  int delayTriggerTime = 0;
  List<int> numParam;
  List<std::string> strParam;
  /// All must hold.
  List<Ptr<SceneTriggerConditionConfig>> condition;
  /// How often it may run; 0 is once as well, below 0 there is no limit.
  int m_limitExcuteTime = 0;
  /// Seconds between two executions.
  VInt m_excuteInterval;
  /// The dungeon task for which kills are counted, or 0.
  int m_taskID = 0;
};

}  // namespace brelm
