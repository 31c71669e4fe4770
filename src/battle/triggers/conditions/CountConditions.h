#pragma once
#include <map>
#include <optional>

#include "battle/triggers/BaseCondition.h"
#include "battle/triggers/DungeonTaskParam.h"

namespace brelm {

class BaseSceneActor;

// Conditions on how many have been killed or are left. Where they have a text, any text counts only the monsters on
// which the dungeon's result depends.

/// The dead by quality, each once. Those that were noted for quality 0 are apart from the others.
class KillTally {
 public:
  /// False, and nothing is noted, for one of another quality.
  bool Note(const BaseSceneActor& dead, int quality);
  int Count(int quality, bool settlementOnly) const;

 private:
  /// By quality and serial id: whether it is a settlement monster.
  OrderedMap<int, OrderedMap<int64_t, bool>> m_dead;
};

/// Numbers: the quality, 0 for any, and how many.
class CheckKillNumMonsterCondition : public BaseCondition {
  bool Holds(const Question& q) override;
  void Release() override { m_kills = {}; }

  KillTally m_kills;
};

/// The same for the kills of players' cards and for each trigger apart. Further numbers: the task during which it
/// counts, and a progress bar.
class CheckKillNumMonsterConditionNew : public BaseCondition {
  struct CountKillObj : Object {
    void CleanStormData();
    void Release();
    void OnDungeonStart(EventArg, EventArg);

    KillTally kills;
    Ptr<DungeonTaskParam> m_dungeonTask;
  };

  bool Holds(const Question& q) override;
  void Release() override;

  OrderedMap<int, Ptr<CountKillObj>> m_diffTriggerKillDic;
};

/// Numbers: the monster, how many, and the point's unique id if that matters. Counts for each trigger apart.
class CheckKillMonsterCondition : public BaseCondition {
  bool Holds(const Question& q) override;
  void Release() override { killMonsterNum.clear(); }

  /// By trigger, of which a row has one at each of its points, and monster.
  std::map<std::pair<const BaseSceneTrigger*, int>, int> killMonsterNum;
};

/// Numbers: milliseconds, the kills of the level, and 1 if they must have come too late.
class CheckKilledNumInTimeCondition : public BaseCondition {
  bool Holds(const Question& q) override;
  void Release() override { achieveTimes.clear(); }

  /// The dungeon's time at which so many were first seen.
  OrderedMap<int, int> achieveTimes;
};

/// Numbers: how many enemies may be left, and which monsters count if not all.
class CheckEnemyNumCondition : public BaseCondition {
  bool Holds(const Question& q) override;
  void Release() override { m_isNoticedError = false; }
  std::optional<int> LimitOf(const Question& q, bool isRendezvous);

  bool m_isNoticedError = false;
};

/// The wave before the trigger's own has thinned out, but is not gone. Wave 2 follows the last.
class StormCreateMonsterCondition : public BaseCondition {
  bool Holds(const Question& q) override;

  /// The monster of each wave, as the table has them.
  std::optional<std::map<int, int>> m_stormWaves;
};

/// How many enemies may be left is the first number of the trigger's first condition.
class CheckHuixingBatchCondition : public BaseCondition {
  bool Holds(const Question& q) override;
};
/// Numbers: 2 for monsters or else collections, their id, a number, the comparison.
class CheckMonsterNumCondition : public BaseCondition {
  bool Holds(const Question& q) override;
};
/// Number: hits that the player has taken.
class CheckPlayerBeHitTimes : public BaseCondition {
  bool Holds(const Question& q) override;
};
/// Numbers: a skill, and its casts in this pass.
class CheckCastSkillCondition : public BaseCondition {
  bool Holds(const Question& q) override;
};
/// Numbers: blocks in this pass, and of which damage.
class CheckDamageBlockSuccTimesCondition : public BaseCondition {
  bool Holds(const Question& q) override;
};
/// Number: guards in this pass.
class CheckGuardCountCondition : public BaseCondition {
  bool Holds(const Question& q) override;
};
/// Numbers: a quality, and the player's kills of it.
class CheckPlayerKillQualityNumCondition : public BaseCondition {
  bool Holds(const Question& q) override;
};

}  // namespace brelm
