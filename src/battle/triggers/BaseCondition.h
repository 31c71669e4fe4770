#pragma once
#include "battle/triggers/BaseSceneTrigger.h"
#include "battle/triggers/TriggerHistory.h"
#include "core/events/EventArg.h"

namespace brelm {

class ITriggerCondition {
 public:
  /// `index` is the condition's place in the trigger's configuration.
  virtual bool CheckCondition(const Ptr<BaseSceneTrigger>& trigger, EventArg param1, EventArg param2, int index) = 0;

 protected:
  ~ITriggerCondition() = default;
};

/// A kind of condition. One object answers for all triggers of a map, so what it counts it counts for all of them,
/// unless it keeps that by trigger.
class BaseCondition : public Object, public ITriggerCondition {
 public:
  bool CheckCondition(const Ptr<BaseSceneTrigger>& trigger, EventArg param1, EventArg param2, int index) override {
    return Holds({*trigger, *trigger->m_resSceneTrigger()->condition[index], param1, param2});
  }
  /// Forgets what it has counted.
  virtual void Release() {}
  /// The component is done with it.
  virtual void Dispose() {}

 protected:
  /// What is asked. There are parameters only if this condition's own event is the reason.
  struct Question {
    BaseSceneTrigger& trigger;
    const SceneTriggerConditionConfig& config;
    EventArg param1, param2;

    // The kinds' table says how many parameters a row must have; what lies beyond is `otherwise`, or empty.
    int Number(int index, int otherwise = 0) const {
      return index < config.NumParam.count() ? config.NumParam[index] : otherwise;
    }
    std::string_view Text(int index) const {
      return index < config.StrParam.count() ? config.StrParam[index] : std::string_view();
    }
    int TriggerID() const { return trigger.m_resSceneTrigger()->ID; }
    bool HasEvent() const { return param1 || param2; }
    bool MayAskAboutOwnPlayer() const {
      return SceneTriggerConfig::MayFollowOwnPlayer(trigger.m_resSceneTrigger()->type);
    }
    /// Asks the event, or without one those that have come for this kind in that state; in any state for none.
    bool EventOrHistory(const Ptr<GamePassState>& state, const Delegate<bool(EventArg, EventArg)>& matches) const;
  };

  virtual bool Holds(const Question&) { return true; }
};

}  // namespace brelm
