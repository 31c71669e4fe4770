#pragma once
#include <span>
#include "battle/triggers/ParameterCount.h"
#include "schema/enums/EEventType.h"
#include "schema/enums/SceneTriggerConditionType.h"

namespace brelm {

class BaseCondition;

/// A kind of condition that is built in, and the event at which it is tested.
struct ConditionKind {
  /// By number, which is the order in which kinds that share an event are tested.
  static std::span<const ConditionKind> All();
  static const ConditionKind* Find(int number);

  SceneTriggerConditionType type;
  EEventType eventID;
  Ptr<BaseCondition> (*create)();
  ParameterCount needs = {};
};

}  // namespace brelm
