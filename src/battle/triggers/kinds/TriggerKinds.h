#pragma once
#include <span>
#include "battle/triggers/ParameterCount.h"
#include "schema/enums/SceneTriggerExecuteType.h"

namespace brelm {

class BaseSceneTrigger;

/// A kind of trigger that is built in.
struct TriggerKind {
  static std::span<const TriggerKind> All();
  static const TriggerKind* Find(int number);

  SceneTriggerExecuteType type;
  Ptr<BaseSceneTrigger> (*create)();
  ParameterCount needs = {};
};

}  // namespace brelm
