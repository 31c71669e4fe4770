#pragma once
#include "Ground.h"

namespace brelm {

/// What a buff can wait for: the type of its first condition. Trigger events begin with the same numbers.
enum class TriggerBuffType {
  Attack = 2,
  Hit = 3,
  Attacked = 4,
  Crit = 5,
  Crited = 6,
  ShapeAttacked = 7,
  ArmyAttacked = 8,
  SpeciesAttacked = 9,
  Peerless = 10,
  Death = 11,
  Buff = 12,
  BuffType = 13,
  HPLess = 14,
  HPGreater = 15,
  HPChange = 16,
  Area = 17,
  BuffEnd = 18,
  NoDamage = 19,
  Time = 20,
  EnterState = 21,
  ExitState = 22,
  PeerlessNum = 23,
  KillType = 24,
  Kill = 25,
  MultiKill = 26,
  NoBuffType = 27,
  SkillRelease = 28,
  Dodge = 29,
  Combo = 30,
  MultiCombo = 31,
  HitSpecific = 32,
  ActorShape = 33,
  GetBuff = 34,
  DurationDamageValue = 37,
  CheckRideState = 38,
};

/// An older numbering of conditions. Rows use TriggerBuffType; `BuffUtil::checkIsSpecialValue` reads the last three.
enum class BuffConditionType {
  NONE = 0,
  BCT_BuffEffect = 1,
  BCT_Attack = 2,
  BCT_Attacked = 3,
  BCT_Critical = 4,
  BCT_Criticaled = 5,
  BCT_Dodge = 6,
  BCT_Miss = 7,
  BCT_HPLequal = 8,
  BCT_Hit = 9,
  BCT_GainRage = 10,
  BCT_SummonCard = 11,
  BCT_KOMonster = 12,
  BCT_GameOver = 13,
  BCT_HPModified = 14,
  BTC_TimeReach = 15,
  BCT_Resurrect = 16,
  BuffId = 17,
  BuffType = 18,
  HPReturn = 19,
  HPLess = 20,
  HPGreater = 21,
  BCT_SpecialBody = 22,
  BCT_SpecialCountry = 23,
  BCT_SpecialHeroType = 24,
};

/// The states that the conditions `EnterState` and `ExitState` watch.
enum class BuffWatchedState {
  FullSpeedRun = 1,
  BeatenDown = 2,
  BlockValue = 3,
  Blocking = 4,
  BlockSuccess = 5,
  Recovery = 6,
  Floating = 7,
  RollUp = 8,
  Moving = 9,
};

/// The classes of control buffs that an actor can resist.
enum class BuffKangXingType { BEF_None = 0, BEF_Disability = 1, BEF_VertigoRes = 2, BEF_ElectricRes = 3 };

/// What a new buff does to a standing one.
enum class BuffStackType {
  None = 0,
  NotRefreshTime = 1,
  BuffStackAndRefreshTime = 2,
  BuffStackNotRefreshTime = 3,
  RefreshTimeOnly = 4,
  Ignore = 5,
  ReplaceAndRefreshTime = 6,
  ReplaceAndAddStackCount = 7,
};

/// On whom a buff lands.
enum class BuffTargetType {
  BTT_None = 0,
  BTT_Self = 1,
  BTT_Enemy = 2,
  BTT_Friends = 3,
  BTT_AllCreature = 4,
  BTT_FriendsExcludeSelf = 5,
  BTT_MeleeMonster = 6,
  BTT_EliteMeleeMonster = 7,
  BTT_BossMonster = 8,
  BTT_MeleeFriends = 9,
  BTT_EliteMeleeFriends = 10,
  BTT_BossFriends = 11,
  BTT_Wei = 12,
  BTT_Shu = 13,
  BTT_Wu = 14,
  BTT_Jin = 15,
  BTT_Qun = 16,
  BTT_Num = 17,
};

enum class BuffAreaType { BAT_None = 0, BAT_Circle = 1, BAT_Rectangle = 2, BAT_Sector = 3 };

/// Where on its carrier a buff shows.
enum class BuffDisplayPos {
  BDP_None = 0,
  BDP_Head = 1,
  BDP_Body = 2,
  BDP_Foot = 3,
  BDP_Bonus = 4,
  BDP_PlayerBody = 5,
  BDP_PlayerStartPos = 6,
};

enum class BuffValueType { Percent = 0, FixedValue = 1, NetPercent = 2, NetValue = 3 };

/// What becomes of a buff when its card leaves the field for another.
enum class BuffSwitchMode { End = 0, Move = 1, StayUnseen = 2, Stay = 3 };

/// Buff types that the rules know by number.
struct KnownBuffType {
  static constexpr int Stun = 10, Frozen = 11, Electric = 17;
};

}  // namespace brelm
