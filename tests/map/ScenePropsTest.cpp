/*
 * Puts one extra point of a chosen kind into the yard's map file and checks what that scene prop
 * does to the hero. enterWith writes the file and enters the map, goTo moves the hero and lets the
 * props notice, and listen notes the events they send. Handlers outlive a change of map, so a test
 * that enters twice listens only once. The last test leaves the file alone and builds doors by
 * hand, one of each kind.
 */
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/states/ActorStateType.h"
#include "client/MapStage.h"
#include "combat/skills/plays/SpecialPlays.h"
#include "core/events/EventSys.h"
#include "engine/data/Yaml.h"
#include "engine/scene/Transform.h"
#include "lua/CacheLuaVariable.h"
#include "map/MapDatas.h"
#include "map/MapTools.h"
#include "map/props/ScenePropComponent.h"
#include "map/props/kinds/SceneDoor.h"
#include "records/Codec.h"
#include "records/RecordText.h"

using namespace brelm;

namespace {

/// The yard with one more point, five metres ahead of the hero.
struct SceneProps : testing::Test {
  void enterWith(PointType type, const std::string& more = "", const std::string& size = "x: 3, y: 3, z: 3") {
    const std::string file = map.package + "/MapFile/Yard.mapFile";
    const auto yard = decode<ReqMap>(FileStore::read(file));
    const std::string point =
        concat("{m_pointType: ", static_cast<int>(type),
               ", m_id: 7, m_uid: 7, m_pass: 1, m_batch: 1, m_areaRedius: 1, m_scale: {", size,
               "}, m_position: {x: 16, y: 1, z: 61}, m_rotation: {x: 0, y: 0, z: 0}, ", more, "}");
    // Keeps just the first point, so a second call replaces the point of the first instead of
    // adding to it.
    yard->m_mapItemList.resize(1);
    yard->m_mapItemList.add(as<ReqMapItem>(fromText(ReqMapItem::kType, parseYaml(point, "point"))));
    // The file has to be written before the map is entered, since that is when it is read.
    FileStore::write(file, encode(*yard));
    map.enter();
  }
  // Moves at once, without walking, then runs 0.4 seconds so that the props can see him come or
  // go.
  void goTo(float z) {
    MapStage::hero()->moveComponent->OnActorTransfer(VInt3(Vector3(16, 1, z)));
    map.run(0.4);
  }
  /// Notes the event by that name, and keeps what came with the first.
  void listen(EEventType event, const char* name) {
    EventSys::AddHandler(event, [this, name](const Ptr<Object>& one, const Ptr<Object>& other) {
      TestStage::note(name);
      // Stops keeping as soon as second is set; an event whose second value is null is overwritten
      // by the next one.
      if (!second) std::tie(first, second) = std::pair(one, other);
    });
  }
  // Needs at least one prop of that kind in the current map.
  static Ptr<SceneProp> prop(PointType type) {
    return CacheLuaVariable::Shared().m_propComponent->GetPropList(type)->front();
  }

  MapStage map;
  Ptr<Object> first, second;
};

TEST_F(SceneProps, AnAreaTellsOfAVisitOnceAlsoAfterItWasHidden) {
  enterWith(PointType::PT_StopRideRange);
  listen(EEventType::UI_Msg_EnterStopRide, "in");
  listen(EEventType::UI_Msg_ExitStopRide, "out");
  // A visit while the area is hidden must tell nothing and must leave no trace that spoils the
  // next visit.
  prop(PointType::PT_StopRideRange)->Disable();
  goTo(61);
  goTo(56);
  EXPECT_EQ(TestStage::takeCalls(), "");
  prop(PointType::PT_StopRideRange)->Enable();
  goTo(61);
  goTo(56);
  EXPECT_EQ(TestStage::takeCalls(), "in out");
}

TEST_F(SceneProps, AMarkOffersItsButtonWhileTheHeroStandsOnIt) {
  enterWith(PointType::PT_SceneMark, "m_customInts: [9000, 2]", "x: 1, y: 1, z: 1");
  listen(EEventType::ShowMarkButton, "button");
  goTo(61);
  // Comes from the second custom number of the point, [9000, 2].
  EXPECT_EQ(toInt64(second), 2);
  goTo(56);
  // The same event is sent again when he leaves, hence two notes.
  EXPECT_EQ(TestStage::takeCalls(), "button button");
}

TEST_F(SceneProps, TheHeroJumpsFromAJumpPointToItsLandingSpot) {
  // The jump has no field of its own for the landing spot; the first climb position serves.
  enterWith(PointType::PT_Jump, "m_climbPositions: [{x: 20, y: 1, z: 66}]");
  listen(EEventType::EnterJumpArea, "offered");
  goTo(61);
  ASSERT_EQ(TestStage::takeCalls(), "offered");
  // Sends back what the offer brought, as a press of the button would, so the jump depends on both
  // values being right.
  EventSys::AddEvent(EEventType::JumpPoint, first, second);
  EXPECT_TRUE(map.runUntil([] { return Vector3::distance(MapStage::hero()->GetPosition(), {20, 1, 66}) < 0.5f; }, 6));
}

TEST_F(SceneProps, AClimbAreaThatTheMapWasLeftInOpensAgain) {
  // The second round enters the map while the hero still stands in the area. If the area took him
  // for a known visitor, the offer would not come again.
  for (int visit = 0; visit < 2; ++visit) {
    enterWith(PointType::PT_Climb, "m_climbPositions: [{x: 16, y: 1, z: 60}, {x: 16, y: 4, z: 61}]");
    // Only once, or the second visit would be noted twice.
    if (visit == 0) listen(EEventType::EnterClimbArea, "offered");
    goTo(59.5f);
    EXPECT_EQ(TestStage::takeCalls(), "offered") << visit;
  }
}

TEST_F(SceneProps, ANodeThatIsHiddenGivesRiderAndCameraBack) {
  enterWith(PointType::PT_ActorParentPoint, "m_parentNode: land", "x: 2, y: 6, z: 2");
  const Ptr<Transform> land = SceneObject::find("land")->transform(),
                       camera = SceneObject::find(MapTools::MAIN_CAMERA_ROOT)->transform();
  // Moves the node under the point, where the hero will step on it.
  land->setPosition({16, 0, 61});
  goTo(61);
  ASSERT_TRUE(MapStage::hero()->m_isPendant);
  EXPECT_EQ(camera->parent(), land);
  // Hides the prop while it still carries him, without his leaving the area first. Hero and camera
  // would otherwise stay children of the node.
  prop(PointType::PT_ActorParentPoint)->Disable();
  EXPECT_FALSE(MapStage::hero()->m_isPendant);
  EXPECT_FALSE(MapStage::hero()->gameObject()->transform()->isChildOf(land));
  EXPECT_FALSE(camera->parent());
}

TEST_F(SceneProps, ARangeForWalkersStopsARiderAndAWallToClimbStopsAll) {
  constexpr int kHorse = 301;
  // Forty steps of 0.25 make 10 metres, so from z 57 a free way ends at about 67. Beyond 63 he has
  // crossed the range around z 61; below 60 he was stopped at its near side.
  const auto walkFrom = [&](float z) {
    goTo(z);
    for (int frame = 0; frame < 40; ++frame) {
      MapStage::hero()->moveComponent->AddDeltaPosition({0, 0, 0.25f});
      map.frame();
    }
    return MapStage::hero()->GetPosition().z;
  };
  enterWith(PointType::PT_CantRideRange);
  EXPECT_GT(walkFrom(57), 63);
  RideSwitchPlay::RideSwitch(MapStage::hero(), kHorse, {kHorse}, 0, 0, true);
  // Gives the change of mount time to finish before he is tested as a rider.
  map.run(2);
  EXPECT_LT(walkFrom(57), 60);
  // Mount id 0 takes him off the horse, and the range lets him through again.
  RideSwitchPlay::RideSwitch(MapStage::hero(), 0, -1);
  map.run(2);
  EXPECT_GT(walkFrom(57), 63);

  enterWith(PointType::PT_Climb, "m_climbPositions: [{x: 16, y: 1, z: 60}, {x: 16, y: 4, z: 61}]");
  EXPECT_LT(walkFrom(57), 60.5f);
}

TEST_F(SceneProps, WhoStandsOnAShipIsCarriedStandingAndWalking) {
  // The point names the boss as its parent node, and that actor appears only after the map is
  // entered, so the prop has to find it late.
  enterWith(PointType::PT_ActorParentPoint, concat("m_parentNode: '", MapStage::kBoss, "'"), "x: 6, y: 6, z: 6");
  SceneActor* ship = map.spawn(MapStage::kBoss, {0, 0, 2});
  map.run(0.5);
  goTo(ship->GetPosition().z - 1);
  ASSERT_TRUE(MapStage::hero()->m_isPendant);
  // Returns how far the hero moved relative to the ship. The ship goes 20 times 0.05, which is 1
  // metre along x, so a hero who stands still must come out near zero.
  const auto sail = [&](Vector3 step) {
    const Vector3 before = MapStage::hero()->GetPosition(), shipBefore = ship->GetPosition();
    for (int frame = 0; frame < 20; ++frame) {
      ship->SetPosition(ship->GetPosition() + Vector3(0.05f, 0, 0));
      MapStage::hero()->moveComponent->AddDeltaPosition(step);
      map.frame();
    }
    return MapStage::hero()->GetPosition() - before - (ship->GetPosition() - shipBefore);
  };
  EXPECT_LT(sail({}).length(), 0.1f);
  // His own steps add up to -1 along z, on top of the ride along x.
  const Vector3 walked = sail({0, 0, -0.05f});
  EXPECT_NEAR(walked.x, 0, 0.1f);
  EXPECT_NEAR(walked.z, -1, 0.1f);
}

TEST_F(SceneProps, EveryKindOfDoorOpensAndShuts) {
  map.enter();
  // Relies on Stop being the last kind and on the kinds being numbered from 0 without gaps.
  for (int kind = 0; kind <= static_cast<int>(SceneDoor::Kind::Stop); ++kind) {
    const auto point = make<ReqMapItem>();
    point->m_pointType = static_cast<int>(PointType::PT_Door);
    // The level of a door point selects its kind.
    point->m_level = kind;
    point->m_pass = 9;
    point->m_position = make<ReqVector3>(16, 1, 62);
    point->m_scale = make<ReqVector3>(5, 1, 1);
    const auto door = make<SceneDoor>(point);
    const auto isBlocked = [] { return MapDatas::CheckColliderArea({16, 1, 62}, {16, 1, 62}); };
    door->Enable();
    EXPECT_TRUE(isBlocked()) << kind;
    door->OpenDoor();
    EXPECT_FALSE(isBlocked()) << kind;
    // Level 0 shuts the door again, so the collider has to return after it was opened.
    door->LevelDoor(0);
    EXPECT_TRUE(isBlocked()) << kind;
    // The next door stands on the same spot; a collider left behind would make it seem blocked
    // even when open.
    door->Disable();
    door->UnLoadRes();
  }
}

}  // namespace
