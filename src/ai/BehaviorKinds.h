#pragma once

/// How trees, tables and scene triggers say whom they mean and how they compare.
namespace brelm {

enum class ChooseType {
  Self = 0,
  Player = 1,
  NPC = 2,
  Closest = 3,
  Enemy = 4,
  BuffID = 5,
  MonsterID = 6,
  Friend_Closest = 7,
  Friend_HP_Lowest = 8,
  Friend_HP_Highst = 9
};

enum class SearchTargetType {
  None = 0,
  Player = 1,
  MonsterID = 2,
  Building = 3,
  Elite = 4,
  Monster = 5,
  Collection = 6,
  Coordinate = 7,
  AutoLock = 8,
  SelfHero = 9,
  TeamLeaderTarget = 10
};

/// Whose touch sets a drop or a trap off.
enum class TriggerType { None = 0, Player = 1, Friend = 2, Enemy = 3, FriendPlayer = 4, EnemyPlayer = 5, EveryOne = 6 };

enum class Operation {
  LessThan = 0,
  LessThanOrEqualTo = 1,
  EqualTo = 2,
  NotEqualTo = 3,
  GreaterThanOrEqualTo = 4,
  GreaterThan = 5
};

/// The shape of a search on the ground.
enum class ScopeType { None = 0, Rectangle = 1, Sector = 2, Circle = 3, Target = 4 };

enum class CountryType { Wei = 1, Shu = 2, Wu = 3, Jin = 4, Qun = 5 };

}  // namespace brelm
