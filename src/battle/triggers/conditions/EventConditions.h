#pragma once
#include <map>
#include <optional>

#include "battle/triggers/BaseCondition.h"

namespace brelm {

// Conditions on what an event says. Most of them, asked without one, look at those that have come in this state.

/// Holds whenever it is asked.
class InitCondition : public BaseCondition {};

/// Numbers: the collider, 0 for any; or a monster and the collider that it has entered.
class CheckParamIsZeroOrEqualsCondition : public BaseCondition {
  bool Holds(const Question& q) override;
};
/// Text: "pass;batch". Anything else stands for any.
class CheckNumEventArgs2Condition : public BaseCondition {
  bool Holds(const Question& q) override;
};
/// Something of this name has finished playing. A number other than 0 must match too.
class CheckNameCondition : public BaseCondition {
  bool Holds(const Question& q) override;
};
/// Numbers: the event's two, and how many of them must match.
class IntEqualCondition : public BaseCondition {
  bool Holds(const Question& q) override;
};
/// Number: the event's. No kind has it.
class CheckParam1IntCondition : public BaseCondition {
  bool Holds(const Question& q) override;
};
/// Number: the monster that has been cleared away.
class CheckClearMonsterByIDCondition : public BaseCondition {
  bool Holds(const Question& q) override;
};
/// Numbers: the marks, all of which have been used.
class CheckSceneMarkTrigger : public BaseCondition {
  bool Holds(const Question& q) override;
};
/// Number: 1 for an object that is on. Texts: its tag, and its name or those of its children.
class CheckSceneObjectStateCondition : public BaseCondition {
  bool Holds(const Question& q) override;
};
/// Number: the batch of the team's trial that has just been brought.
class TeamPVESLBatchCondition : public BaseCondition {
  bool Holds(const Question& q) override;
};
/// Number: the own score, which also names the box that it earns.
class TeamPVESLOwnScoreCondition : public BaseCondition {
  bool Holds(const Question& q) override;
};
/// Number: the team's score that opens the next layer.
class TeamPVESLScoreCondition : public BaseCondition {
  bool Holds(const Question& q) override;
};

/// The fight's countdown has run out.
class CheckTimeCondition : public BaseCondition {
  bool Holds(const Question& q) override;
  void Release() override { IsTimeOver = false; }

  bool IsTimeOver = false;
};

/// Text: the bosses of the door that was passed last, in any order.
class CheckBossDoorActiveCondition : public BaseCondition {
  bool Holds(const Question& q) override;
  void Release() override { m_bossIds.reset(); }

  std::optional<std::string> m_bossIds;
};

/// Numbers: milliseconds, the collider, 0 for a main card or 1 for anybody else, and 1 if it must be too late.
class CheckColliderInTimeCondition : public BaseCondition {
  bool Holds(const Question& q) override;
  void Release() override { colliderTimes.clear(); }

  /// The dungeon's time at the first arrival, by collider and who came.
  std::map<std::pair<int, int>, int> colliderTimes;
};

}  // namespace brelm
