/*
 * Calls the WrapSys functions that the scripts of the side modes use and checks their results in a
 * plain map, with pcall telling whether a call raises an error.
 */
#include "battle/modes/ModesStage.h"

namespace {

using namespace brelm;

bool scriptHolds(const std::string& expression) { return MapStage::script("return " + expression).boolean(); }

TEST(SideModeScripts, FindMonstersAndSwitchWhatTheSceneHas) {
  ModesStage map;
  map.enter();
  SceneActor *soldier = map.spawn(MapStage::kSoldier, {0, 0, 2}), *boss = map.spawn(MapStage::kBoss, {0, 0, 5});
  const auto around = [](const char* arguments) {
    return MapStage::script(concat("return WrapSys.GetMonsterAround(", arguments, ")")).objectOrNull();
  };
  // Within 8 the boss is chosen although the soldier is nearer; within 3 only the soldier is in
  // reach.
  EXPECT_EQ(around("8"), boss);
  EXPECT_EQ(around("3"), soldier);
  EXPECT_EQ(around("8, {count = 1, data = {201}}, nil"), soldier);
  EXPECT_EQ(around("8, nil, {count = 1, data = {1}}"), nullptr);
  // A filter has to be a table with count and data; a bare list raises an error.
  EXPECT_FALSE(scriptHolds("pcall(WrapSys.GetMonsterAround, 8, {201}, nil)"));

  EXPECT_FALSE(scriptHolds("pcall(WrapSys.SetShipNuPaoActive, false)"));
  // Without the ship the function above fails, while this one passes over it.
  EXPECT_TRUE(scriptHolds("pcall(WrapSys.SetShipNuPaoActive1, false)"));
  const auto cannon = SceneObject::create("monster_nupao", SceneObject::create("zhujuechuan")->transform());
  map.script("WrapSys.SetShipNuPaoActive(false)");
  EXPECT_FALSE(cannon->activeSelf());

  EXPECT_TRUE(
      scriptHolds("WrapSys.Scenario_GetCurState() == -1 and WrapSys.Scenario_GetGridWorldPosition(0, 0).y == 1"));
  EXPECT_TRUE(scriptHolds("WrapSys.SLG_GetSLGCameraPosition().x == 0 and not pcall(WrapSys.SLG_GetClickUIPoint, '')"));

  const auto icon = SceneObject::create("icon");
  CLuaSys::Instance()->DoString(
      "function Show(icon) return WrapSys.ShowCantRideIcon(classes.GameActorMgr.Instance:GetHero(), true, icon) end");
  // Fetched as a function, so that the icon can be handed over as an object and not as script
  // text.
  const auto show = as<Callable>(map.script("return Show").object());
  EXPECT_FALSE(show->invoke<bool>(icon->transform()));
  EXPECT_FALSE(icon->activeSelf());
}

}  // namespace
