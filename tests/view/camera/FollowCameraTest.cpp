#include "actors/GameActorMgrHelper.h"
#include "actors/components/ActorController.h"
#include "actors/equipment/VehicleBase.h"
#include "actors/presentation/ActorMountComponent.h"
#include "actors/states/StateEvents.h"
#include "battle/compete/CompetePlay.h"
#include "battle/display/SceneActorShowCtrlSys.h"
#include "client/Player.h"
#include "combat/damage/state/ActorRageComponent.h"
#include "combat/skills/plays/SpecialPlays.h"
#include "combat/skills/team/CombineSkillMgr.h"
#include "core/settings/LayerConstants.h"
#include "core/time/LockStep.h"
#include "engine/device/DeviceFacts.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/shapes/MeshRenderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/RenderTexture.h"
#include "engine/render/surfaces/Shader.h"
#include "engine/scene/Scene.h"
#include "engine/ui/touch/UiCamera.h"
#include "lua/CacheLuaVariable.h"
#include "map/props/SceneProp.h"
#include "map/props/ScenePropFactory.h"
#include "ui/hud/HeadObjectSys.h"
#include "view/camera/AccelerometerComponent.h"
#include "view/camera/CameraWalls.h"
#include "view/camera/ScreenShotForCamera.h"
#include "view/camera/UICameraRayHitReDirect.h"
#include "view/camera/follow/CameraTarget.h"
#include "view/camera/follow/CameraTuning.h"
#include "view/camera/follow/FightCameraPara.h"
#include "view/camera/follow/LockArea.h"
#include "view/camera/follow/TimedOffset.h"
#include "view/camera/shots/MoveCameraEvent.h"
#include "view/camera/skills/CameraShakeUtil.h"
#include "view/camera/skills/ShakeCamera.h"
#include "view/post/PostEffectsBehaviour.h"
#include "view/quality/QualitySys.h"

namespace brelm {

namespace {

TEST(LockArea, TheGoalPutsATargetOutsideOfItOnItsEdge) {
  const CameraTuning tuning;
  const auto goalFor = [&](float right, float ahead) {
    return LockArea::GoalFor(tuning, {right, 0, ahead}, Vector3::forward);
  };
  for (const auto& [right, ahead] : {std::pair{1.0f, 10.0f}, {0.2f, -0.3f}, {-1.2f, 2.0f}, {0.0f, 0.0f}})
    EXPECT_EQ(goalFor(right, ahead), Vector3::zero) << right << " " << ahead;
  const Vector3 goal = goalFor(3, 10);
  EXPECT_NEAR(Vector3::dot({3, 0, 10}, {goal.z, 0, -goal.x}), 2, 1e-3);
  EXPECT_LT(goalFor(-1.4f, 2).x, 0);
  EXPECT_LT(goalFor(0.1f, -3).z, 0);
}

TEST(TimedOffset, GoesOutAndBackAndTheSameGoalAgainHoldsIt) {
  TimedOffset zoom;
  zoom.Start(0, 0.5f, 2);
  EXPECT_FLOAT_EQ(zoom.Update(0.25f), 1);
  EXPECT_FLOAT_EQ(zoom.Update(0.75f), 2);
  EXPECT_FLOAT_EQ(zoom.Update(1), 1);
  zoom.Start(1, 0.5f, 2);
  EXPECT_FLOAT_EQ(zoom.Update(1.125f), 2);
  zoom.Update(1.75f);
  EXPECT_EQ(zoom.Update(2.5f), 0);
}

TEST(CameraShake, SwingsWeakerEachTimeAndStandsWithTheClock) {
  const auto shake = make<ShakeCamera>(0.35f, 1.0f);
  shake->m_Duraction = 0.1f, shake->m_strengthDesc = 0.5f;
  CameraShakeUtil mixer;
  const auto heightAt = [&](float time) {
    Vector3 offset;
    Rotation roll;
    mixer.UpdateAndGetShakeResult(Vector3::forward, time, offset, roll);
    return offset.y;
  };
  mixer.StartShake(shake, 0);
  EXPECT_NEAR(heightAt(0), 0.33f, 1e-3);
  EXPECT_NEAR(heightAt(0), 0.33f, 1e-3);
  EXPECT_NEAR(heightAt(0.11f), 1, 1e-3);
  EXPECT_NEAR(heightAt(0.22f), -0.5f, 1e-3);
  EXPECT_NEAR(heightAt(0.33f), 0.25f, 1e-3);
  EXPECT_TRUE(mixer.IsEmpty());
}

struct Following : testing::Test, Player {
  void SetUp() override {
    addRows("ResBuildingList", "- {ID: 4, upPos: {x: 10, y: 20, z: 30}, upRot: {x: 10, y: 90, z: 0}}");
    ASSERT_TRUE(start());
    script("Account.PlayAlone() function BattleFieldSys.GetLockTarget() return BattleFieldSys.locked end");
    sitDown();
    // Here the yard has room behind the hero.
    hero()->SetLogicPosition(hero()->GetLogicPosition() + VInt3(Vector3(0, 0, 6)), true);
    useHighAngleView(false);
  }
  void useHighAngleView(bool high) {
    CacheLuaVariable::Shared().m_useHighAngleView = high;
    EventSys::AddEventNow(EEventType::UI_Msg_ResetCamera, box(true));
    run(2);
  }
  static Vector3 fromHero() { return camera().transform()->position() - hero()->GetPosition(); }
  static float distance() { return std::hypot(fromHero().x, fromHero().z); }
  static void buildWall(float behindHero) {
    const auto wall = SceneObject::create("wall");
    wall->setLayer(LayerConstants::Building());
    wall->setTag(CameraWalls::CameraColliderTag);
    wall->transform()->setPosition(hero()->GetPosition() + Vector3::back * (behindHero + 0.5f));
    wall->addComponent<BoxCollider>()->size = {30, 30, 1};
  }
  /// With CAMERA_PICTURES naming a folder, the test leaves what it saw there.
  void look(const std::string& name) {
    if (const char* folder = std::getenv("CAMERA_PICTURES")) picture(concat(folder, "/", name, ".png"));
  }
};

TEST_F(Following, StandsBehindTheHeroAndSwingsIntoHisRun) {
  EXPECT_NEAR(fromHero().z, -8, 0.05);
  EXPECT_NEAR(camera().transform()->eulerAngles().x, 20, 0.5);
  EXPECT_TRUE(seesHero());
  look("open");
  Input::press(Key::D), run(0.8), Input::release(Key::D), run(0.5);
  EXPECT_GT(camera().transform()->forward().x, 0.2f);
  EXPECT_NEAR(distance(), 8, 0.05);
  EXPECT_TRUE(seesHero());

  FollowCamera::SetDistanceSetting(0);
  run(1);
  EXPECT_NEAR(distance(), 5, 0.05);
  EventSys::AddEventNow(EEventType::SetCameraAngle, box(0.0f), box(true));
  frame();
  EXPECT_GT(Vector3::dot(fromHero(), hero()->GetViewForward()), 4.9f);
}

TEST_F(Following, IsPulledInBeforeAWallAndThenSwingsAlongIt) {
  FollowCamera& follow = *FollowCamera::Shared().m_currentTrans->object()->component<FollowCamera>();
  follow.m_enableAvoidWall = false;
  const float wall = hero()->GetPosition().z - 5;
  buildWall(5);
  run(1.5);
  EXPECT_NEAR(fromHero().z, -5, 0.3);
  EXPECT_TRUE(seesHero());
  look("wall");
  follow.m_enableAvoidWall = true;
  run(1);
  EXPECT_LT(distance(), 5.3f) << "the heading that the map has set stays until he moves";
  Input::press(Key::W), run(0.1), Input::release(Key::W), run(3);
  EXPECT_GT(camera().transform()->position().z, wall);
  EXPECT_GT(distance(), 7.5f);
  EXPECT_TRUE(seesHero());
}

TEST_F(Following, KeepsALockedEnemyInView) {
  const SceneActor* enemy = spawn(kSoldier, {6, 0, -3});
  script(concat("BattleFieldSys.locked = classes.GameActorMgr.Instance:GetActorByID(", enemy->m_SerialID, ")"));
  run(2);
  const Vector3 seen = camera().worldToViewport(enemy->GetPosition());
  EXPECT_TRUE(seen.z > 0 && seen.x > 0.5f && seen.x < 0.8f) << seen.x;
  EXPECT_TRUE(seesHero());
}

TEST_F(Following, FallsBackOnTheHeroWhenWhomItFollowedIsGoneAndThePlayerHasChosenABoss) {
  SceneActor* soldier = spawn(kSoldier, {6, 0, 0});
  const SceneActor* boss = spawn(kBoss, {-6, 0, 0});
  run(0.3);
  CameraTarget target;
  target.Follow(soldier);
  ASSERT_TRUE(target.ChooseNextOfNote());
  GameActorMgrHelper::Instance()->Destroy(soldier->m_SerialID, true);
  run(0.1);
  ASSERT_FALSE(target.sceneActor);
  EXPECT_TRUE(target.CheckTarget());
  EXPECT_TRUE(target.sceneActor == hero()) << "without one the camera stands still";
  EXPECT_EQ(target.actor(), boss);
}

TEST_F(Following, KeepsFurtherFromARider) {
  constexpr int kHorse = 301;
  RideSwitchPlay::RideSwitch(hero(), kHorse, {kHorse}, 0, 0, true);
  run(2);
  EXPECT_NEAR(distance(), 10, 0.05);
  EXPECT_TRUE(seesHero());
  EXPECT_EQ(ThirdInputMgr::GetPressKey(ThirdInputMgr::KEYWORD_TYPE::DODGE), "K");
  look("rider");
  buildWall(3);
  run(1);
  EXPECT_LT(distance(), 4);
  EXPECT_GT(camera().worldToViewport(hero()->GetPosition() + Vector3::up * 2).y, 0.1f) << "he rides below the picture";
  look("riderBeforeWall");
  destroy(SceneObject::find("wall"));
  RideSwitchPlay::RideSwitch(hero(), 0, -1);
  run(2);
  EXPECT_NEAR(distance(), 8, 0.05);
}

TEST_F(Following, GlidesAsTheHeroGetsOnAndOffHisHorse) {
  constexpr int kHorse = 301;
  for (const bool high : {false, true}) {
    useHighAngleView(high);
    for (const int horse : {kHorse, 0}) {
      RideSwitchPlay::RideSwitch(hero(), horse, {kHorse}, 0, 0, true);
      float farthest = 0, widest = 0;
      for (int i = 0; i < 30; ++i) {
        const Vector3 place = fromHero();
        const float fieldOfView = camera().fieldOfView;
        frame();
        farthest = std::max(farthest, Vector3::distance(place, fromHero()));
        widest = std::max(widest, std::abs(camera().fieldOfView - fieldOfView));
      }
      EXPECT_EQ(hero()->mountComponent->IsMounting(), horse == kHorse);
      EXPECT_LT(farthest, 0.5f) << high << " " << horse;
      EXPECT_LT(widest, 0.5f) << high << " " << horse;
    }
  }
}

TEST_F(Following, LooksWhereACrossbowOrACatapultPointsAndLeavesTheViewOfACartAlone) {
  struct Ride {
    VehicleType type;
    float vehicleYaw, cameraYaw, distance;
  };
  const float ahead = CameraTuning::Shared().m_moveCenterToCameraDistance;
  const auto effects = camera().object()->component<PostEffectsBehaviour>();
  const int64_t driver = hero()->m_SerialID;
  for (const Ride& ride : {Ride{VehicleType::HuZhanChe, 40, 0, 8}, Ride{VehicleType::NuPao, 30, 30, 6 - ahead},
                           Ride{VehicleType::TouShiChe, -30, -30, 8}}) {
    SCOPED_TRACE(static_cast<int>(ride.type));
    const auto point = make<ReqMapItem>();
    point->m_pointType = static_cast<int>(PointType::PT_Monster);
    point->m_id = kSoldier, point->m_level = 1;
    point->m_position = make<ReqVector3>(hero()->GetPosition() + Vector3(0, 0, 2));
    point->m_rotation = make<ReqVector3>(0, ride.vehicleYaw, 0), point->m_scale = make<ReqVector3>(Vector3::one);
    point->m_canDrive = true;
    point->m_vehicle = static_cast<int>(ride.type);
    point->m_controller = static_cast<int>(DriverType::Player);
    SceneActor* vehicle = GameActorMgrHelper::Instance()->InitNewMonster(point);
    ASSERT_TRUE(runUntil([&] { return vehicle->m_isInView(); }));
    const auto drive = [&](const char* isDriving) {
      script(concat("local actors = classes.GameActorMgr.Instance classes.WrapSys.SetActorDrive(actors:GetActorByID(",
                    driver, "), actors:GetActorByID(", vehicle->m_SerialID, "), ", isDriving, ")"));
      run(3);
    };

    drive("true");
    const Vector3 way = camera().transform()->position() - vehicle->GetPosition();
    EXPECT_NEAR(deltaAngle(ride.cameraYaw, camera().transform()->eulerAngles().y), 0, 1);
    EXPECT_NEAR(std::hypot(way.x, way.z), ride.distance, 0.05);
    EXPECT_EQ(effects->enabled(), ride.type == VehicleType::HuZhanChe) << "the others have a camera of their own";

    drive("false");
    EXPECT_NEAR(distance(), 8, 0.05);
    EXPECT_NEAR(camera().transform()->eulerAngles().x, 20, 0.5);
    EXPECT_TRUE(seesHero() && effects->enabled());
    GameActorMgrHelper::Instance()->Destroy(vehicle->m_SerialID, true);
  }
}

TEST_F(Following, TaggedSceneryShowsThroughWhileItHidesTheHero) {
  const auto stone = make<Material>(Shader::find("trvn/CharactorStandardRoughness"));
  stone->setMainTexture(Texture::black());
  const auto build = [&](const char* tag) {
    const auto wall = SceneObject::create("wall");
    wall->setTag(tag);
    wall->transform()->setPosition(hero()->GetPosition() + Vector3::back * 3);
    wall->addComponent<BoxCollider>()->size = {2, 10, 1};
    const auto renderer = SceneObject::create("mesh", wall->transform())->addComponent<MeshRenderer>();
    renderer->setSharedMaterial(stone);
    return renderer;
  };
  const auto gate = build("alphahide"), wall = build("Untagged");
  run(5 * kFrame);
  EXPECT_EQ(gate->sharedMaterial()->shader()->name(), "Morva2/LightMapBumpSpecAlphaHide");
  EXPECT_EQ(gate->sharedMaterial()->getTexture("_MainTex1"), Texture::black());
  EXPECT_EQ(wall->sharedMaterial()->shader()->name(), "trvn/CharactorStandardRoughness");

  run(10 * kFrame);
  gate->transform()->parent()->setPosition(hero()->GetPosition() + Vector3::right * 5);
  run(5 * kFrame);
  EXPECT_EQ(gate->sharedMaterial()->shader(), stone->shader());
}

TEST_F(Following, WhatHidesARiderOrHisHorseShowsThroughAndWhatIsLowerDoesNot) {
  const auto build = [&](float height) {
    const auto beam = SceneObject::create("beam");
    beam->setTag("alphahide");
    beam->transform()->setPosition(hero()->GetPosition() + Vector3(0, height, -1));
    beam->addComponent<BoxCollider>()->size = {4, 0.6f, 0.4f};
    const auto renderer = beam->addComponent<MeshRenderer>();
    renderer->setSharedMaterial(make<Material>(Shader::find("trvn/CharactorStandardRoughness")));
    renderer->sharedMaterial()->setMainTexture(Texture::black());
    return renderer;
  };
  const Ptr<MeshRenderer> roof = build(2.7f), wall = build(1.4f), fence = build(0.3f);
  const auto seenThrough = [&] {
    run(5 * kFrame);
    std::string names;
    for (const auto& [name, beam] : {std::pair("roof ", roof), {"wall ", wall}, {"fence ", fence}}) {
      if (beam->sharedMaterial()->shader()->name() == "Morva2/LightMapBumpSpecAlphaHide") names += name;
    }
    return names;
  };
  EXPECT_EQ(seenThrough(), "wall ");
  RideSwitchPlay::RideSwitch(hero(), 301, {301}, 0, 0, true);
  run(2);
  EXPECT_EQ(seenThrough(), "roof wall ");
}

TEST_F(Following, TheNamesAreDrawnAfterTheSceneWhereverThatIsDrawn) {
  const Camera& names = *FollowCamera::Shared().m_Camera3D;
  const auto expectNamesOverScene = [&] {
    run(0.2);
    EXPECT_EQ(names.target, camera().target);
    EXPECT_EQ(names.depthTarget, camera().depthTarget);
    EXPECT_EQ(names.fieldOfView, camera().fieldOfView);
    EXPECT_EQ(names.depth, camera().depth + 1);
    EXPECT_EQ(names.cullingMask, Layers::mask({"3DName"}));
    EXPECT_TRUE(names.clearMode == Camera::ClearMode::Nothing && !names.hdr);
  };
  script("W = classes.WrapSys eye = classes.SceneObject.find('Main Camera') W.SetNeedSceneRT(eye.transform, true)");
  ASSERT_TRUE(camera().target);
  expectNamesOverScene();
  // Without its effects the scene goes to the screen, and its textures go back to the pool.
  script("W.EnableCameraPostEffects(W.GetCameraInChildren(eye.transform), false)");
  ASSERT_FALSE(camera().target);
  expectNamesOverScene();
  script("W.EnableCameraPostEffects(W.GetCameraInChildren(eye.transform), true)");
  expectNamesOverScene();

  script("W.BrelmTools_GetOrAddComponent(eye, 'UICameraRayHitReDirect')");
  const Vector2 size = camera().object()->component<UICameraRayHitReDirect>()->m_renderTargetSize;
  EXPECT_TRUE(size.x == DeviceFacts::current().screenWidth && size.y == DeviceFacts::current().screenHeight);
}

TEST_F(Following, TheRadiusThatAClashAskedForDoesNotOutlastIt) {
  EventSys::AddEventNow(EEventType::InputCameraMoveAngle, box(Vector3(90, 5, 0)));
  run(5);
  EXPECT_GT(camera().transform()->forward().x, 0.9f);
  EXPECT_NEAR(distance(), 8, 0.05);
}

TEST_F(Following, IsAsHighAfterAClashWhoseHorseHasGone) {
  useHighAngleView(true);
  const float height = fromHero().y;
  SceneActor* boss = spawn(kBoss, {0, 0, 3});
  for (SceneActor* actor : {boss, static_cast<SceneActor*>(hero())}) actor->TryChangeState(CompeteEvent::Default());
  CompetePlay::Instance()->StartCompete(hero(), boss);
  EventSys::AddEventNow(EEventType::UI_Msg_rideSwithFinish, box(false));
  run(1);
  CompetePlay::Instance()->ForceEndCompete();
  run(5);
  EXPECT_NEAR(fromHero().y, height, 0.05);
}

TEST_F(Following, LendsTheCameraToThePeerlessAndGetsItBack) {
  const auto ends = Heard::of(EEventType::MoveCameraEnd);
  spawn(kSoldier, {-1, 0, 2});
  hero()->RageComponent->SetValue(VInt(100));
  hit(Key::L);
  run(0.25);
  EXPECT_GT(Vector3::dot(fromHero(), hero()->GetViewForward()), 2) << "it looks him in the face";
  EXPECT_TRUE(seesHero());
  look("shot");
  ASSERT_TRUE(runUntil(isCameraHome, 4));
  EXPECT_EQ(unbox<std::string>(ends->first.back()), "over");
  EXPECT_TRUE(seesHero());
}

TEST_F(Following, StaysWithTheHeroWhenAChiefFallsForWhomThereIsNoShot) {
  SceneActor* boss = spawn(kBoss, {0, 0, 2});
  SceneActorShowCtrlSys::Instance()->HandleEliteMonsterDeadCameraEffect(hero(), "zhansha_camera_anim_1", boss);
  for (int i = 0; i < 5; ++i, frame()) EXPECT_TRUE(isCameraHome()) << i;
}

TEST_F(Following, DoesNotGoThroughAHeroWhoFacesItInTheCombinedSkill) {
  EventSys::AddEventNow(EEventType::SetCameraAngle, box(0.0f), box(true));
  CombineSkillMgr::Instance()->FillCombineValue();
  hit(Key::O);
  float nearest = distance();
  for (int i = 0; i < 90; ++i, frame()) nearest = std::min(nearest, distance());
  EXPECT_GT(nearest, 6);
}

TEST_F(Following, OnALockstepMapAShotIsNotCutByTheTimerOfTheOneBefore) {
  const auto shoot = [](const char* name) {
    LockStep::Current().isOn = true;
    EventSys::AddEventNow(EEventType::MoveCamera, box(name),
                          make<MoveCameraEvent::CameraMoveParams>(false, true, true, false));
    LockStep::Current().isOn = false;
  };
  shoot("face");
  run(0.5);
  shoot("over");
  run(0.6);
  EXPECT_FALSE(isCameraHome());
  run(0.6);
  EXPECT_TRUE(isCameraHome());
}

TEST_F(Following, AShotDoesNotBringBackWhatTheQualityHasTakenFromTheCamera) {
  for (const QualityLevel level : {QualityLevel::High, QualityLevel::Low, QualityLevel::High}) {
    const auto expectDetails = [level](const char* when) {
      EXPECT_EQ((camera().cullingMask >> LayerConstants::Detail() & 1) != 0, level == QualityLevel::High) << when;
    };
    QualitySys::SetQuality(QualityType::SceneQuality, level);
    QualitySys::Instance()->UpdateMainCameraSetting();
    EventSys::AddEventNow(EEventType::MoveCamera, box("over"),
                          make<MoveCameraEvent::CameraMoveParams>(false, true, true, false));
    run(3);
    ASSERT_TRUE(isCameraHome());
    expectDetails("after a shot");
    enter();
    expectDetails("on the next map");
  }
}

TEST_F(Following, GoesToATalkAndComesBackWhenTheScriptsEndIt) {
  constexpr int kElder = 204;
  SceneActor* npc = spawn(kElder, {0, 0, 3});
  const Ptr<Transform> point = SceneObject::create("talk")->transform();
  point->setPosition(npc->GetPosition() + Vector3(0, 1.5f, -2));
  const uint32_t layers = camera().cullingMask;
  FollowCamera::Shared().m_currentTrans->object()->component<FollowCamera>()->SetCameraPos(point, kElder, npc, false, 0,
                                                                                           3);
  run(0.2);
  EXPECT_EQ(camera().transform()->position(), point->position());
  EXPECT_FALSE(camera().cullingMask >> LayerConstants::Player() & 1);
  const auto isBlurred = [] { return PostEffectsBehaviour::GetActivePostEffects()->profile->depthOfField->isEnabled; };
  EXPECT_TRUE(isBlurred());
  // It may lead to a map that has no such effects.
  QualitySys::SetQuality(QualityType::SceneQuality, QualityLevel::Low);
  FollowCamera::Shared().m_isNpcShow = false;
  run(0.2);
  EXPECT_TRUE(isCameraHome() && seesHero());
  EXPECT_EQ(camera().cullingMask, layers);
  EXPECT_FALSE(isBlurred());
}

TEST_F(Following, ATalkThatPassesToAnotherLeavesNobodyInIt) {
  constexpr int kElder = 204;
  const Vector3 place = FollowCamera::Shared().m_currentTrans->position();
  List<SceneActor*> talkers;
  List<Ptr<Transform>> homes;
  for (const bool isStoryTask : {false, true, false}) {
    SceneActor* npc = talkers.emplace_back(spawn(kElder, {2.0f * static_cast<float>(talkers.count()) - 2, 0, 3}));
    homes.add(npc->gameObject()->transform()->parent());
    const Ptr<Transform> point = SceneObject::create("talk")->transform();
    point->setPosition(npc->GetPosition() + Vector3(0, 1.5f, -2));
    FollowCamera::Shared().m_currentTrans->object()->component<FollowCamera>()->SetCameraPos(point, kElder, npc,
                                                                                             isStoryTask, 0, 3);
    run(0.6);
    EXPECT_LT(Vector3::distance(camera().transform()->position(), point->position()), 0.1f);
    for (int i = 0; i < talkers.count(); ++i)
      EXPECT_EQ(talkers[i]->gameObject()->transform()->parent() != homes[i], talkers[i] == npc) << i;
  }
  FollowCamera::Shared().m_isNpcShow = false;
  run(0.2);
  EXPECT_TRUE(isCameraHome() && seesHero());
  EXPECT_LT(Vector3::distance(FollowCamera::Shared().m_currentTrans->position(), place), 0.1f);
}

TEST_F(Following, AShotThatBeginsAsATalkOrTheStrategyMapEndsLeadsBackToTheHero) {
  constexpr int kElder = 204;
  const auto shoot = [] {
    EventSys::AddEventNow(EEventType::MoveCamera, box("over"),
                          make<MoveCameraEvent::CameraMoveParams>(false, true, true, false));
  };
  const float fieldOfView = camera().fieldOfView;
  const auto expectHomeAfterShot = [&](const char* what) {
    SCOPED_TRACE(what);
    run(0.1);
    EXPECT_FALSE(isCameraHome()) << "the shot keeps the camera";
    run(3);
    EXPECT_TRUE(isCameraHome() && seesHero());
    EXPECT_NEAR(camera().fieldOfView, fieldOfView, 0.1);
  };
  SceneActor* npc = spawn(kElder, {0, 0, 3});
  const Ptr<Transform> point = SceneObject::create("talk")->transform();
  for (const bool beginsInTalk : {true, false}) {
    point->setPosition(npc->GetPosition() + Vector3(0, 1.5f, -2));
    FollowCamera::Shared().m_currentTrans->object()->component<FollowCamera>()->SetCameraPos(point, kElder, npc, false,
                                                                                             0, 3);
    run(0.2);
    if (beginsInTalk) shoot(), run(0.1);
    FollowCamera::Shared().m_isNpcShow = false;
    if (!beginsInTalk) shoot();
    expectHomeAfterShot(beginsInTalk ? "during the talk" : "with its end");
  }
}

TEST_F(Following, WhatAShowHasTakenComesBackWithTheNextMapAlsoInTheSameScene) {
  constexpr int kElder = 204;
  const auto cameras = [] {
    return std::ranges::count_if(SceneObject::findComponents<Camera>(true),
                                 [](const auto& one) { return one->object()->name() == "Main Camera"; });
  };
  const auto buildingUp = [](EEventType event) { EventSys::AddEventNow(event, box("4")); };
  const std::pair<const char*, std::function<void()>> shows[] = {
      {"a building", [&] { buildingUp(EEventType::UI_Msg_BuildingUpCameraStart), run(0.7); }},
      {"a building that is being left",
       [&] {
         buildingUp(EEventType::UI_Msg_BuildingUpCameraStart), run(0.7);
         buildingUp(EEventType::UI_Msg_BuildingUpCameraEnd), run(0.1);
       }},
      {"a talk", [&] {
         const Ptr<SceneObject> point = SceneObject::create("talk");
         SceneSet::keep(point);
         FollowCamera::Shared().m_currentTrans->object()->component<FollowCamera>()->SetCameraPos(
             point->transform(), kElder, spawn(kElder, {0, 0, 3}), false, 0, 3);
         run(0.2);
       }}};
  for (const auto& [name, begin] : shows) {
    for (const char* next : {"Yard", "Arena", "Yard"}) {
      SCOPED_TRACE(concat(name, ", then ", next));
      begin();
      script(concat("require('Maps').byId[9].file = '", next, "'"));
      enter();
      run(1);
      EXPECT_EQ(cameras(), 1);
      EXPECT_EQ(Camera::main(), FollowCamera::Shared().m_Camera);
      EXPECT_FALSE(FollowCamera::Shared().m_Camera3D->object()->component<UiCamera>()) << "that of names takes touches";
      EXPECT_TRUE(isCameraHome());
      EXPECT_TRUE(HeadObjectSys::Instance()->m_nameRoot()->object()->isActive());
    }
  }
}

TEST_F(Following, GoesOnWhenTheSandTableDoesNotLetThePlayerIn) {
  EventSys::AddEventNow(EEventType::Scenario_EnterOrExit, box("true"), box("1"));
  EXPECT_THAT(TestStage::takeErrors(), testing::Contains(testing::HasSubstr("ScenarioManager::OnEnter")));
  EXPECT_TRUE(FollowCamera::Shared().m_currentTrans->object()->component<FollowCamera>()->enabled());
}

TEST_F(Following, RidesAPlatformAndKeepsItsViewWhenTheHeroStepsOnAndOff) {
  const Ptr<Transform> platform = SceneObject::create("platform")->transform();
  platform->setPosition(hero()->GetPosition() + Vector3::right);
  platform->setEulerAngles({0, 70, 0});
  const Ptr<Transform> model = hero()->gameObject()->transform(), ground = model->parent();
  const Vector3 before = fromHero();
  for (const bool isOnBoard : {true, false}) {
    model->setParent(isOnBoard ? platform : ground);
    FollowCamera::Shared().m_currentTrans->setParent(isOnBoard ? platform : nullptr);
    hero()->m_isPendant = isOnBoard;
    run(0.3);
    EXPECT_LT(Vector3::distance(fromHero(), before), 0.1f) << isOnBoard;
    EXPECT_TRUE(seesHero());
  }
}

TEST_F(Following, GoesToABuildingAndGivesTheControlsBackAfterwards) {
  const auto done = Heard::of(EEventType::UI_Msg_BuildingUpCameraDone);
  EventSys::AddEventNow(EEventType::UI_Msg_BuildingUpCameraStart, box("4"));
  run(0.7);
  EXPECT_LT(Vector3::distance(camera().transform()->position(), {10, 20, 30}), 0.01f);
  EXPECT_NEAR(camera().transform()->eulerAngles().y, 90, 0.1);
  EventSys::AddEventNow(EEventType::UI_Msg_BuildingUpCameraEnd, box(4));
  run(0.2);
  EXPECT_FALSE(isCameraHome());
  run(0.6);
  EXPECT_EQ(done->first.count(), 1);
  EXPECT_TRUE(isCameraHome() && seesHero());
}

TEST_F(Following, AZoneShowsItsEffectOnTheLensWhileTheHeroIsInIt) {
  const Ptr<SceneObject> rain = SceneObject::create("rain", camera().transform());
  rain->setActive(false);
  const Vector3 start = hero()->GetPosition();
  List<Ptr<SceneProp>> zones;
  for (const float ahead : {3.0f, 4.5f}) {
    const auto point = make<ReqMapItem>();
    point->m_pointType = static_cast<int>(PointType::PT_RANGE_CAMERAEFFECT);
    point->m_position = make<ReqVector3>(start + Vector3(0, 1, ahead));
    point->m_rotation = make<ReqVector3>(Vector3::zero), point->m_scale = make<ReqVector3>(Vector3::one);
    point->m_range_cameraEffect = "rain";
    point->m_range_cameraEffect_size = make<ReqVector3>(4, 4, 2);
    zones.add(ScenePropFactory::GetSceneProp(point));
    zones.back()->Init();
  }
  run(0.5);
  EXPECT_FALSE(rain->isActive());
  Input::press(Key::W);
  EXPECT_TRUE(runUntil([&] { return rain->isActive(); }, 2));
  EXPECT_TRUE(runUntil([&] { return !rain->isActive(); }, 2));
  EXPECT_GT(hero()->GetPosition().z - start.z, 5) << "it has rained in both";
  Input::release(Key::W);
  for (const Ptr<SceneProp>& zone : zones) zone->UnLoadRes();
}

TEST_F(Following, ATiltedDeviceTurnsAnObjectWithinItsLimitsToBothSides) {
  const Ptr<SceneObject> shown = SceneObject::create("shown");
  shown->addComponent<AccelerometerComponent>();
  for (const auto& [rate, yaw] : {std::pair{0.0f, 0.0f}, {2.0f, -5.0f}, {-2.0f, 5.0f}}) {
    Input::sensors().rotationRateUnbiased = {0, rate, 0};
    run(1);
    EXPECT_NEAR(deltaAngle(0, shown->transform()->eulerAngles().y), yaw, 0.05);
  }
}

TEST_F(Following, AFixedCameraInAnArenaFramesItsPointUntilItIsToldToFollow) {
  script("MapManager.GetAllMapTypeList().ARENA = {MapManager.GetCurrentMapType()}");
  CacheLuaVariable::ForgetMapTypes();
  enter();
  ASSERT_TRUE(CacheLuaVariable::GetMapTypeState(MapKind::ARENA));
  FollowCamera& follow = *FollowCamera::Shared().m_currentTrans->object()->component<FollowCamera>();
  const auto fixed = make<FightCameraPara>();
  fixed->m_isFixPos = true, fixed->m_targetPos = hero()->GetPosition() + Vector3(5, 0, 0),
  fixed->m_forward = Vector3::right;
  follow.SetFixCamera(true);
  follow.SetFightCameraParamData(fixed);
  EventSys::AddEventNow(EEventType::HeroInst, hero());
  EventSys::AddEventNow(EEventType::UI_Msg_ResetCamera, box(true));
  run(0.5);
  EXPECT_NEAR(camera().worldToViewport(fixed->m_targetPos).x, 0.5, 0.01);
  EXPECT_GT(camera().transform()->forward().x, 0.9f);
  EventSys::AddEventNow(EEventType::SetFixPosCamera, box(false));
  run(0.5);
  EXPECT_GT(camera().transform()->forward().z, 0.7f);
  EXPECT_TRUE(seesHero());
}

TEST_F(Following, AColourCorrectionFadesToItsValuesAndSwitchesItselfOff) {
  const auto& settings = camera().object()->component<PostEffectsBehaviour>()->profile->colorAdjust->settings;
  EventSys::AddEventNow(EEventType::ScreenCorrectEffect, box(List<float>{1.2f, 1, 1, 0.5f, 1}));
  run(0.3);
  EXPECT_NEAR(settings.brightness, 1.12f, 1e-3);
  EXPECT_TRUE(settings.setColorCorrect);
  run(0.3);
  EXPECT_EQ(settings.brightness, 1.2f);
  EXPECT_FALSE(settings.setColorCorrect);
}

TEST_F(Following, AScreenshotReplacesALongerFile) {
  const std::string path = writable + "/shot.png";
  FileStore::write(path, std::string(500'000, 'x'));
  bool isTaken = false;
  ScreenShotForCamera::CaptureScreen(64, 32, path, [&](const std::string&, const Ptr<Texture>&) { isTaken = true; });
  ASSERT_TRUE(runUntil([&] { return isTaken; }, 1));
  EXPECT_THAT(FileStore::read(path), testing::EndsWith("IEND\xAE\x42\x60\x82"));
}

}  // namespace

}  // namespace brelm
