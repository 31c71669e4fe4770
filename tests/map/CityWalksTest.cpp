/*
 * Walks the hero through whole maps and checks what a player would see and reach: the camera,
 * mounts, touches and talks. stand() puts the hero at a known place with the camera behind him,
 * and the tests then send events or press keys and let the client run. Most waits are for
 * conditions with a limit; fixed times are used where a movement has to settle or its progress is
 * measured.
 */
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/animation/ActorAnimationComponent.h"
#include "client/Player.h"
#include "combat/skills/plays/SpecialPlays.h"
#include "engine/physics/PhysicsQuery.h"
#include "engine/ui/touch/UiCamera.h"
#include "lua/CacheLuaVariable.h"
#include "map/paths/SceneNavRequest.h"
#include "map/props/ScenePropComponent.h"
#include "view/camera/effects/CameraEffect.h"

using namespace brelm;

namespace {

struct CityWalks : testing::Test, Player {
  static constexpr int kElder = 204, kHorse = 301;

  /// A ride in the city is told to the server, and here is none.
  void TearDown() override { EXPECT_THAT(TestStage::takeErrors(), testing::Each(testing::HasSubstr("PROXY_AUTH"))); }

  void enterCity() {
    enter(kCity);
    // No arrival counts below the window that waits for the server.
    script("function UIManager.CS_CheckTopWindowIsMain() return true end");
    // The elder appears some time after the map, so nothing that uses him may run before he exists
    // and is in view.
    if (!runUntil([] { return elder() && elder()->m_isInView(); }, 5)) giveUp("the elder's coming");
  }
  static SceneActor* elder() { return CacheLuaVariable::Shared().m_propComponent->GetSceneTableData(kElder); }
  /// The camera behind him.
  void stand(const Vector3& place, const Vector3& facing) {
    // The place and the facing come first and get a moment to take effect, because the camera is
    // then reset behind the hero as he stands. The longer run lets the camera arrive.
    hero()->moveComponent->OnActorTransfer(VInt3(place));
    hero()->moveComponent->SetForword(facing);
    run(0.1);
    EventSys::AddEventNow(EEventType::UI_Msg_ResetCamera, box(true));
    run(0.8);
  }
};

TEST_F(CityWalks, WhatStandsBetweenShowsTheHeroAndLeavesTheCameraWhereItIs) {
  struct Place {
    int map;
    const char* what;
    Vector3 hero;
  };
  enter();
  // Without an opponent and his server.
  script("local maps = require('Maps').byId; maps[3], maps[9].file = maps[9], 'Arena'");
  for (const auto& [map, what, place] : {Place{kCity, "tree", {6, 1, 38}},
                                         {kCity, "house", {6, 1, 44}},
                                         {kDungeon, "fort wall", {10, 1, 2}},
                                         {kArena, "ring wall", {20, 1, 2}}}) {
    SCOPED_TRACE(what);
    enter(map);
    // Switched off anew on each map, after entering it, so that all distances are measured with
    // the same kind of view.
    CacheLuaVariable::Shared().m_useHighAngleView = false;
    // Takes the camera's distance at a first place as the measure for the second one, where
    // something stands in between.
    stand({24, 1, 18}, Vector3::forward);
    const float distance = Vector3::distance(camera().transform()->position(), hero()->GetPosition());
    stand(place, Vector3::forward);
    const Vector3 eye = camera().transform()->position(), chest = hero()->GetPosition() + Vector3::up;
    // Had the camera been pulled in front of the obstacle, the distance would have shrunk by more
    // than this tolerance.
    EXPECT_NEAR(Vector3::distance(eye, hero()->GetPosition()), distance, 0.3f);
    // The line asks one layer alone, so a hit means that the obstacle between eye and chest is on
    // TransparentFX; its tag is checked after that.
    const PhysicsHit between = PhysicsQuery::line(eye, chest, {Layers::mask({"TransparentFX"})});
    ASSERT_TRUE(between.collider);
    EXPECT_EQ(between.collider->object()->tag(), CameraEffect::OccluderTag);
  }
}

TEST_F(CityWalks, WhoIsPutOffHisHorseAtTheTerraceRunsOnToWhereHeWasGoing) {
  enterCity();
  stand({24, 1, 24}, Vector3::forward);
  RideSwitchPlay::RideSwitch(hero(), kHorse, {kHorse}, 0, 0, true);
  run(2);
  ASSERT_TRUE(hero()->viewComponent->m_isOnMount());
  const auto arrive = [](bool success) { TestStage::note(success ? "there" : "given up"); };
  // The goal lies 15 units ahead of the start, from z 24 to z 39, and the way there has to take
  // him off the horse before he arrives.
  const auto way =
      SceneNavRequest::CreateSceneNavRequest(24, 1.9f, 39, nullptr, arrive, 1, SceneNavType::Manual, EMoveType::Run);
  EventSys::AddEventNow(EEventType::NavGotoPos, way);
  ASSERT_TRUE(runUntil([] { return !hero()->viewComponent->m_isOnMount(); }, 5));
  run(0.2);
  // Looked at shortly after the dismount, to show that he goes on running and does not stop first.
  EXPECT_TRUE(hero()->viewComponent->m_animationComponent->IsInRunAni(EMoveType::Run));
  run(3);
  // Exactly one note: the callback ran once and with success, so the dismount did not end the
  // request.
  EXPECT_EQ(TestStage::takeCalls(), "there");
}

TEST_F(CityWalks, WhoGetsOffHisHorseAsHeIsSteeredRunsOn) {
  sitDown(kCity);
  RideSwitchPlay::RideSwitch(hero(), kHorse, {kHorse}, 0, 0, true);
  run(2);
  // The key stays down across the dismount; releasing it before would leave nothing to run on
  // with.
  Input::press(Key::W), run(0.3);
  RideSwitchPlay::RideSwitch(hero(), 0, -1);
  const Vector3 place = hero()->GetPosition();
  run(0.5), Input::release(Key::W);
  // Measured from where he got off: more than 2 units in half a second means that he kept moving
  // on foot.
  EXPECT_GT(Vector3::distance(hero()->GetPosition(), place), 2);
}

TEST_F(CityWalks, AFingerReachesTheElderBehindHousesAndBesideLamps) {
  enterCity();
  for (const Vector3& place : {Vector3(42, 1, 17), {31, 1, 37}}) {
    // Past the hero, who would be in the way himself.
    stand(place, Rotation::angleAxis(15, Vector3::up) * (elder()->GetPosition() - place).normalized());
    // Aims one unit above the elder's position, at his body and not at the ground by his feet.
    const Vector3 chest = camera().worldToScreen(elder()->GetPosition() + Vector3::up);
    // The touch must find the elder himself, and not a house or lamp along the way.
    EXPECT_EQ(UiCamera::hit(chest.xy()).object, elder()->gameObject()) << place.x << " " << place.z;
  }
}

TEST_F(CityWalks, TheElderFacesTheCameraFromWhereverOneComesToTalk) {
  enterCity();
  for (const Vector3& place : {Vector3(27, 1, 30), {24, 1, 20}, {32, 1, 25}}) {
    stand(place, Vector3::forward);
    EventSys::AddEventNow(EEventType::ClickNpc, box(kElder), box(3));
    // The camera leaving its home shows that the talk has begun; the angle is measured after that.
    ASSERT_TRUE(runUntil([] { return !isCameraHome(); }, 5));
    // Checked soon after the talk begins and again 3 seconds later, so a camera or an elder that
    // turns away afterwards is noticed too.
    for (const double seconds : {0.3, 3.0}) {
      run(seconds);
      // Two directions that face each other have a product of -1; below -0.7 they are within about
      // 45 degrees of that.
      EXPECT_LT(Vector3::dot(camera().transform()->forward(), elder()->GetViewForward()), -0.7f)
          << place.x << " " << place.z << " after " << seconds;
    }
    // Ends the talk and leaves a second for the camera before the next place is tried.
    script("UIManager.Close 'NPCTalkUIWindow'");
    run(1);
  }
}

}  // namespace
