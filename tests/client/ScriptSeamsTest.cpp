/*
 * Runs small chunks of Lua in a started client to check both directions between scripts and C++:
 * what scripts can read, change and call, and what C++ gets back when a script fails or is gone. A
 * failing chunk throws through run(), while a failing call through CSCallLua is logged and gives a
 * default. Tests that count errors therefore empty the log first.
 */
#include <gmock/gmock.h>

#include "client/ClientStage.h"
#include "engine/base/Random.h"
#include "engine/base/SharedLogic.h"
#include "engine/script/ScriptError.h"
#include "engine/script/ScriptTable.h"
#include "lua/CLuaSys.h"
#include "lua/CSCallLua.h"
#include "lua/CacheLuaVariable.h"
#include "schema/wire/tasks.h"
#include "sdk/account/CAccMgr.h"

using namespace brelm;
using testing::IsEmpty;

namespace {

/// What the game's scripts reach of the running client.
struct ScriptSeamsTest : testing::Test {
  ScriptSeamsTest() { client.start(); }
  static Value run(const std::string& chunk) { return CLuaSys::Instance()->DoString(chunk); }
  ClientStage client;
};

TEST_F(ScriptSeamsTest, Answers) {
  // The division in Lua gives a float, which must still be written as 100000 without a fraction.
  // The last two cases expect false because the call inside pcall raises.
  const std::pair<const char*, Value> cases[] = {
      {"classes.EGameStateType.LoginState", EGameStateType::LoginState},
      {"classes.TextData.GetText('gold #STR0#', {1000000 / 10})", "gold 100000"},
      {"require('pb').decode('brelm.SCPackage', '') ~= nil", true},
      {"pcall(require('pb').load, '\\8\\1')", false},
      {"pcall(function() classes.CAccMgr.Instance.PlayerFight = 7 end)", false},
  };
  for (const auto& [expression, expected] : cases)
    EXPECT_TRUE(run(concat("return ", expression)) == expected) << expression;
  // The inner run returns a binary chunk, and the outer one must refuse to load it.
  EXPECT_THROW(run(run("return string.dump(function() end)").text()), ScriptError) << "compiled chunks are not trusted";
}

TEST_F(ScriptSeamsTest, RecordsAndTheirListsAreShared) {
  const auto day = make<SignItem>();
  day->day = 4;
  // The script takes the list while it is empty. That it later counts one record, 1 * 10 + 4 = 14,
  // shows that it holds the same list and no copy.
  run("days = classes.CAccMgr.Instance.SignDays");
  CAccMgr::Instance()->SignDays.add(day);
  EXPECT_EQ(run("return days.Count * 10 + days[0].day").integer(), 14);
  run("days[0].day = 5");
  EXPECT_EQ(day->day, 5);
  EXPECT_THROW(run("days[0].month = 1"), ScriptError);
  // Assigning a table refills the list in place, so the days taken earlier now count 2.
  EXPECT_EQ(run("classes.CAccMgr.Instance.SignDays = {days[0], days[0]}; return days.Count").integer(), 2);
}

TEST_F(ScriptSeamsTest, ASharedTickAsksNothingThatDiffersFromClientToClient) {
  const std::string hero = "return classes.GameActorMgr.Instance:GetHero()";
  const SharedLogic::Tick inTick;
  EXPECT_THROW(run("math.random()"), ScriptError);
  EXPECT_THROW(Random::value(), InvalidOperation);
  EXPECT_THROW(run(hero), ScriptError);
  EXPECT_THROW(run("return classes.CAccMgr.Instance.RID"), ScriptError);
  // Both guards last to the end of the test; this inner one lifts the ban. With equal bounds the
  // random number can only be 3, and before any map there is no hero.
  const SharedLogic::ForTheView forEffects;
  EXPECT_EQ(run("return math.random(3, 3)").integer(), 3);
  EXPECT_TRUE(run(hero).isNone());
}

TEST_F(ScriptSeamsTest, TheScriptsDefineEveryKindOfMap) {
  CacheLuaVariable::PreEndCreateSceneInit();
  TestStage::takeErrors();
  for (const auto& kind : enumerationOf(MapKind()).members()) CacheLuaVariable::GetMapTypeState(MapKind(kind.value));
  EXPECT_THAT(TestStage::takeErrors(), IsEmpty());
}

TEST_F(ScriptSeamsTest, WhatFailsInAScriptIsLoggedAndGivesTheDefault) {
  run("MapManager.GetCurrentMapId = function() error('lost') end");
  run("MapManager.SetIsInSaftyArea = MapManager.GetCurrentMapId");
  TestStage::takeLog();
  EXPECT_EQ(CSCallLua::GetCurrentMapId(), -1);
  CSCallLua::SetIsInSaftyArea(true);
  EXPECT_THAT(TestStage::takeErrors(), testing::ElementsAre(testing::HasSubstr("lost"), testing::HasSubstr("lost")));
}

TEST_F(ScriptSeamsTest, WhenTwoScriptsFailAtOnceBothAreLogged) {
  using testing::AllOf, testing::Contains, testing::HasSubstr;
  // The second handler raises a table instead of a text. It must not keep the other two from being
  // heard, and both their words have to stand in one log entry.
  run("LuaEvent.Add(9007, function() error('first', 0) end) LuaEvent.Add(9007, function() error({}) end)"
      "LuaEvent.Add(9007, function() error('last', 0) end)");
  TestStage::takeErrors();
  EventSys::AddEventNow(9007u);
  EXPECT_THAT(TestStage::takeErrors(), Contains(AllOf(HasSubstr("first"), HasSubstr("last"))));
  run("for _, words in ipairs {'one', 'other'} do local window = {Update = function() error(words, 0) end}"
      "GameManager.AddLuaEntityUpdateFunc(window) GameManager.EnableLuaEntityUpdateFunc(window) end");
  client.stage.frame();
  EXPECT_THAT(TestStage::takeErrors(), Contains(AllOf(HasSubstr("one"), HasSubstr("other"))));
}

TEST_F(ScriptSeamsTest, WithoutScriptsCallsGiveTheirDefaults) {
  // The 7 proves that the call reaches the scripts, so the -1 after the restart can only be the
  // default.
  run("MapManager.GetCurrentMapId = function() return 7 end");
  ASSERT_EQ(CSCallLua::GetCurrentMapId(), 7);
  CLuaSys::Instance()->RestartLuaEnv();
  EXPECT_EQ(CSCallLua::GetCurrentMapId(), -1);
  EXPECT_TRUE(run("return 1").isNone());
  CSCallLua::ShowPopupsWindow("title", "tips", nullptr, nullptr);
}

}  // namespace
