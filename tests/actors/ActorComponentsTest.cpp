/*
 * Plays short scenes with soldiers, a wind and a follower, and measures where they end up or what
 * state they reach. The ActorComponents tests share a stage that SetUp enters, place actors on it
 * and let time run. The follower test needs no actors and steps two bare scene objects on a stage
 * of its own. Most expectations are distances with a tolerance, since movement advances frame by
 * frame.
 */
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/ActorController.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/components/movement/FollowComponent.h"
#include "actors/data/CreatureData.h"
#include "actors/registry/RegistryStage.h"
#include "actors/states/ActorStateType.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"

namespace brelm {
namespace {

struct ActorComponents : RegistryStage {
  void SetUp() override { enter(); }
};

TEST_F(ActorComponents, ABrokenGuardRestsAndMustRefillBeforeItIsRaisedAgain) {
  SceneActor* soldier = spawn(kSoldier, {0, 0, 2});
  // Until it has been given the time that passed while it loaded.
  run(1);
  // With 30 of 100 given back a second, three tenths are reached one second after the refill
  // begins.
  soldier->GetCreatureData()->SetMaxBlockValue(100);
  soldier->GetCreatureData()->SetRestoreBlockValue(30);
  soldier->GetCreatureData()->SetBlockValue(0);
  soldier->attributeComponent->RefreshSucBlock(true);
  // Asks for the guard at each poll, so runUntil finds the first moment at which the request is
  // granted.
  const auto guards = [&] {
    soldier->m_ActorController->CastBlock(VInt3::zero, true);
    return soldier->StateType == ActorStateType::Block;
  };
  // Two seconds of rest, and one to come to three tenths.
  EXPECT_FALSE(runUntil(guards, 2.8));
  // The first wait ends at 2.8 seconds and this one at 3.3, so the guard has to come up around the
  // third second.
  EXPECT_TRUE(runUntil(guards, 0.5));
}

TEST_F(ActorComponents, BodiesThatStandInEachOtherArePushedApart) {
  SceneActor* one = spawn(kSoldier, {0, 0, 4});
  SceneActor* other = spawn(kSoldier, {0.1f, 0, 4});
  run(1.5);
  // Both are soldiers, so twice the radius of one is the distance at which they just touch; 5 cm
  // are allowed for.
  EXPECT_GT(other->GetPosition().x - one->GetPosition().x, 2 * one->moveComponent->radius().scalar() - 0.05f);
}

TEST_F(ActorComponents, WhoIsPutElsewhereAtOnceHasPushedNobody) {
  enter();
  SceneActor *first = create(kSoldier, {0, 0, 3}), *second = create(kSoldier, {0, 0, 3});
  // Without AI they do not walk off by themselves, and a shift of the first one points to a push.
  for (SceneActor* soldier : {first, second}) soldier->SetAIEnable(false);
  const Vector3 place = first->GetPosition();
  // Moved before a frame has run since both were created on the same spot, so the overlap must
  // leave no trace.
  second->SetLogicPosition(second->GetLogicPosition() + VInt3(3.f, 0.f, 0.f), true);
  run(1);
  EXPECT_LT((first->GetPosition() - place).length(), 0.01f);
}

TEST_F(ActorComponents, AWindPushesUntilItIsOutOfSight) {
  SceneActor* soldier = spawn(kSoldier, {0, 0, 2});
  SceneActor* wind = create(kWind, {0, 0, 2});
  ASSERT_TRUE(waitForModel(wind));
  const auto drift = [&] {
    const Vector3 from = soldier->GetPosition();
    run(1);
    // Only the part of the way along the wind's own direction counts; a drift to the side adds
    // nothing.
    return Vector3::dot(soldier->GetPosition() - from, wind->GetViewForward());
  };
  EXPECT_GT(drift(), 0.02f);
  wind->NotifyOutSight();
  EXPECT_LT(drift(), 0.01f) << "but for the push that was under way";
}

TEST(FollowComponent, WaitsWalksAndJumpsEvenWithoutSpeed) {
  TestStage stage;
  const auto leader = SceneObject::create("leader"), pet = SceneObject::create("pet");
  // The pet is not put back between calls: it stands at 0, then near 5, and the last call starts
  // from there.
  const auto distanceAfter = [&](float leaderAt, float speed) {
    FollowComponent::AddFollowComponent(pet, leader, speed, 1, Vector3::zero, 3, 1, 20, nullptr, nullptr);
    leader->transform()->setPosition({leaderAt, 0, 0});
    stage.frames(100);
    return leaderAt - pet->transform()->position().x;
  };
  // The leader is 2 away and the pet has not moved.
  EXPECT_EQ(distanceAfter(2, 5), 2);
  EXPECT_NEAR(distanceAfter(6, 5), 1, 0.11f);
  // At speed 0 it cannot walk, yet it ends 3 behind, at about 97.
  EXPECT_NEAR(distanceAfter(100, 0), 3, 0.001f);
}

}  // namespace
}  // namespace brelm
