/*
 * Checks effects that are placed for a while and effects that fly to an actor, mainly how each of
 * them ends. Both kinds run on frames: the fixture's frame() moves the scene clock, then the
 * systems, then the flights. The notes "recycled" and "over" show which end was reached and in
 * what order. The last test uses a started client and its real pool instead, where an instance may
 * already have a new owner when an old effect runs out.
 */
#include "view/effects/LooseEffects.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "actors/creation/CreateActorParam.h"
#include "actors/kinds/NPCActor.h"
#include "client/ClientStage.h"
#include "core/settings/LayerConstants.h"
#include "core/systems/SystemManager.h"
#include "core/time/TimerSys.h"
#include "engine/scene/Clock.h"
#include "engine/scene/Transform.h"
#include "engine/testing/TestStage.h"
#include "resources/ResourceMgr.h"

using namespace brelm;

namespace {

// Stands in for a pooled instance: giving it back only leaves a note, so the object can still be
// looked at afterwards.
struct Instance : InstanceObject {
  Instance() { m_GameObject = SceneObject::create("fx"); }
  void Recycle() override { TestStage::note("recycled"); }
};
/// Without a display side an actor stands where its parameters say.
Ptr<SceneActor> actorAt(const Vector3& position) {
  const auto actor = make<NPCActor>();
  const auto param = make<CreateActorParam>();
  param->m_position = position;
  actor->UpdateData(param);
  return actor;
}

struct EffectsTest : testing::Test {
  // Called only so that the timer system exists before the first frame updates the systems.
  EffectsTest() { TimerSys::Instance(); }
  // Time has to advance first, or timers and flights would still see the clock of the previous
  // frame.
  void frame(double seconds) {
    stage.frame(seconds);
    SystemManager::Instance()->OnUpdate();
    BrelmTools::MoveUpdate();
  }
  /// Frames until the flight has ended.
  int fly(double seconds) {
    int frames = 0;
    // The condition takes the notes before each frame, so the result is the number of frames up to
    // the first note, and that note is used up. The limit of 100 ends the loop if a flight never
    // does.
    for (; frames < 100 && TestStage::takeCalls().empty(); ++frames) frame(seconds);
    return frames;
  }

  TestStage stage;
  const Delegate<void()> over = [] { TestStage::note("over"); };
  const Ptr<Instance> fx = make<Instance>();
  const Ptr<SceneActor> actor = actorAt({4, 0, 0});
};

TEST_F(EffectsTest, AnEffectBelongsToItsParentAndGoesAfterItsTime) {
  const Ptr<SceneObject> parent = SceneObject::create("parent");
  parent->transform()->setPosition({1, 0, 0});
  parent->setLayer(7);
  const auto failing = [](const Ptr<SceneObject>&) { throw InvalidArgument("it cannot be made ready"); };
  // The position counts from the parent, (1, 0, 0) + (0, 2, 0), and the layer is the parent's. An
  // error in initCallback is logged and does not keep the timer from starting.
  BrelmTools::PlaceFx(fx, {.time = 1,
                           .parent = parent->transform(),
                           .position = {0, 2, 0},
                           .initCallback = failing,
                           .callback = over});
  EXPECT_EQ(TestStage::takeErrors().size(), 1u) << "and it goes all the same";
  EXPECT_EQ(fx->m_GameObject->transform()->position(), Vector3(1, 2, 0));
  EXPECT_EQ(fx->m_GameObject->layer(), 7);
  // 0.9 seconds are short of the full second, 1.1 are past it. The instance goes back before the
  // callback runs.
  frame(0.9);
  EXPECT_EQ(TestStage::takeCalls(), "");
  frame(0.2);
  EXPECT_EQ(TestStage::takeCalls(), "recycled over");
}

TEST_F(EffectsTest, AnEffectThatNeedsItsParentGoesBackWithoutIt) {
  Layers::load("6 Fx\n");
  const Ptr<SceneObject> parent = SceneObject::create("parent");
  const Ptr<Transform> place = parent->transform();
  destroyNow(parent);
  // The transform belongs to a destroyed object. The first placement insists on it and is refused,
  // and its callback is never heard; the second can do without and takes the layer "Fx" instead of
  // a parent's.
  BrelmTools::PlaceFx(fx, {.time = 1, .parent = place, .needsParent = true, .callback = over});
  BrelmTools::PlaceFx(fx, {.time = 1, .parent = place, .position = {0, 2, 0}, .belongsToParent = false});
  EXPECT_EQ(fx->m_GameObject->layer(), 6);
  frame(2);
  EXPECT_EQ(TestStage::takeCalls(), "recycled");
}

TEST_F(EffectsTest, AFlightReachesTheActor) {
  BrelmTools::StartFlight(fx->m_GameObject, {0, 1, 0}, actor.get(), over);
  EXPECT_EQ(fly(0.05), 14) << "twice as fast at first, then until half a unit is left";
  // The flight is forgotten once it has arrived, so further frames do not call back again.
  frame(1);
  EXPECT_EQ(TestStage::takeCalls(), "");
}

TEST_F(EffectsTest, AFlightEndsWhateverHappens) {
  BrelmTools::StartFlight(fx->m_GameObject, {0, 1, 0}, actor.get(), over);
  frame(0.1);
  destroyNow(fx->m_GameObject);
  EXPECT_EQ(fly(0.1), 1) << "the scene took the effect away";

  // Scene time now stands still, so only real time can end the flight. Six frames of 0.5 make
  // exactly three seconds; the seventh is the first beyond.
  Clock::setTimeScale(0);
  BrelmTools::StartFlight(make<Instance>()->m_GameObject, {0, 1, 0}, actor.get(), over);
  EXPECT_EQ(fly(0.5), 7) << "after three seconds of real time";

  BrelmTools::StartFlight(make<Instance>()->m_GameObject, {0, 1, 0}, actor.get(), over);
  actor->endLife();
  EXPECT_EQ(fly(0.5), 1) << "the actor went back to its pool";
}

TEST_F(EffectsTest, AFailingEndCallbackIsCalledOnce) {
  // It starts at the actor's own x and is over with the first update. The second update shows that
  // the flight was removed although its callback threw.
  BrelmTools::StartFlight(fx->m_GameObject, {4, 1, 0}, actor.get(), [] { throw InvalidOperation("no room"); });
  BrelmTools::MoveUpdate();
  BrelmTools::MoveUpdate();
  EXPECT_EQ(TestStage::takeErrors(), std::vector<std::string>{"InvalidOperation: no room"});
}

TEST_F(EffectsTest, RandomTextCallsBackAfterItsFrames) {
  Routine routine = BrelmTools::RandomText(nullptr, {}, 2, 0, over);
  // Stepped by hand, without a stage. The callback runs within the fourth step, the same one that
  // reports the end.
  for (int i = 0; i < 3; ++i) EXPECT_TRUE(routine.step());
  EXPECT_EQ(TestStage::takeCalls(), "");
  EXPECT_FALSE(routine.step());
  EXPECT_EQ(TestStage::takeCalls(), "over");
}

TEST(PooledEffects, GoBackWhenTheirParentIsGoneAndWhenTheirFlightIsOver) {
  ClientStage client;
  // Everything below needs the running client, so a failed start ends the test here.
  ASSERT_TRUE(client.start());
  const auto spark = [] { return ResourceMgr::CreateInstance(RessType::RT_SkillItem, "fx_spark"); };
  const Ptr<InstanceObject> orphan = spark(), flying = spark();
  BrelmTools::PlaceFx(orphan, {.time = 1, .needsParent = true});
  EXPECT_EQ(orphan->m_eState, InstanceObject::State::Recycled);

  const Ptr<SceneActor> actor = actorAt({4, 0, 0});
  BrelmTools::StartFlight(flying->m_GameObject, {0, 1, 0}, actor.get(), [] {});
  EXPECT_EQ(flying->m_eState, InstanceObject::State::Instantiated);
  // 20 * 0.05 is a full second, longer than the flight of 14 such frames over the same distance
  // measured above.
  for (int frame = 0; frame < 20; ++frame) client.stage.frame(0.05);
  EXPECT_EQ(flying->m_eState, InstanceObject::State::Recycled);

  // Both are given back early, and somebody else has them when their time is over.
  const Ptr<InstanceObject> timed = spark(), second = spark();
  BrelmTools::PlaceFx(timed, {.time = 0.5f});
  BrelmTools::StartFlight(second->m_GameObject, {0, 1, 0}, actor.get(), [] {});
  for (const auto& loan : {timed, second}) loan->Recycle();
  // The pool hands out the same two instances again, so the effects above still point at objects
  // that now have new owners.
  for (const auto& loan : {spark(), spark()}) EXPECT_TRUE(loan == timed || loan == second);
  for (int frame = 0; frame < 20; ++frame) client.stage.frame(0.05);
  // Neither the expired timer nor the finished flight may give back a loan that is no longer its
  // own.
  for (const auto& loan : {timed, second}) EXPECT_EQ(loan->m_eState, InstanceObject::State::Instantiated);
}

}  // namespace
