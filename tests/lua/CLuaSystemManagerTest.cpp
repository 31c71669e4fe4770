/*
 * Drives CLuaSystemManager, CSCallLua, BaseLuaSystem and WrapSys through GameManager scripts that
 * record what reaches them. A case writes its scripts, calls start, and then acts either through
 * SystemManager, which passes frames on to the scripts, or by direct calls into one system.
 * Results come back through Lua globals and through the calls and errors that TestStage gathers;
 * taking those also empties them, so a case takes them beforehand when it wants only what follows.
 * Several cases go on past the release, where calls must fall back to defaults instead of reaching
 * old scripts.
 */
#include <gmock/gmock.h>

#include "core/CoreModule.h"
#include "core/events/EventSys.h"
#include "engine/scene/SceneObject.h"
#include "lua/BaseLuaSystem.h"
#include "lua/CSCallLua.h"
#include "lua/LuaStage.h"
#include "lua/interface/WrapSys.h"
#include "records/EnumerationTypes.h"
#include "tables/TableLoader.h"

using namespace brelm;
using testing::HasSubstr;

namespace {

struct CLuaSystemManagerTest : testing::Test, LuaStage {
  static CLuaSystemManager& manager() { return *CLuaSystemManager::Instance(); }
};

TEST_F(CLuaSystemManagerTest, RunsTheGameManagerInTheFrame) {
  write("GameManager", R"(
    calls = ''
    local function note(text) calls = calls .. text .. ' ' end
    GameManager = {
      Init = function() note('init') end,
      Update = function(delta) note(delta) if fails then error('boom') end end,
      FixedUpdate = function(step) note(string.format('%.2f', step)) end,
      Release = function() released = released + 1 end,
      DestoryWindow = note, ReloadSys = function(name, type) note(name .. type) end})");
  start();
  SystemManager& systems = *SystemManager::Instance();
  stage.frame(0.5);
  systems.OnUpdate();
  systems.OnLateUpdate();
  systems.OnFixedUpdate();
  // With time standing still the next frame of 0.5 reaches Update as 0.0. The record therefore
  // reads init, 0.5 from the first update, 0.02 from the fixed step, 0.0, and then the three
  // window and system calls. OnLateUpdate leaves no trace, as this GameManager has no function for
  // it.
  Clock::setTimeScale(0);
  stage.frame(0.5);
  systems.OnUpdate();
  manager().DestoryLuaWindow("Bag");
  manager().ReloadLuaSys("Card", "Sys");
  manager().ReloadLuaWindow("Bag");
  EXPECT_EQ(run("return calls").text(), "init 0.5 0.02 0.0 Bag CardSys ");
  // These scripts have nothing that could answer this question, and the call throws instead of
  // reporting false.
  EXPECT_THROW(manager().CheckAllLuaReqAlready(), NullReference);

  run("fails = true");
  // Registered beside the manager to show that a script error in one update does not end the round
  // for the rest.
  systems.RegisterUpdate([] { TestStage::note("others"); });
  TestStage::takeCalls();
  systems.OnUpdate();
  EXPECT_EQ(TestStage::takeCalls(), "others") << "they have their turn all the same";
  EXPECT_THAT(TestStage::takeErrors(), testing::Contains(HasSubstr("boom")));
  run("fails = false released = 0");
  systems.OnUpdate();

  manager().Release();
  // The second release must not reach the script again, so released stays at 1; an update after it
  // must not add to calls either.
  manager().Release();
  EXPECT_EQ(run("return released").integer(), 1);
  const int64_t length = run("return #calls").integer();
  manager().Update();
  EXPECT_EQ(run("return #calls").integer(), length);
}

TEST_F(CLuaSystemManagerTest, HasDefaultsWhileThereAreNoScripts) {
  // Asked before any start, so there is no environment and the default must come back.
  EXPECT_EQ(CSCallLua::GetCurrentMapId(), -1);
  write("GameManager", R"(
    GameManager = {Release = function() error('boom') end}
    MapManager = {GetCurrentMapId = function() return 7 end})");
  start();
  EXPECT_EQ(CSCallLua::GetCurrentMapId(), 7);
  // The script's Release raises an error, which is logged while the release goes on: the map id is
  // back to -1 afterwards. The line in the message is 2 because the raw string begins with a
  // newline.
  SystemManager::Instance()->ReleaseMgrs();
  EXPECT_THAT(TestStage::takeErrors(), testing::ElementsAre(HasSubstr("GameManager.lua:2: boom")));
  EXPECT_EQ(CSCallLua::GetCurrentMapId(), -1);
  // After this and a new start the same question has to find the new MapManager, so nothing of the
  // old tables may linger.
  CSCallLua::LuaTableSys_Clear();
  start();
  EXPECT_EQ(CSCallLua::GetCurrentMapId(), 7);
}

TEST_F(CLuaSystemManagerTest, FindsFunctionsOfSystemsAndKeepsThem) {
  write("GameManager", R"(
    GameManager = {}
    Plain = {inner = {Ask = function(x) return x + 1 end}}
    Made = {__InvokeInit = {bonus = 10, Ask = function(self, x) return self.bonus + x end}})");
  start();
  Ptr<ScriptTable> system;
  // The dotted path walks into nested tables, and Ask gets the number alone: 1 + 1 = 2.
  EXPECT_EQ(manager().GetLuaSysFunction<CLuaDelegates::i_i>("Plain", "inner.Ask", &system)(1), 2);
  // For a system with __InvokeInit the function is sought in that table, which also comes back
  // through the last parameter. It has to be passed as self: bonus 10 plus 1 gives 11.
  const auto ask = manager().GetLuaSysFunction<CLuaDelegates::ltb_i_i>("Made", "Ask", &system);
  EXPECT_EQ(ask(system, 1), 11);
  // Removing the function in Lua does not matter once it has been found, since the same delegate
  // is returned. What is kept also holds its signature, so asking for the same name with another
  // one throws InvalidCast.
  run("Made.__InvokeInit.Ask = nil");
  EXPECT_EQ(manager().GetLuaSysFunction<CLuaDelegates::ltb_i_i>("Made", "Ask", &system), ask);
  EXPECT_THROW(manager().GetLuaSysFunction<CLuaDelegates::i_i>("Made", "Ask", &system), InvalidCast);

  EXPECT_FALSE(CSCallLua::CallJudgeFunction1("Plain", "IsOpen"));
  // A failed search is not kept, unlike a successful one. The 1 returned here is a number, yet it
  // counts as true.
  run("function Plain.IsOpen() return 1 end");
  EXPECT_TRUE(CSCallLua::CallJudgeFunction1("Plain", "IsOpen")) << "a function that was missing is looked for again";
  EXPECT_EQ(CSCallLua::CallLuaSysFunction("Plain", "Nothing", nullptr, ""), nullptr);
  TestStage::takeLog();
  CSCallLua::CallVoidMapFuncByName("Nobody", "Leave");
  EXPECT_THAT(TestStage::takeErrors(), testing::ElementsAre(HasSubstr("no system Nobody")));
}

TEST_F(CLuaSystemManagerTest, HandsTablesToTheLatestDecoderUntilTheRelease) {
  write("GameManager", R"(
    GameManager = {}
    local install = classes.CLuaSystemManager.InitLuaTableDecodeFunc
    install(function() error('old') end)
    install(function(bytes, name, part) got = bytes .. name .. part end))");
  start();
  // The handle is fetched once and called on both sides of the release. The second install
  // replaced the first, whose error would otherwise surface here; after the release a call does
  // nothing, so got keeps the text made from x.
  const auto decode = TableLoader::ForLua().m_callDecodeFuncHandle;
  decode("x", "ResCard", "ResCard_s0");
  EXPECT_EQ(run("return got").text(), "xResCardResCard_s0");
  manager().Release();
  decode("y", "ResCard", "ResCard");
  EXPECT_EQ(run("return got").text(), "xResCardResCard_s0");
}

TEST_F(CLuaSystemManagerTest, RunsSystemsMadeOfOneModule) {
  write("GameManager", "GameManager = {}");
  write("LuaSys.Pet",
        "local function use(self) self.n = 1 end "
        "return {Init = function(self) seen = self['self.csobj'] end, Update = use, Release = use}");
  // The module gives a number where a table is wanted. That costs one logged error, and Init on
  // the system afterwards adds no other.
  write("LuaSys.None", "return 5");
  start();
  const auto pet = make<BaseLuaSystem>(), none = make<BaseLuaSystem>();
  pet->InitLuaFile("Pet");
  pet->Init();
  EXPECT_EQ(run("return seen").objectOrNull(), pet.raw());
  pet->Update();
  pet->Release();
  // A repeated Release and a later Update must not enter the script: the check at the end allows
  // no error but the one of None.
  pet->Release();
  pet->Update();
  none->InitLuaFile("None");
  none->Init();
  EXPECT_THAT(TestStage::takeErrors(), testing::ElementsAre("init lua file error None"));
}

TEST_F(CLuaSystemManagerTest, TellsLiveObjectsOfTheSceneFromAllElse) {
  write("GameManager", "GameManager = {} WrapSys = classes.WrapSys");
  start();
  const Ptr<SceneObject> object = SceneObject::create("door");
  CLuaSys::Instance()->Global()->set("door", object);
  run("assert(not WrapSys.ObjectIsNull(door) and not WrapSys.ObjectIsNull(door.transform))");
  // Whatever is not an object of the scene counts as null, be it nil, a string or a table.
  run("assert(WrapSys.ObjectIsNull(nil) and WrapSys.ObjectIsNull('door') and WrapSys.ObjectIsNull({}))");
  destroyNow(object);
  // Lua still holds door, but the object behind it has been destroyed, so the answer must change
  // although the reference has not.
  run("assert(WrapSys.ObjectIsNull(door))");
  // Only the first of several results is given back, and nil when the chunk returns nothing.
  run("assert(WrapSys.DoLuaString('return 1, 2') == 1 and WrapSys.DoLuaString('x = 1') == nil)");
}

TEST_F(CLuaSystemManagerTest, PlaysTheSampleThroughARestart) {
  writeSample();
  write("Window/BagWindow", "return {Update = function(self, seconds) self.time = (self.time or 0) + seconds end}");

  // Registration happens once, outside the loop, and has to serve both environments that are
  // started after it.
  registerEnumerations();
  registerCore();
  for (int round = 0; round < 2; ++round) {
    start();
    EXPECT_TRUE(manager().CheckAllLuaReqAlready());
    const auto window = as<ScriptTable>(CLuaSys::Instance()->RequireWindowFile("BagWindow").object());
    // The first entity raises an error on its update, and the window after it must still get its
    // turn. RequireWindowFile and require give the same table, so the 0.25 seconds can be read
    // from window.
    run("for _, one in ipairs {{Update = function() error('boom') end}, require 'Window.BagWindow'} do "
        "GameManager.AddLuaEntityUpdateFunc(one) GameManager.EnableLuaEntityUpdateFunc(one) end");
    run("GameManager.AddLuaEntityUpdateFunc({Update = function() tooEarly = true end})");
    stage.frame(0.25);
    SystemManager::Instance()->OnUpdate();
    EXPECT_TRUE(run("return tooEarly").isNone()) << "it was never shown";
    EXPECT_EQ(window->get<float>("time"), 0.25f);
    // This listener removes itself while the event is being handed out. The one added after it
    // must still be called, with 3 + 4.5 = 7.5.
    run("function once() LuaEvent.Remove(9007, once) end LuaEvent.Add(9007, once)");
    run("LuaEvent.Add(9007, function(a, b) event = a + b end)");
    EventSys::AddEventNow(9007u, box(3), box(4.5));
    EXPECT_EQ(run("return event").number(), 7.5);
    EXPECT_FALSE(CSCallLua::CallJudgeFunction1("MapManager", "IsNumericalPeakednessBattle"));
    SystemManager::Instance()->ReleaseMgrs();
    EXPECT_EQ(window->get("time"), Value()) << "the old scripts are gone";
  }
}

}  // namespace
