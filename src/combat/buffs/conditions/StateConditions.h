#pragma once
#include "Ground.h"
#include "combat/buffs/BuffEvents.h"
#include "combat/buffs/BuffKinds.h"
#include "combat/buffs/conditions/BuffConditionBase.h"

namespace brelm {

struct BuffTriggerEvent;

/// Compares one state of the carrier with what it has seen before.
class StateWatchingCondition : public TriggerCondition {
 public:
  using TriggerCondition::TriggerCondition;

 protected:
  bool IsIn(BuffWatchedState state) const;

  const BuffWatchedState m_stateType{Required(1)};
  bool m_wasIn = false;
};

/// Most states fire once as they begin. A worn guard and blocking hold while they last; the recovery is the end of a
/// flight that no roll follows.
class BuffEnterStateCondition : public StateWatchingCondition {
 public:
  using StateWatchingCondition::StateWatchingCondition;
  void Init() override;
  bool Check() override;

 protected:
  bool Matches(const BuffTriggerEvent& event) const override;
};

/// A run, a knock-down and a flight fire once as they end. Blocking and recovering hold whenever they are absent after
/// they have been seen; states that it does not know always hold.
class BuffExitStateCondition : public StateWatchingCondition {
 public:
  using StateWatchingCondition::StateWatchingCondition;
  void Init() override;
  bool Check() override;
};

}  // namespace brelm
