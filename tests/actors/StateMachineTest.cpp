/*
 * Checks four parts that work without a map: the state machine built by chained calls, the count
 * of controls on an actor, the curve of a jump and the distance between colliders. Each is driven
 * directly with small numbers that can be worked out by hand. Only the state machine test sets up
 * a stage, which collects the notes its actions leave.
 */
#include "actors/states/machines/StateMachine.h"

#include <gmock/gmock.h>

#include "actors/components/ActorStateSnapshot.h"
#include "actors/components/collision/ActorCollider.h"
#include "actors/components/collision/ShapeContact.h"
#include "actors/states/JumpCurve.h"
#include "engine/testing/TestStage.h"

namespace brelm {
namespace {

TEST(FluentStateMachine, TheLastTransitionWinsAndAGlobalOneOverAll) {
  TestStage stage;
  enum class Ball { Resting, Circling, Flying, Gone };
  enum class Signal { Throw, End };
  StateMachine<Ball, Signal> ball;
  const auto noting = [](const char* step) { return [step] { TestStage::note(step); }; };
  // Two targets for one signal: the second replaces the first, so a throw leads to Flying and
  // never to Circling.
  ball.In(Ball::Resting).ExecuteOnExit(noting("leaves")).On(Signal::Throw).GoTo(Ball::Circling).GoTo(Ball::Flying);
  ball.In(Ball::Flying).ExecuteOnEnter(noting("starts")).Execute(noting("flies")).On(Signal::End).GoTo(Ball::Resting);
  // Flying has its own way out for End, to Resting, but the global one takes precedence and leads
  // to Gone.
  ball.AddGlobalTransition(Signal::End, Ball::Gone);
  // The order is Initialize, then Start, then use; a call that comes too early throws.
  EXPECT_THROW(ball.Execute(), InvalidOperation);
  ball.Initialize(Ball::Resting);
  EXPECT_THROW(ball.Fire(Signal::Throw), InvalidOperation);

  ball.Start();
  const Ptr<Object> direction = box(3);
  ball.Fire(Signal::Throw, direction);
  // Flying knows no Throw, so this one is ignored: nothing is left or entered again, and the
  // parameters of the first throw stay.
  ball.Fire(Signal::Throw);
  ball.Execute();
  EXPECT_EQ(TestStage::takeCalls(), "leaves starts flies");
  EXPECT_EQ(ball.CurrentStateEvtParams(), direction);
  ball.Fire(Signal::End, direction);
  EXPECT_EQ(ball.CurrentStateId(), Ball::Gone);
  // The global transition does not hand on the parameter it was fired with.
  EXPECT_FALSE(ball.CurrentStateEvtParams());
  ball.Stop();
  ball.Start();
  // Starting again begins at the initial state, not at the one it was stopped in.
  EXPECT_EQ(ball.CurrentStateId(), Ball::Resting);
}

TEST(ActorStateSnapshot, AControlEndsWithItsLastSource) {
  using enum EActorControllState;
  ActorStateSnapshot controls;
  for (const int source : {7, 7, 9}) controls.AddControll(C_Frozen, source);
  EXPECT_TRUE(controls.CheckInControll(C_BuffUnControl));
  // Source 7 was added twice and is taken away once, so it still holds. Source 8 was never there,
  // and removing it changes nothing.
  for (const int source : {7, 8, 9}) controls.CleanControll(C_Frozen, source);
  EXPECT_TRUE(controls.CheckInControll(C_Frozen, 7));
  EXPECT_FALSE(controls.CheckInControll(C_Frozen, 9));
  controls.CleanControll(C_Frozen, 7);
  // C_None answers true only now that no control is left.
  EXPECT_TRUE(controls.CheckInControll(C_None));
}

TEST(JumpCurve, RisesToItsApexAndEndsOnTheLandingPoint) {
  struct Case {
    Vector3 from, to;
    float apex;
  };
  // The apex is a height in the world, not above the start: from 0 to 3 with apex 5 it rises 2
  // above the landing. In the last case the landing itself is the highest point.
  for (const auto& [from, to, apex] : {Case{{0, 0, 0}, {6, 3, 8}, 5}, Case{{0, 5, 0}, {0, 0, 10}, 6},
                                       Case{{1, 1, 1}, {11, 1, 1}, 3}, Case{{1, 1, 1}, {1, 4, 1}, 4}}) {
    JumpCurve curve;
    curve.Init(from, to, 10);
    float highest = 0;
    Vector3 last = to;
    for (curve.Update(0.002f); !curve.m_jumpEnd; curve.Update(0.002f))
      highest = std::max(highest, (last = curve.m_pos).y);
    EXPECT_NEAR(std::max(highest, curve.m_pos.y), apex, 0.01f);
    // The place before the final step is already near the landing, so the curve does not end with
    // a leap.
    EXPECT_LT((last - to).length(), 0.1f);
  }
}

TEST(ShapeContact, GapAndNormalOfCirclesAndCapsules) {
  const auto circle = [](float x, float z) -> Ptr<ActorColliderBase> {
    const auto shape = make<ActorColliderCircular>();
    shape->Init(VInt(0.5f));
    shape->UpdateData(VInt3(Vector3{x, 0, z}), VInt3::forward);
    return shape;
  };
  const auto capsule = [](float x, float z) -> Ptr<ActorColliderBase> {
    const auto shape = make<ActorColliderCapsule>();
    // Radius 0.5 and a length of 3 with the round ends included, so it reaches 1.5 forward and
    // back from its middle.
    shape->Init(VInt(0.5f), VInt(3), VInt::zero, VInt::zero);
    shape->UpdateData(VInt3(Vector3{x, 0, z}), VInt3::forward);
    return shape;
  };
  struct Case {
    Ptr<ActorColliderBase> mover, other;
    float gap;
    Vector3 normal;
  };
  // The gap is the distance less both extents, and the normal points from the other to the mover.
  // Circles at (3, 4) and the origin are 5 apart, less two radii of 0.5 gives 4, along (0.6, 0.8).
  // At 0.8 apart they overlap, and the gap is -0.2.
  const Case cases[] = {
      {circle(3, 4), circle(0, 0), 4, {0.6f, 0, 0.8f}}, {circle(0.8f, 0), circle(0, 0), -0.2f, {1, 0, 0}},
      {circle(2, 0.5f), capsule(0, 0), 1, {1, 0, 0}},   {circle(0, -3), capsule(0, 0), 1, {0, 0, -1}},
      {capsule(0, 0), circle(2, 0.5f), 1, {-1, 0, 0}},  {capsule(0, 4), capsule(0, 0), 1, {0, 0, 1}}};
  for (const Case& one : cases) {
    const ActorCollisionPair contact = contactOf(*one.mover, *one.other, false);
    EXPECT_NEAR(contact.m_collisionDis.scalar(), one.gap, 0.001f) << &one - cases;
    EXPECT_LT((contact.m_normal.vec3() - one.normal).length(), 0.001f) << &one - cases;
  }
}

}  // namespace
}  // namespace brelm
