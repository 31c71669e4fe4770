/*
 * Each test parks a vehicle before the hero, seats him in it and steers or fires through the
 * actor's own handlers. A vehicle is an ordinary monster whose map point says it can be driven, so
 * its model lacks the nodes that the crossbow and the catapult look for, and the tests add them.
 * Shots are observed as events, whose keys a counter strings together.
 */
#include "actors/containers/ActorViewSightContainer.h"
#include "actors/equipment/Vehicles.h"
#include "actors/registry/RegistryStage.h"
#include "combat/damage/specials/ActorDriveComponent.h"
#include "core/events/EventSys.h"
#include "engine/render/Camera.h"
#include "schema/enums/EEventType.h"

using namespace brelm;

namespace {

struct VehiclesTest : RegistryStage {
  /// Any monster will do: its point of the map makes it a vehicle.
  SceneActor* park(VehicleType type) {
    // Entering comes first because the point is placed relative to the hero. The AI is switched
    // off so that the monster remains parked.
    enter();
    actors().EnableAI = false;
    const auto point = pointOf(kSoldier, {0, 0, 2});
    point->m_canDrive = true;
    point->m_vehicle = static_cast<int>(type);
    point->m_controller = static_cast<int>(DriverType::Player);
    point->m_showControlTipDis = 5;
    SceneActor* actor = helper().InitNewMonster(point);
    if (!waitForModel(actor)) giveUp("the vehicle's model");
    return actor;
  }
  /// Gives the model the nodes of that path, and the vehicle its model once more.
  static void addNodes(SceneActor* actor, const std::string& path) {
    // The vehicle lets go of the model before the nodes are added and is set up again afterwards,
    // since it looks for its nodes when it is set up.
    actor->driveComponent->m_vehicle->Release();
    Ptr<Transform> node = actor->gameObject()->transform();
    for (const std::string& name : splitText(path, "/")) {
      // Nodes that exist are reused. Two paths with the same beginning therefore give one branch
      // that forks, as the catapult's anim_node and main_node do.
      const Ptr<Transform> known = node->find(name);
      node = known ? known : SceneObject::create(name, node)->transform();
    }
    actor->driveComponent->m_vehicle->Init(actor);
  }
};

// Collects the keys of the attack events in their order. It signs up when it is made, and the test
// has to sign it off with RemoveHander.
struct ShotCounter : Object {
  ShotCounter() { EventSys::AddHandler(EEventType::UI_Msg_Attack, bind(this, &ShotCounter::Count)); }
  void Count(const Ptr<Object>&, const Ptr<Object>& key) { keys += toText(key); }
  std::string keys;
};

TEST_F(VehiclesTest, ACartThatHasBeenOutOfSightIsTheHeroWhileDrivenAndTurnsBeforeItGoes) {
  SceneActor* cart = park(VehicleType::HuZhanChe);
  // The model is thrown away and fetched again while the actor lives on, so driving has to work
  // with the second model.
  cart->NotifyOutSight();
  ActorViewSightContainer::DestroyOnlyGameObject(cart);
  cart->NotifyInSight();
  ASSERT_TRUE(waitForModel(cart));
  // A weak pointer, since entering the map again destroys the driver.
  const LifePtr<CardActor> driver = hero();
  ActorDriveComponent::SetActorDrive(*driver, *cart, true);
  EXPECT_TRUE(cart->m_isHero());

  const Vector3 start = cart->GetPosition();
  // One call for one frame: the cart turns by steps, and its angle depends on the number of
  // frames.
  const auto steerEast = [&](int frames) {
    for (int i = 0; i < frames; ++i) cart->HandleVehicleMove({1, 0}, VInt3::right), frame();
  };
  // After 10 frames it is still turning towards 90 degrees and has not moved along x. The 45
  // frames that follow complete the turn and let it drive.
  steerEast(10);
  EXPECT_THAT(cart->GetViewEulerAngelY(), testing::AllOf(testing::Gt(20), testing::Lt(85)));
  EXPECT_NEAR(cart->GetPosition().x, start.x, 0.01f);
  steerEast(45);
  EXPECT_NEAR(cart->GetViewEulerAngelY(), 90, 1);
  EXPECT_GT(cart->GetPosition().x, start.x + 0.3f);

  // The map ends with the driver aboard.
  enter();
  EXPECT_FALSE(driver);
}

TEST_F(VehiclesTest, ACrossbowTurnsOnlySidewaysAndShootsWhenItHasPower) {
  SceneActor* actor = park(VehicleType::NuPao);
  addNodes(actor, "Root_node/dipan/bone_00/camera_node/FireCamera");
  const auto crossbow = as<VehicleNuPao>(actor->driveComponent->m_vehicle);
  ActorDriveComponent::SetActorDrive(*hero(), *actor, true);
  ASSERT_TRUE(crossbow->m_FireCamera);
  EXPECT_TRUE(crossbow->m_FireCamera->isActive());

  // The larger part of the stick's direction decides. In (0.5, 1) that is forward, and the angle
  // remains 0. In (1, 0.5) it is sideways, and one call turns the crossbow by about 2 degrees.
  actor->HandleVehicleMove({0.5f, 1}, {});
  EXPECT_EQ(actor->GetVehicleEulerAngleY(), 0);
  actor->HandleVehicleMove({1, 0.5f}, {});
  EXPECT_NEAR(actor->GetVehicleEulerAngleY(), 2, 0.1f);

  const auto shots = make<ShotCounter>();
  run(0.6);
  // With a power of 15 the first A brings no event, but B does. After another 0.6 A shoots too,
  // hence BA and not ABA.
  crossbow->m_currPower = 15;
  actor->HandleVehicleFire("A");
  actor->HandleVehicleFire("B");
  run(0.6);
  actor->HandleVehicleFire("A");
  EXPECT_EQ(shots->keys, "BA");
  EventSys::RemoveHander(shots.get());

  // The model goes to somebody else.
  helper().Destroy(actor->m_SerialID, true);
  // The vehicle object is still held here, so it must have dropped its pointers into a model that
  // others may now use. The hero who sat in it is unharmed.
  EXPECT_FALSE(crossbow->m_FireCamera || crossbow->m_cameraNodeTrans);
  EXPECT_TRUE(hero());
}

TEST_F(VehiclesTest, ACatapultAimsWithinItsReachAndReloadsBetweenThrows) {
  SceneActor* actor = park(VehicleType::TouShiChe);
  addNodes(actor, "Root_node/Bone_toushiqi_zongdipan/camera_node/anim_node");
  addNodes(actor, "Root_node/Bone_toushiqi_zongdipan/camera_node/main_node/FireCamera");
  const auto catapult = as<VehicleTouShiChe>(actor->driveComponent->m_vehicle);
  ActorDriveComponent::SetActorDrive(*hero(), *actor, true);
  // How far the aim lies before the catapult along z: 30 at first and 80 at most.
  const auto reach = [&] { return (catapult->m_aimPoint() - actor->GetLogicPosition()).z.scalar(); };
  EXPECT_NEAR(reach(), 30, 1);
  // Far more steps than needed, to show that the aim stops at the limit.
  for (int i = 0; i < 100; ++i) actor->HandleVehicleMove({0, 1}, {});
  EXPECT_NEAR(reach(), 80, 1);

  const auto shots = make<ShotCounter>();
  // The camera hangs from anim_node during the throw and is back under main_node 2 later.
  const auto holder = [&] { return catapult->m_FireCamera->transform()->parent()->object()->name(); };
  actor->HandleVehicleFire("A");
  EXPECT_EQ(holder(), "anim_node");
  run(2);
  EXPECT_EQ(holder(), "main_node");
  // B comes 2 after the first throw and brings no event. The next A comes 5.2 after it and does,
  // hence AA.
  actor->HandleVehicleFire("B");
  run(3.2);
  actor->HandleVehicleFire("A");
  EXPECT_EQ(shots->keys, "AA");
  EventSys::RemoveHander(shots.get());
}

}  // namespace
