/*
 * Checks how a city building is shown while it is raised, replaced and released, and that the
 * ground it stands on is blocked for walkers. Storeys shown are compared with storeys lent from
 * the resource pool, so a late load that is kept but not shown is noticed. Rows are added before
 * the city is entered, and run() gives loading and dissolving their time.
 */
#include "battle/city/MainCityBuildingManager.h"
#include "battle/modes/ModesStage.h"
#include "core/settings/LayerConstants.h"
#include "engine/navigation/Navigation.h"
#include "engine/physics/BoxCollider.h"
#include "map/MapDatas.h"
#include "map/collision/MapHeightDataUtil.h"

namespace {

using namespace brelm;

struct Buildings : ModesStage, testing::Test {
  static constexpr int kTower = 1;
  static MainCityBuildingManager& city() { return *MainCityBuildingManager::Instance(); }
  static int storeys() { return shownBelow("DrumTower_Root").count(); }
  // Counts what the pool has given out for both parts of the tower; with nothing leaked it equals
  // storeys().
  static int lentStoreys() {
    return lent(RessType::RT_BuildingElement, "drum_base") + lent(RessType::RT_BuildingElement, "drum_storey");
  }
  static bool isBlocked(const Vector3& place) { return MapHeightDataUtil::Instance()->CheckColliderArea(VInt3(place)); }
  // A point at the foot of the tower.
  static bool isInTheWay() { return isBlocked({35, 1, 32}); }
  /// As doors, blocks and closed ranges do.
  static void closeOff(const Vector3& place) {
    // Layer and position are set before the collider is handed over to the map data.
    const auto fence = SceneObject::create("fence")->addComponent<BoxCollider>();
    fence->object()->setLayer(LayerConstants::Building());
    fence->transform()->setPosition(place);
    MapDatas::UpdateColliderAreaDataByColliders({fence});
  }
};

TEST_F(Buildings, GrowBehindTheirScaffoldAndStandInTheWay) {
  addRows("ResBuildingUpList", "- {ID: {type: 1, level: 0}, grade: 0}");
  addRows("ResBuildingUpInfoList", "- {ID: {type: 1, grade: 0}, modelID: [99]}");
  enterCity();
  EXPECT_EQ(storeys(), 1);
  EXPECT_TRUE(isInTheWay());
  // A straight way has two corners, its start and its end. The direct line passes the blocked
  // point at z 32, so a third shows the detour.
  EXPECT_GT(Navigation::path({35, 1, 28}, {35, 1, 36}).corners.count(), 2) << "other players walk round it";
  EXPECT_TRUE(shownBelow("Upgrade_DrumTower").empty());
  script("MainBuildingMgr.Work()");
  run(1);
  EXPECT_EQ(shownBelow("Upgrade_DrumTower").count(), 2);

  const Vector3 closedOff(20, 1, 20);
  EXPECT_FALSE(isBlocked(closedOff));
  // Closed between two upgrades, to see that the tower's own change of the blocked ground leaves
  // other closures alone.
  closeOff(closedOff);
  script("MainBuildingMgr.Work()");
  run(0.4);
  EXPECT_EQ(storeys(), 1);
  ASSERT_TRUE(runUntil([] { return city().BuildingLoadDone(); }));
  EXPECT_EQ(storeys(), 2);
  EXPECT_TRUE(SceneObject::find("UpgradeFinishFX"));
  run(2.2);
  EXPECT_TRUE(shownBelow("Upgrade_DrumTower").empty());
  EXPECT_TRUE(isInTheWay());
  EXPECT_TRUE(isBlocked(closedOff));

  // A level without rows keeps what is shown, one without models shows nothing.
  city().SetBuildingLevel(kTower, 9, false);
  EXPECT_EQ(storeys(), 2);
  send(EEventType::UI_Msg_UnlockArea, box(kTower));
  run(0.1);
  EXPECT_EQ(storeys(), 0);
  EXPECT_FALSE(isInTheWay());
  // With the area closed even a level that has models shows nothing.
  script("MainBuildingMgr.isAreaOpen = false");
  city().SetBuildingLevel(kTower, 3, false);
  run(0.5);
  EXPECT_EQ(storeys(), 0);

  send(EEventType::UI_Msg_EnterSmithy, box(true));
  EXPECT_FALSE(SceneObject::find("MainScene"));
  send(EEventType::SetMainCityObjects, box(true));
  EXPECT_TRUE(SceneObject::find("MainScene"));
}

TEST_F(Buildings, ShowTheLastLevelWhateverWasOnItsWay) {
  enterCity();
  for (const bool dissolves : {false, true}) {
    // The number of frames that the change to level 3 gets before level 2 overtakes it, from none
    // to well under way.
    for (const int frames : {0, 1, 2, 10, 25}) {
      SCOPED_TRACE(concat(dissolves, " ", frames));
      city().SetBuildingLevel(kTower, 1, false);
      run(1.5);
      // Makes level 3 load anew, so there is something on its way to overtake.
      forgetTemplates();
      city().SetBuildingLevel(kTower, 3, true);
      // Asked for twice, which must not lend the storeys twice.
      city().SetBuildingLevel(kTower, 3, true);
      EXPECT_FALSE(city().BuildingLoadDone());
      stage.frames(frames, kFrame);
      city().SetBuildingLevel(kTower, 2, dissolves);
      run(2);
      EXPECT_EQ(storeys(), 2);
      EXPECT_EQ(lentStoreys(), 2);
    }
  }
  // Released while still loading: what arrives afterwards has to go back to the pool.
  city().SetBuildingLevel(kTower, 3, true);
  city().ReleaseBuilding();
  run(1);
  EXPECT_EQ(lentStoreys(), 0);
}

}  // namespace
