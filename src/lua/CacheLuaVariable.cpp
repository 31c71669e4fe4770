#include "lua/CacheLuaVariable.h"

#include <algorithm>

#include "actors/presentation/model/ActorLodController.h"
#include "battle/flow/SceneBaseMonsterComponent.h"
#include "battle/triggers/SceneTriggerComponent.h"
#include "core/settings/Constants.h"
#include "core/settings/ConstantsData.h"
#include "core/time/ActorClock.h"
#include "core/time/LockStep.h"
#include "engine/base/SharedLogic.h"
#include "lua/CSCallLua.h"
#include "map/MapTools.h"
#include "map/props/ScenePropComponent.h"
#include "records/Enumeration.h"

namespace brelm {
namespace {

/// The ends of the range within which the player chooses how fast the camera turns to a locked target.
constexpr int kSlowestTurn = 2171218, kFastestTurn = 2171217;

float turnSpeed(int percent) {
  const float slowest = ConstantsData::GetValue(kSlowestTurn), fastest = ConstantsData::GetValue(kFastestTurn);
  const float t = std::clamp(static_cast<float>(percent) * 0.01f, 0.0f, 1.0f);
  return (slowest + (fastest - slowest) * t) * Constants::VALUE_RATIO;
}

}  // namespace

void CacheLuaVariable::PreEndCreateSceneInit() {
  CacheLuaVariable& cache = Shared();
  cache.m_currentMapId = MapTools::GetCurrentMapId();
  cache.m_currentMapType = MapTools::GetCurrentMapType();
  cache.m_currentGamePlayID = MapTools::GetCurrentGamePlayID();
  cache.InitEnPworldMapTypesFromLua();
  cache.InitMapTypesFromLua();
  cache.InitMapTypeStates();
  cache.ReadMap();
  cache.ReadBattle();
  cache.ReadSettings();
  ActorLodController::UpdateIsEnableCSM();
  cache.m_needPrepareInitCombo = !GetMapTypeState(MapKind::MAINCITY);
}

void CacheLuaVariable::InitEnPworldMapTypesFromLua() {
  if (enPworldMapTypes.empty()) enPworldMapTypes = CSCallLua::GetAllEnPworldMapTypes();
}
void CacheLuaVariable::InitMapTypesFromLua() {
  if (!mapTypeLists.empty()) return;
  mapTypeLists = CSCallLua::GetAllMapTypesFromLua();
  // Kinds that only former scripts knew are unknown from now on.
  currentMapTypeStates.clear();
}
void CacheLuaVariable::InitMapTypeStates() {
  for (const auto& [kind, types] : mapTypeLists) currentMapTypeStates[kind] = types.contains(m_currentMapType);
  definedKinds = currentKinds = 0;
  for (const auto& [name, bit] : enumerationOf(MapKind()).members()) {
    const bool* state = currentMapTypeStates.get(std::string(name));
    definedKinds |= uint64_t{state != nullptr} << bit;
    currentKinds |= uint64_t{state && *state} << bit;
  }
}

void CacheLuaVariable::ReadMap() {
  IsInSaftyAreaChange();
  m_isWorldBossBattleArea = MapTools::isWordBossBattleArea();
  ResetStateSyncValue();
  m_isFuBenTrial = CSCallLua::IsFubenTrial();
  m_currentMapIsOnline = MapTools::GetBoolenMapPropValueByFucName("GetCurrentMapIsOnlion");
  m_maxLinkNum = CSCallLua::MapManager_GetMaxLinkNum();
  const bool isLockStep = LockStep::Current().isOn = GetMapTypeState(MapKind::LOCKSTEPSERVER);
  // In a shared battle each player's other cards would fight on his own client alone.
  m_isMultiActorGame = !isLockStep && CSCallLua::MapManager_GetIsMultiActorGame();
  m_isPeakednessPVP = CSCallLua::CallJudgeFunction1("MapManager", "IsNumericalPeakednessBattle");
  m_showTacticSkill = CSCallLua::CheckShowTacticSkill1();
  m_isForceInView = isLockStep && !GetMapTypeState(MapKind::TEAMPVE_MJ);
  if (isLockStep) ActorClock::Set(0);
}

void CacheLuaVariable::ReadBattle() {
  m_currentMapTableId = CSCallLua::ScenarioSys_GetCurrentMapTableID();
  m_scenarioEventMonsterLevel = CSCallLua::ScenarioSys_GetScenarioEventMonsterLevelById(m_currentMapTableId);
  if (GetMapTypeState(MapKind::ARENA)) {
    m_asyncPvpData = CSCallLua::ArenSys_GetSelfInfo();
    m_enemySyncPvpData = CSCallLua::ArenSys_GetEnemyInfo();
  }
  m_branchePassType = static_cast<BranchPassType>(MapTools::GetPassType());
  m_currentMapDiff = CSCallLua::ScenarioSys_GetCurrentMapDiff();
  m_RogueLikeMapDiff =
      GetMapTypeState(MapKind::ROGUELIKEBATTLE) ? CSCallLua::RogueLikeSys_GetCurrentRogueLikeMapDiff() : 0;
  m_currentTeamType = CSCallLua::TacticalSystem_GetCurTeamType();
}

void CacheLuaVariable::ReadSettings() {
  const auto setting = &CSCallLua::SystemSetSys_GetKeyValue;
  m_lockAttackTarget = setting("faceLTarS") == 1;
  m_showMonsterHP = setting("sMonHP") == 1;
  m_allwaysFaceLockTarget = setting("lockTAFT") == 1;
  m_faceBlockDirWhenLock = setting("fBkDirL") == 1;
  m_cameraDis = static_cast<float>(setting("cameraDis")) * 0.01f;
  m_useHighAngleView = setting("caHAnVM") == 1;
  m_cameraLockTargetRotateSpeed = turnSpeed(setting("camRoS"));
  m_tipsNoticeVal = setting("tipNotV");
  ResetSyncPeerlessSetup();
  m_isOpenVibrate = setting("vibrate") == 1;
  m_isShowEnemyNormalHP = setting("sMonHP") == 1;
}

void CacheLuaVariable::EndCreateSceneInit() {
  CacheLuaVariable& cache = Shared();
  cache.m_isChangeMapEnd = true;
  cache.m_monsterComponent = MapTools::GetSceneComponentEntity<SceneBaseMonsterComponent>();
  cache.m_propComponent = MapTools::GetSceneComponentEntity<ScenePropComponent>();
  cache.m_triggerComponent = MapTools::GetSceneComponentEntity<SceneTriggerComponent>();
}
void CacheLuaVariable::BeforeChangeScene() {
  Shared().m_isChangeMapEnd = false;
  Shared().m_monsterComponent = nullptr;
}

bool CacheLuaVariable::GetMapTypeState(MapKind kind) {
  const CacheLuaVariable& cache = Shared();
  const uint64_t bit = uint64_t{1} << static_cast<int>(kind);
  if (cache.definedKinds & bit) return cache.currentKinds & bit;
  return !cache.currentMapTypeStates.empty() && GetMapTypeState(std::string(nameOf(kind)));
}

bool CacheLuaVariable::GetMapTypeState(const std::string& mapTypeName) {
  const auto& states = Shared().currentMapTypeStates;
  if (mapTypeName.empty() || states.empty()) return false;
  if (const bool* state = states.get(mapTypeName)) return *state;
  Log::error("can not find mapTypeName: " + mapTypeName);
  return false;
}
int CacheLuaVariable::GetEnPworldMapType(const std::string& mapTypeName) {
  return Shared().enPworldMapTypes.valueOr(mapTypeName, -1);
}
void CacheLuaVariable::ForgetMapTypes() {
  Shared().enPworldMapTypes.clear();
  Shared().mapTypeLists.clear();
}

void CacheLuaVariable::IsInSaftyAreaChange() {
  // In a shared battle the scripts answer by the kind of its map.
  const SharedLogic::ToldToAll byTheMap;
  Shared().m_isInCity = MapTools::IsInCity();
  Shared().m_isInSaftyArea = MapTools::GetIsInSaftyArea();
}
void CacheLuaVariable::ResetStateSyncValue() { Shared().m_isStateSync = MapTools::isStateSync(); }
void CacheLuaVariable::ResetLockTargetAllwaysFaceTargetValue(bool isOn) { Shared().m_allwaysFaceLockTarget = isOn; }
void CacheLuaVariable::SetIsWheelWarLockstep(bool isLockstep) {
  if (!GetMapTypeState(MapKind::WHEELWAR) && !GetMapTypeState(MapKind::GUILD_GBK3v3)) return;
  // Scripts say it again in the course of the battle, whose clock goes on.
  if (isLockstep && !LockStep::IsOn()) ActorClock::Set(0);
  LockStep::Current().isOn = isLockstep;
}
void CacheLuaVariable::ResetSyncPeerlessSetup() {
  Shared().m_isOpenSyncPeerless = CSCallLua::SystemSetSys_GetKeyValue("syncPeerless");
}

}  // namespace brelm
