#pragma once
#include "core/settings/Constants.h"
#include "core/settings/ConstantsData.h"

namespace brelm {

/// The rows of the constants table that tune the AI.
enum class AiConstant {
  // ---- AI numbers
  ArenaDefenderAINumber = 2001354,
  CardCompeteAINumber = 2183009,
  /// The difficulty by which a trial of a dungeon chooses its monsters' trees.
  TrialDifficulty = 2180018,

  // ---- Threat
  ThreatStayTime = 2008100,
  ThreatChangeFactor = 2008101,
  DamageThreatFactor = 2008102,
  CardThreat = 2008103,
  NpcThreat = 2008104,
  BossThreat = 2008105,
  EliteThreat = 2008106,
  MonsterThreat = 2008107,
  /// Of a thing of quality 1; the four ids below it are those of the qualities 2 to 5.
  NeutralThreat = 2007004,
  ThreatResetDistance = 2008111,
  ThreatRangeOffset = 2008112,

  // ---- The ring around the hero
  MiddleBandCapacity = 2008051,
  InnerBandCapacity = 2008053,
  AttackersEasy = 2008055,
  AttackersMiddle = 2008066,
  AttackersHard = 2008067,
  ForceBackScope = 2008059,
  ForceMoveBackTime = 2008060,
  ForceBackDeltaTime = 2008061,

  // ---- Circling and fighting
  ForwardStepTime = 2000030,
  BackwardStepTime = 2000031,
  SideStepTime = 2000032,
  SideStepWeight = 2008056,
  LookAtCosine = 2008012,
  AttackFacingCosine = 2008113,
  HitRecordStayTime = 2008142,
  HideWarnTime = 5010001,

  // ---- Formations
  QueueSpeedLimit = 2008062,
  QueueFourInARow = 2008064,
  QueueFiveInARow = 2008065,

  // ---- The player's other cards
  FirstSlotDistance = 2171401,
  FirstSlotAngle = 2171402,
  SecondSlotDistance = 2171403,
  SecondSlotAngle = 2171404,
  FollowerEntrySkillKey = 2171406,
  FollowRadius = 2171408,
  FollowAngle = 2171409,
  /// Enemies so near the player are left to the player.
  PlayersOwnRadius = 2171410,

  // ---- Life in the streets. The first pair is for one NPC that is seen more seldom.
  RareRespawnMin = 2009000,
  RareRespawnMax = 2009001,
  RespawnMin = 2009004,
  RespawnMax = 2009005,
  PigeonSpeed = 2003406,
};

/// Reads them, each in the way that its row is meant.
struct AiTuning {
  static int Whole(AiConstant id) { return ConstantsData::GetIntValue(static_cast<int>(id)); }
  static VInt Number(AiConstant id) { return VInt(ConstantsData::GetValue(static_cast<int>(id))); }
  /// Also milliseconds, as seconds.
  static VInt Thousandths(AiConstant id) { return ConstantsData::GetThousandthsVInt(static_cast<int>(id)); }
  static std::string Text(AiConstant id) { return ConstantsData::GetStringSymbol(static_cast<int>(id)); }
};

}  // namespace brelm
