/*
 * Checks that moving between scenes leaves nothing behind and survives bad timing. Some tests play
 * whole visits on a MapStage, others drive LoadingSys directly on a started client, and both run
 * frames until the change should be over. They then compare counts of bundles, assets and objects,
 * or ask which scenes are loaded and active. The awkward cases are a request that overtakes
 * another, a scene that is already open or just closing, and one that does not exist.
 */
#include "battle/sandtable/ScenarioManager.h"
#include "client/MapStage.h"
#include "core/events/EventSys.h"
#include "engine/scene/Transform.h"
#include "map/AdditiveSceneMgr.h"
#include "resources/bundles/AssetBundleManager.h"
#include "resources/loaders/SceneLoaderManager.h"

using namespace brelm;

namespace {

/// Open bundles, loaded assets, and objects in scenes.
std::array<int, 3> resourceCounts() {
  // The order matters to callers: one test compares all three counts, another only the first, the
  // open bundles. Objects are counted by their Transform, inactive ones included.
  const AssetBundleManager& bundles = *AssetBundleManager::Instance();
  return {bundles.LoadedBundleCount(), bundles.LoadedAssetCount(),
          SceneObject::findComponents<Transform>(true).count()};
}

// A visit takes more than a second; SCENE_ROUNDS asks for more of them.
TEST(SceneChange, ManyVisitsToAMapLeaveNoMoreBehindThanTwo) {
  const char* asked = std::getenv("SCENE_ROUNDS");
  // At least 3 rounds are needed for a real comparison, as the counts of round 2 are the measure.
  const int rounds = asked ? std::atoi(asked) : 5;
  MapStage map;
  std::array<int, 3> afterSecond{};
  for (int round = 1; round <= rounds; ++round) {
    map.enter();
    map.spawn(MapStage::kSoldier, {0, 0, 3});
    GameStateMgr::Instance()->ChangeStateForce(EGameStateType::LoginState, "");
    ASSERT_TRUE(map.runUntil([] { return MapStage::state() == EGameStateType::LoginState; }));
    map.run(0.2);
    // The first visits may load things that rightly stay, so growth is measured from the second
    // one on.
    if (round == 2) afterSecond = resourceCounts();
  }
  EXPECT_EQ(resourceCounts(), afterSecond);
}

TEST(SceneChange, TheLatestRequestWinsWheneverItComes) {
  ClientStage client;
  ASSERT_TRUE(client.start());
  client.stage.frames(20);
  // Throws away what was logged during the start, so that the check at the end covers the scene
  // changes alone.
  TestStage::takeErrors();
  const std::array<int, 3> atLogin = resourceCounts();
  // The second request comes 0 to 29 frames after the first, to meet it at many stages, even after
  // its arrival.
  for (int frames = 0; frames < 30; ++frames) {
    SCOPED_TRACE(frames);
    std::string arrivals;
    LoadingSys::Instance()->StartLoading("Village", [&] { arrivals += "village "; });
    client.stage.frames(frames);
    // Village may already have arrived by now, which is fine. From here on only Login may report.
    arrivals.clear();
    LoadingSys::Instance()->StartLoading("Login", [&] { arrivals += "login"; });
    client.stage.frames(100);
    EXPECT_EQ(arrivals, "login");
    EXPECT_FALSE(SceneSet::find("Village"));
    EXPECT_TRUE(SceneSet::find("Login"));
    EXPECT_EQ(resourceCounts()[0], atLogin[0]);
  }
  EXPECT_THAT(TestStage::takeErrors(), testing::IsEmpty());
}

TEST(SceneChange, ASceneThatLayOverTheLastMapIsOpenedAnewForTheNext) {
  MapStage map;
  map.enter();
  // City is first laid over the current map and becomes the active scene. Entering the city's own
  // map must then end with City active again.
  AdditiveSceneMgr::Instance()->EnterAdditiveScene("City");
  ASSERT_TRUE(map.runUntil([] { return SceneSet::active()->name() == "City"; }));
  map.enter(MapStage::kCity);
  map.run(0.5);
  EXPECT_EQ(SceneSet::active()->name(), "City");
}

TEST(SceneChange, ASandTableThatIsOnItsWayOutIsOpenedAnewForTheCity) {
  MapStage map;
  map.enter(MapStage::kCity);
  EventSys::AddEventNow(EEventType::SetNeedLoadingUI, box(false));
  // Starts unloading the sand table in the middle of the change, so the city being entered meets a
  // scene that is still there but already leaving.
  EventSys::AddHandler(EEventType::LeaveMainMap, [](const Ptr<Object>&, const Ptr<Object>&) {
    SceneLoaderManager::Instance()->UnloadSceneAsync(ScenarioManager::SceneName());
  });
  map.enter(MapStage::kCity);
  map.run(0.5);
  EXPECT_TRUE(SceneLoaderManager::HasLoadedScene(ScenarioManager::SceneName()));
}

TEST(SceneChange, ASceneThatCannotBeLoadedEndsTheChangeAndTheNextOneWorks) {
  ClientStage client;
  ASSERT_TRUE(client.start());
  // The callback must not run for a scene that cannot be loaded. The progress of 0 below shows
  // that the change has ended all the same.
  LoadingSys::Instance()->StartLoading("Atlantis", [] { ADD_FAILURE(); });
  client.stage.frames(100);
  EXPECT_THAT(TestStage::takeErrors(), testing::Contains(testing::HasSubstr("Atlantis")));
  EXPECT_EQ(LoadingSys::GetLoadingProgress(), 0);

  bool hasArrived = false;
  LoadingSys::Instance()->StartLoading("Village", [&] { hasArrived = true; });
  client.stage.frames(100);
  EXPECT_TRUE(hasArrived);
}

}  // namespace
