/*
 * Takes the client from map to map and checks who stands there, which events are raised and in
 * what order, and what becomes of an entry that fails or is broken off. MapStage.enter() runs
 * until the map is ready and throws if it never is, so arriving is already part of each check.
 * Events are noted from the call of follow() on and compared as one line of names.
 */
#include "client/MapStage.h"
#include "engine/scene/Clock.h"
#include "records/Enumeration.h"

using namespace brelm;

namespace {

TEST(Maps, TheHeroStandsInTheYard) {
  MapStage map;
  map.enter();
  EXPECT_EQ(map.hero()->m_cardID, MapStage::kSpearman);
  // The soldier is placed 3 ahead of the hero, so 59 means that the hero stands at z = 56.
  EXPECT_NEAR(map.spawn(MapStage::kSoldier, {1, 0, 3})->GetPosition().z, 59, 0.1);
  map.run(1);
}

TEST(Maps, FromTheCityIntoTheDungeonAndBack) {
  MapStage map;
  for (const int id : {MapStage::kCity, MapStage::kDungeon, MapStage::kCity}) {
    map.enter(id);
    map.run(1);
    EXPECT_EQ(map.script("return WrapSys.GetCardActorList().Count").integer(), id == MapStage::kCity ? 1 : 3);
  }
}

/// Notes the events by their names from now on.
void follow(std::initializer_list<EEventType> events) {
  // The handler outlives this loop and so keeps its own copy of the event; it takes whatever
  // parameters come.
  for (const EEventType event : events)
    EventSys::AddHandler(event, [event](auto&&...) { TestStage::note(nameOf(event)); });
}

TEST(Maps, TheCityAndABattleTellOfTheirStepsInOrder) {
  using enum EEventType;
  MapStage map;
  map.enter();
  follow({OnStartLoadingScene, LeaveStateFinish, EndCreateScene, InMainCity, DT_InMainCity, ChangeMainCityCollider,
          CloseSceneLoading});
  map.enter(MapStage::kCity);
  EXPECT_EQ(TestStage::takeCalls(),
            "OnStartLoadingScene LeaveStateFinish EndCreateScene InMainCity DT_InMainCity ChangeMainCityCollider "
            "CloseSceneLoading");
  map.enter();
  EXPECT_EQ(TestStage::takeCalls(), "OnStartLoadingScene LeaveStateFinish EndCreateScene CloseSceneLoading");

  // Once more out of a pause, without a change of scenes.
  EventSys::AddEventNow(GamePause, box(true));
  // The pause has stopped the clock, and playing the level again has to set it going, or the time
  // scale below would not be 1.
  EventSys::AddEventNow(LevelAgain, box(true));
  map.run(2);
  EXPECT_EQ(TestStage::takeCalls(), "EndCreateScene CloseSceneLoading");
  EXPECT_EQ(Clock::timeScale(), 1);
  EXPECT_TRUE(map.hero());
}

TEST(Maps, OpenWhateverTheScriptsGetWrongOnTheWay) {
  MapStage map;
  const auto fails = [&](const std::string& system, const std::string& function) {
    const std::string module = "Systems." + system;
    // The real script is kept and the failing function put after it, where it replaces the earlier
    // one; the rest of the system still works.
    map.addScript(module, concat(FileStore::read(concat(HOUSE_ROOT "/content/Lua/Systems/", system, ".lua")), "\n",
                                 system, ".", function, " = function() error('unfit') end"));
  };
  fails("MainBuildingMgr", "GetMainCityBuildingLevel");
  fails("ScenarioSys", "GetScenarioEventMonsterLevelById");
  for (const int id : {MapStage::kCity, MapStage::kDungeon}) {
    map.enter(id);
    EXPECT_THAT(TestStage::takeErrors(), testing::Contains(testing::HasSubstr("unfit"))) << id;
  }
}

TEST(Maps, AnEntryEndsWhenItsMapIsLeft) {
  using enum EEventType;
  MapStage map;
  map.enter();
  follow({InMainCity, DT_InMainCity});
  // Stops in the middle of an entry: the state has changed but the loading is not complete. A
  // failed ASSERT leaves just this lambda, not the test.
  const auto begin = [&](int mapId, EGameStateType state) {
    map.script(concat("MapManager.EnterMap(", mapId, ")"));
    ASSERT_TRUE(map.runUntil([=] { return MapStage::state() == state; }));
    ASSERT_LT(BaseGameState::ProgressValue(), 1);
  };
  begin(MapStage::kCity, EGameStateType::MainCityState);
  map.enter();
  map.run(1);
  EXPECT_EQ(TestStage::takeCalls(), "") << "the battle hears nothing of the city";

  for (const auto& [id, state] :
       {std::pair(MapStage::kCity, EGameStateType::MainCityState), {MapStage::kDungeon, EGameStateType::GameState}}) {
    begin(id, state);
    EventSys::AddEventNow(UI_Msg_LoginOut);
    ASSERT_TRUE(map.runUntil([] { return MapStage::state() == EGameStateType::LoginState; }));
    map.run(1);
    EXPECT_EQ(BaseGameState::ProgressValue(), 0);
    EXPECT_EQ(TestStage::takeCalls(), "");
  }
}

}  // namespace
