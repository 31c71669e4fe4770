#pragma once
#include <concepts>
#include <string>

#include "Ground.h"
#include "lua/calls/PvpCalls.h"
#include "schema/enums/BranchPassType.h"
#include "schema/enums/CardTeamType.h"
#include "schema/enums/MapKind.h"

namespace brelm {

class SceneBaseMonsterComponent;
class ScenePropComponent;
class SceneTriggerComponent;

/// What the scripts last told about the current map and the player's settings, kept so that nobody asks them every
/// frame: `CacheLuaVariable::Shared().m_isInCity`. It is asked for anew whenever a scene has been created; until the
/// first one the values are those that stand here.
struct CacheLuaVariable {
  static CacheLuaVariable& Shared() { return processState<CacheLuaVariable>(); }

  // ---- When maps change

  /// Asks the scripts for everything; before the creation of a scene ends.
  static void PreEndCreateSceneInit();
  /// Fetches the parts of the map's battle; when its actors are about to be prepared.
  static void EndCreateSceneInit();
  static void BeforeChangeScene();

  // ---- Kinds of maps

  /// The current map is of that kind. Logs an error for a kind that the scripts do not define.
  static bool GetMapTypeState(MapKind kind);
  /// The same by name, also for kinds that only the scripts know.
  static bool GetMapTypeState(const std::string& mapTypeName);
  /// The number of a type of maps; -1 when the scripts do not know the name.
  static int GetEnPworldMapType(const std::string& mapTypeName);
  /// The next scene asks for types and kinds again: new scripts may have others.
  static void ForgetMapTypes();

  // ---- Single values anew

  static void IsInSaftyAreaChange();
  static void ResetStateSyncValue();
  static void ResetLockTargetAllwaysFaceTargetValue(bool isOn);
  /// Counts only in the modes that can change between the two ways to fight.
  static void SetIsWheelWarLockstep(bool isLockstep);
  static void ResetSyncPeerlessSetup();

  // ---- The current map
  int m_currentMapId = 0, m_currentMapType = 0, m_currentGamePlayID = 0;
  /// The scenario that is played on it.
  int m_currentMapTableId = 0;
  int m_scenarioEventMonsterLevel = 0;
  BranchPassType m_branchePassType = BranchPassType::None;
  int m_currentMapDiff = 0;
  /// 0 outside rogue-like battles.
  int m_RogueLikeMapDiff = 0;
  CardTeamType m_currentTeamType = CardTeamType::None;
  /// All actors count as seen.
  bool m_isForceInView = false;
  bool m_isInCity = false, m_isInSaftyArea = false, m_isWorldBossBattleArea = false;
  /// The server decides what happens.
  bool m_isStateSync = false;
  bool m_isFuBenTrial = false, m_currentMapIsOnline = false, m_isPeakednessPVP = false, m_showTacticSkill = false;
  /// The player steers several actors, at most so many of them linked.
  bool m_isMultiActorGame = false;
  int m_maxLinkNum = 0;
  /// Everywhere but in the main city.
  bool m_needPrepareInitCombo = false;
  /// Of the last arena.
  CSCallLua::AsyncPvpData m_asyncPvpData, m_enemySyncPvpData;
  /// Kept here for others, who set them.
  bool m_isInWheelReadyArea = false, m_isGuildCityOverview = false, m_isGuildCityPrepare = false,
       m_isGuildCityBattle = false;

  // ---- Parts of the map's battle, if it has them. Good while `m_isChangeMapEnd`.
  bool m_isChangeMapEnd = false;
  Ptr<SceneBaseMonsterComponent> m_monsterComponent;
  Ptr<ScenePropComponent> m_propComponent;
  Ptr<SceneTriggerComponent> m_triggerComponent;

  // ---- The player's settings
  bool m_lockAttackTarget = true, m_showMonsterHP = true, m_allwaysFaceLockTarget = true, m_faceBlockDirWhenLock = true;
  float m_cameraDis = 0.5f;
  bool m_useHighAngleView = true;
  float m_cameraLockTargetRotateSpeed = 1;
  int m_tipsNoticeVal = 0;
  /// 1 is on.
  int m_isOpenSyncPeerless = 0;
  bool m_isOpenVibrate = false, m_isShowEnemyNormalHP = false;

 private:
  void InitEnPworldMapTypesFromLua();
  void InitMapTypesFromLua();
  void InitMapTypeStates();
  void ReadMap();
  void ReadBattle();
  void ReadSettings();

  /// Numbers of the types of maps.
  OrderedMap<std::string, int> enPworldMapTypes;
  /// The kinds, each with the numbers of its types, and whether the current map is of that kind.
  OrderedMap<std::string, List<int>> mapTypeLists;
  OrderedMap<std::string, bool> currentMapTypeStates;
  /// The same for the kinds of `MapKind`, a bit for each: actors ask for them all the time.
  uint64_t definedKinds = 0, currentKinds = 0;
};

/// Whether the map is of one of these kinds.
bool isOnMap(std::same_as<MapKind> auto... kinds) { return (CacheLuaVariable::GetMapTypeState(kinds) || ...); }

}  // namespace brelm
