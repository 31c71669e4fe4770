#include "battle/triggers/BaseCondition.h"
#include "battle/triggers/SceneTriggerComponent.h"

namespace brelm {

bool BaseCondition::Question::EventOrHistory(const Ptr<GamePassState>& state,
                                             const Delegate<bool(EventArg, EventArg)>& matches) const {
  if (HasEvent()) return matches(param1, param2);
  return std::ranges::any_of(trigger.Owner().GetTriggerParams(config.type), [&](const auto& event) {
    return (!state || *event->m_state == *state) && matches(event->m_param1, event->m_param2);
  });
}

}  // namespace brelm
