/*
 * Checks the values that CacheLuaVariable copies out of the scripts so that other code need not
 * ask Lua for them. The central step is enter: it sets the map type in Lua and calls
 * PreEndCreateSceneInit, which refills the cache and sets the lockstep to suit the type. The
 * cache, LockStep and ActorClock are shared state that carries over from one enter to the next,
 * and several cases rely on this. Until the next enter, the cache keeps what it last read, even
 * when the scripts are gone.
 */
#include "lua/CacheLuaVariable.h"

#include <gmock/gmock.h>

#include "battle/flow/SceneBaseMonsterComponent.h"
#include "battle/triggers/SceneTriggerComponent.h"
#include "core/settings/ConstantsData.h"
#include "core/time/ActorClock.h"
#include "core/time/LockStep.h"
#include "engine/base/TypeRegistry.h"
#include "lua/LuaStage.h"
#include "map/props/ScenePropComponent.h"
#include "schema/tables/texts.h"
#include "sdk/account/CAccMgr.h"
#include "tables/TableFixture.h"

using namespace brelm;
using testing::ElementsAre;

namespace {

// The globals settings, type and monsters are the knobs of the cases. Storing a number in type
// hides Lua's own function of that name, so scripts here cannot use it afterwards. Type 3 stands
// in several lists at once, 4 is in LOCKSTEPSERVER but not in WHEELWAR, and 1 is in neither.
constexpr char kScripts[] = R"(
  GameManager, TacticalSystem, RogueLikeSys, AsyncPVPSys, BattlePVPSys = {}, {}, {}, {}, {}
  settings = {}
  SystemSetSys = {GetKeyValue = function(key) return settings[key] or -1 end}
  ScenarioSys = {
    GetCurrentPlayMapID = function() return 12 end,
    GetScenarioEventMonsterLevelById = function(_, id) return id * 2 end}
  AsyncPVPSys.GetPVPMyData = function() return {m_rank = 3} end
  local types = {CITY_MAP = 1, ARENA_MAP = 2, THREE = 3, MYSTERY = 4}
  MapManager = {
    GetCurrentMapType = function() return type end,
    GetAllMapTypeEnums = function() return types end,
    GetAllMapTypeList = function()
      return {MAINCITY = {1}, ARENA = {2}, PVP3V3 = {3}, BATTLEPVP = {3}, WHEELWAR = {3}, TEAMPVE_MJ = {4},
              LOCKSTEPSERVER = {3, 4}, ROGUELIKEBATTLE = {9}}
    end,
    GetSceneComponent = function(class) return class == classes.SceneBaseMonsterComponent and monsters or nil end})";

struct CacheLuaVariableTest : TableFixture {
  // The game start, the script and the component types are all in place before the start; the
  // script names SceneBaseMonsterComponent through classes, which needs the type to be registered.
  CacheLuaVariableTest() {
    Constants::SetGameStart(make<LuaStage::Start>());
    LuaStage::write("GameManager", kScripts);
    registerLua();
    TypeBuilder<SceneBaseMonsterComponent>("SceneBaseMonsterComponent");
    TypeBuilder<ScenePropComponent>("ScenePropComponent");
    TypeBuilder<SceneTriggerComponent>("SceneTriggerComponent");
    LuaStage::start();
  }
  // The fixture uses LuaStage by static calls without deriving from it, and releases the system
  // itself.
  ~CacheLuaVariableTest() override { CLuaSys::Instance()->Release(); }

  static void enter(int type) {
    CLuaSys::Instance()->Global()->set("type", type);
    CacheLuaVariable::PreEndCreateSceneInit();
  }
  static bool is(const char* kind) { return CacheLuaVariable::GetMapTypeState(kind); }
  CacheLuaVariable& cache = CacheLuaVariable::Shared();
};

TEST_F(CacheLuaVariableTest, KnowsTheKindOfTheMap) {
  // The scripts are already running, but nothing has entered a map, so the cache knows no kinds or
  // types yet.
  EXPECT_FALSE(is("MAINCITY"));
  EXPECT_EQ(CacheLuaVariable::GetEnPworldMapType("THREE"), -1);
  ActorClock::Set(5);
  enter(3);
  EXPECT_TRUE(is("PVP3V3") && is("BATTLEPVP") && !is("MAINCITY") && !is(""));
  EXPECT_EQ(CacheLuaVariable::GetEnPworldMapType("THREE"), 3);
  EXPECT_TRUE(LockStep::IsOn() && cache.m_isForceInView && cache.m_needPrepareInitCombo);
  // Entering a lockstep map sets the clock back to 0 from the 5 given above.
  EXPECT_EQ(ActorClock::Now(), VInt(0));
  // Made of two answers: the current map is 12, and the level asked for that id is 12 * 2 = 24.
  // The two values after it are defaults, since the scripts have no function for them.
  EXPECT_EQ(cache.m_scenarioEventMonsterLevel, 24);
  EXPECT_EQ(cache.m_currentMapId, -1);
  EXPECT_EQ(cache.m_currentTeamType, CardTeamType::MainTeam);
  // Type 4 runs in lockstep as well, but belongs to none of the kinds that force actors into view.
  enter(4);
  EXPECT_TRUE(LockStep::IsOn() && !cache.m_isForceInView);
  enter(1);
  EXPECT_FALSE(LockStep::IsOn() || cache.m_isForceInView || cache.m_needPrepareInitCombo);
  TestStage::takeErrors();
  EXPECT_FALSE(is("MOON"));
  EXPECT_THAT(TestStage::takeErrors(), ElementsAre("can not find mapTypeName: MOON"));
}

TEST_F(CacheLuaVariableTest, KeepsTheLastArenaAndTheLockstepOfOtherModes) {
  enter(2);
  enter(1);
  EXPECT_EQ(cache.m_asyncPvpData.rank, 3);
  // Type 1 is not in WHEELWAR, so the switch has no effect. Type 3 is, and there the switch can
  // turn off the lockstep that entering had turned on.
  CacheLuaVariable::SetIsWheelWarLockstep(true);
  EXPECT_FALSE(LockStep::IsOn());
  enter(3);
  CacheLuaVariable::SetIsWheelWarLockstep(false);
  EXPECT_FALSE(LockStep::IsOn());
  // Its clock begins with the battle, however often that is said.
  LockStep::Current().hasSetActorTime = true;
  // The lockstep is off before the first pass, so turning it on moves the clock from 5 to 0. In
  // the second pass it is on already and the 5 must stay.
  for (const int now : {0, 5}) {
    ActorClock::Set(5);
    CacheLuaVariable::SetIsWheelWarLockstep(true);
    EXPECT_EQ(ActorClock::Now(), VInt(now));
  }
}

TEST_F(CacheLuaVariableTest, TellsTheCampsOfABattleBetweenPlayers) {
  const auto account = make<CAccMgr>();
  enter(3);
  using enum PvpCamp;
  // Anyone but the account's own player is put in the opposite camp; when the own camp is None,
  // the others count as Blue.
  for (const auto& [own, other] : {std::pair(Blue, Red), std::pair(Red, Blue), std::pair(None, Blue)}) {
    account->Camp = own;
    EXPECT_EQ(CSCallLua::GetPvpCampByRid(account->RID), own);
    EXPECT_EQ(CSCallLua::GetPvpCampByRid(7), other);
  }
}

TEST_F(CacheLuaVariableTest, ReadsTheSettings) {
  const auto end = [](int id, double value) {
    const auto row = make<Constant>();
    row->ID = id;
    row->value = value;
    return row;
  };
  // The two rows are the ends of the rotation speed. A setting of 50 lies halfway between 3000 and
  // 1000, which is 2000 and comes out as 2; without a setting the result is 1.
  writeTable<ResConstantList>("ResConstantList", {end(2171217, 3000), end(2171218, 1000)});
  enter(1);
  EXPECT_FALSE(cache.m_lockAttackTarget);
  // A missing setting is -1 in the scripts, and the distance is a hundredth of the setting: -0.01
  // here, 0.3 for 30 below.
  EXPECT_FLOAT_EQ(cache.m_cameraDis, -0.01f);
  EXPECT_FLOAT_EQ(cache.m_cameraLockTargetRotateSpeed, 1);
  EXPECT_EQ(cache.m_isOpenSyncPeerless, -1);
  LuaStage::run("settings = {faceLTarS = 1, vibrate = 2, cameraDis = 30, camRoS = 50, syncPeerless = 1}");
  enter(1);
  EXPECT_TRUE(cache.m_lockAttackTarget && !cache.m_isOpenVibrate);
  EXPECT_FLOAT_EQ(cache.m_cameraDis, 0.3f);
  EXPECT_FLOAT_EQ(cache.m_cameraLockTargetRotateSpeed, 2);
  EXPECT_EQ(cache.m_isOpenSyncPeerless, 1);
}

TEST_F(CacheLuaVariableTest, HoldsThePartsOfTheBattleUntilTheMapChanges) {
  const auto monsters = make<SceneBaseMonsterComponent>();
  CLuaSys::Instance()->Global()->set("monsters", monsters);
  CacheLuaVariable::EndCreateSceneInit();
  EXPECT_TRUE(cache.m_isChangeMapEnd);
  EXPECT_EQ(cache.m_monsterComponent, monsters);
  // The script answers for the monster component alone, and a nil for the others must leave a null
  // pointer.
  EXPECT_EQ(cache.m_propComponent, nullptr);
  CacheLuaVariable::BeforeChangeScene();
  EXPECT_FALSE(cache.m_isChangeMapEnd);
  EXPECT_EQ(cache.m_monsterComponent, nullptr);
}

TEST_F(CacheLuaVariableTest, LearnsTheMapTypesOfNewScripts) {
  enter(3);
  SystemManager::Instance()->ReleaseMgrs();
  EXPECT_TRUE(is("PVP3V3")) << "until the next scene";
  // The additions run after the original text, so their two functions replace the earlier ones.
  // Type 3 is then NEWKIND and no longer in LOCKSTEPSERVER, which now lists 4 alone.
  LuaStage::write("GameManager", concat(kScripts, R"(
    MapManager.GetAllMapTypeEnums = function() return {NEW = 3} end
    MapManager.GetAllMapTypeList = function() return {NEWKIND = {3}, LOCKSTEPSERVER = {4}} end)"));
  LuaStage::start();
  enter(3);
  EXPECT_TRUE(is("NEWKIND"));
  EXPECT_FALSE(LockStep::IsOn());
  EXPECT_EQ(CacheLuaVariable::GetEnPworldMapType("NEW"), 3);
}

}  // namespace
