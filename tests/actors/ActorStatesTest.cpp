/*
 * Sends state events, skills and guard requests to the hero and to monsters on a map stage, lets
 * frames pass, and checks the resulting state, place, facing and reported events. The fixture
 * enters the map and notes where the hero stands; places in the tests are built from that point.
 * The helpers at the top build filled events, so that a test can send one in a single expression.
 * Several tests go through more than one action and wait for the actor to be idle in between,
 * because the state he is in decides which event is accepted.
 */
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/ActorComponentEvents.h"
#include "actors/components/ActorController.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/data/MonsterData.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/ActorMountComponent.h"
#include "actors/presentation/animation/ActorAnimationComponent.h"
#include "actors/presentation/animation/AnimationContext.h"
#include "actors/states/BlockState.h"
#include "actors/states/MoveState.h"
#include "actors/states/StateEvents.h"
#include "actors/states/machines/ActorStateMachineComponent.h"
#include "actors/states/machines/BaseStateMachine.h"
#include "ai/ActorBehaviorTools.h"
#include "client/MapStage.h"
#include "core/events/EventSys.h"
#include "map/MapDatas.h"
#include "map/props/climbing/SceneClimbPoint.h"

namespace brelm {
namespace {

using Type = ActorStateType;

// Makes the event, lets the callback fill it by reference and returns it by value, so a test can
// keep the result as a constant.
template <class Event, class Fill>
Event eventWith(Fill fill) {
  Event event;
  fill(event);
  return event;
}

// Sent once, it keeps the actor running over the following frames until something else is asked of
// him.
MoveEvent runTowards(const VInt3& direction) {
  return eventWith<MoveEvent>([&](auto& move) { move.m_MoveDir = direction, move.m_keepMoving = true; });
}

// The effect is always number 1, so a test lifts the control again with CleanControll(kind, 1). A
// source is given where the actor is to be knocked away from somebody.
UnControlEvent controlBy(EActorControllState kind, SceneActor* source = nullptr) {
  return eventWith<UnControlEvent>([&](auto& control) {
    control.m_uncontrolType = kind;
    control.m_effectID = 1;
    control.m_isfirstEnter = true;
    control.m_sourceActor = source;
  });
}

// The stop distance is small, so that the run ends at its last point; a test that wants to stop
// earlier overwrites it.
NavEvent navigationAlong(const List<VInt3>& path) {
  return eventWith<NavEvent>([&](auto& nav) {
    nav.m_IsMutiPos = true;
    nav.m_desPosList = path;
    nav.m_stopDis = VInt(0.01f);
  });
}

// Callers give the rungs as places in the world, so the item itself stays at zero without a turn.
// The list may be empty.
Ptr<SceneClimbPoint> ladder(const List<Vector3>& rungs) {
  const auto item = make<ReqMapItem>();
  item->m_position = make<ReqVector3>(Vector3::zero);
  item->m_rotation = make<ReqVector3>(Vector3::zero);
  for (const Vector3& rung : rungs) item->m_climbPositions.add(make<ReqVector3>(rung));
  return make<SceneClimbPoint>(item);
}

struct ActorStates : testing::Test {
  // The cards are set before the map is entered, and home is taken before anything moves the hero.
  // If the start fails, the assertion keeps the test body from running.
  void SetUp() override {
    ASSERT_TRUE(map.start());
    // With one card, so that no other comes in when it falls.
    map.script("PlayTeamMgr.cards = {101}; Account.PlayAlone()");
    map.enter();
    hero = map.hero();
    home = hero->GetPosition();
  }
  // This also holds for an actor who never left Idle, so the event before it must have taken
  // effect for the wait to mean something.
  bool comesToRest(SceneActor* actor, double seconds = 6) {
    return map.runUntil([&] { return actor->StateType == Type::Idle; }, seconds);
  }
  Vector3 fromHome() const { return hero->GetPosition() - home; }
  /// The soldier strikes until the hero reels.
  void hitHero(SceneActor* soldier) {
    // The strike is repeated at each poll, as a single one may miss its moment. A failed assertion
    // leaves only this helper, not the test that called it.
    ASSERT_TRUE(map.runUntil([&] { return soldier->CastSkill("1"), hero->StateType == Type::Damage; }, 5));
  }

  // Gives a soldier who has just begun to roll. Since it returns a value it cannot use a fatal
  // assertion, and a failure is only recorded.
  SceneActor* rollingSoldier() {
    SceneActor* soldier = map.spawn(MapStage::kSoldier, {0, 0, 1.5f});
    // Enough health to outlast the hero's blow. The maximum goes first, so that the current value
    // does not exceed it.
    soldier->GetCreatureData()->SetMaxHP(100000);
    soldier->GetCreatureData()->SetCurrentHP(100000);
    hero->CastSkill("B");
    // Rolling is refused in the ordinary states, as the table of guards shows for the hero, so it
    // is asked for until the blow has brought the soldier into a state that allows it.
    EXPECT_TRUE(map.runUntil(
        [&] { return soldier->m_ActorController->CastRollUp(VInt3::right), soldier->StateType == Type::RollUp; }, 4));
    return soldier;
  }

  MapStage map;
  CardActor* hero = nullptr;
  Vector3 home;
};

// ---- Guards

TEST_F(ActorStates, GuardsBetweenAllStates) {
  SceneActor* soldier = map.spawn(MapStage::kSoldier, {0, 0, 1.5f});
  const auto climb = eventWith<ClimbEvent>([&](auto& event) { event.m_curClimb = ladder({home, home + Vector3::up}); });
  const auto jump = eventWith<JumpEvent>([&](auto& event) { event.m_jumpEndPos = home; });
  const auto stun = controlBy(EActorControllState::C_Dizziness);
  const auto move = runTowards(VInt3::right);
  const IdleEvent idle;
  const DeadEvent death;
  const BlockEvent block;
  const RollUpEvent roll;
  const VictoryEvent victory;
  const FailEvent fail;
  const CompeteEvent clash;
  // This order is the order of the columns in every expected row; an event added or moved here
  // shifts them all.
  const IStateEvent* events[] = {&idle, &move, &block, &stun, &roll, &jump, &climb, &victory, &fail, &clash, &death};

  BaseStateMachine& machine = *hero->ActiveStateMachine();
  // Asks the active state about each event in turn and writes x for yes and a dot for no. It
  // relies on the question leaving the state as it is, or later columns would belong to another
  // state.
  const auto accepted = [&] {
    std::string row;
    for (const IStateEvent* event : events) {
      row += machine.GetActiveState()->TryTransitState(machine.GetState(event->GetStateType()), *event) ? 'x' : '.';
    }
    return row;
  };
  // Enters the state directly, without asking the guard, so that states which Idle refuses, such
  // as RollUp, get their row too.
  const auto acceptedIn = [&](const IStateEvent& event) {
    machine.GotoState(machine.GetActiveState(), machine.GetState(event.GetStateType()), event);
    const std::string row = accepted();
    // The stun leaves a control in the snapshot; it has to go before the next row, but only after
    // this one has been read.
    hero->attributeComponent->m_actorStateSnapshot = {};
    machine.GotoState(machine.GetActiveState(), nullptr, idle);
    return row;
  };
  // Idle, Move, Block, UnControl, RollUp, Jump, Climb, Victory, Fail, Compete, Dead
  hitHero(soldier);
  // Read by column: UnControl, Jump, Climb, Victory and Fail may interrupt the hit, while Idle,
  // Move, Block, RollUp, Compete and Dead may not.
  EXPECT_EQ(accepted(), "...x.xxxx..") << "in a hit that does not launch";
  ASSERT_TRUE(comesToRest(hero));
  hero->CastSkill("A");
  ASSERT_TRUE(map.runUntil([&] { return hero->StateType == Type::Skill; }, 1));
  // Unlike the hit, a skill gives way to Block, Compete and Dead as well, but still not to Idle,
  // Move or RollUp.
  EXPECT_EQ(accepted(), "..xx.xxxxxx") << "in a skill";
  ASSERT_TRUE(comesToRest(hero));

  // The fifth column, RollUp, is refused in every row, and the tenth, Compete, is accepted in
  // every row. A roll and a clash give way to Compete alone.
  const std::pair<const IStateEvent*, const char*> table[] = {
      {&idle, "xxxx.xxxxxx"},  {&move, "xxxx.xxxxxx"},   {&block, "xx.x.xxxxxx"}, {&stun, "...x.xxxxxx"},
      {&roll, ".........x."},  {&jump, ".....x...x."},   {&climb, "......x..x."}, {&fail, "x........x."},
      {&clash, ".........x."}, {&victory, "xxxx.xxxxxx"}};
  for (const auto& [event, row] : table) EXPECT_EQ(acceptedIn(*event), row) << "in state " << event->GetStateType();
  // Death comes last because it needs health at zero, which would otherwise hold for the rows
  // after it.
  hero->GetCreatureData()->SetCurrentHP(0);
  EXPECT_EQ(acceptedIn(death), ".....xx.x..");
}

// ---- Moving

TEST_F(ActorStates, ARunGoesAtTheActorsSpeedAndEndsAtAWall) {
  hero->TryChangeState(runTowards(VInt3::right));
  map.run(0.5);
  // Speed is a distance per second, so half a second covers half of it.
  EXPECT_NEAR(fromHome().x, hero->attributeComponent->GetCurrentMoveSpeed().scalar() / 2, 0.3f);
  // Running to the right is a turn of 90 degrees from forward.
  EXPECT_NEAR(hero->GetViewEulerAngelY(), 90, 0.1f);
  map.run(3);
  // The middle of the court's eastern wall is at 30, and it is a metre thick.
  EXPECT_NEAR(hero->GetPosition().x + hero->moveComponent->radius().scalar(), 29.5f, 0.01f);
  // A zero direction is how the controller is told to stop.
  hero->m_ActorController->Move(VInt3::zero);
  EXPECT_TRUE(comesToRest(hero, 0.2));
}

TEST_F(ActorStates, ARunBendsAroundABody) {
  // Almost, but not exactly, in his way: 3 ahead and a tenth to the side.
  SceneActor* boss = map.spawn(MapStage::kBoss, {0.1f, 0, 3});
  hero->TryChangeState(runTowards(VInt3::forward));
  float nearest = 10;
  EXPECT_TRUE(map.runUntil(
      [&] {
        // Sampled at each poll, starting from 10, which is more than the 3 between them at first.
        // The wait ends once he is 5 ahead and so past the boss.
        nearest = std::min(nearest, (hero->GetPosition() - boss->GetPosition()).length());
        return fromHome().z > 5;
      },
      5));
  // His middle never came inside the boss's radius.
  EXPECT_GT(nearest, boss->moveComponent->radius().scalar());
}

TEST_F(ActorStates, ANavigationPassesItsPointsAndItsBonusDoesNotPileUp) {
  List<bool> outcomes;
  EventSys::AddHandler(EEventType::CGG_CHECK_NAV_SUCCESSFUL,
                       [&](auto& success, auto&) { outcomes.add(unbox<bool>(success)); });
  // The way has a corner: 3 to the right, then 3 forward.
  NavEvent nav = navigationAlong({VInt3(home + Vector3{3, 0, 0}), VInt3(home + Vector3{3, 0, 3})});
  nav.m_speedAdd = VInt(0.5f);
  const auto speedAfterSending = [&] {
    hero->TryChangeState(nav);
    map.frame();
    return hero->attributeComponent->GetCurrentMoveSpeed();
  };
  const VInt first = speedAfterSending();
  // The second event replaces the first while its bonus is in force; if bonuses added up, this
  // speed would be higher by another half.
  EXPECT_EQ(speedAfterSending(), first);
  EXPECT_TRUE(map.runUntil([&] { return fromHome().x > 2.9f; }, 2));
  // When he is nearly at the first point he has hardly gone forward, so he did not cut the corner.
  EXPECT_LT(fromHome().z, 0.3f);
  ASSERT_TRUE(comesToRest(hero));
  EXPECT_LT((fromHome() - Vector3{3, 0, 3}).length(), 0.11f);

  hero->TryChangeState(navigationAlong({VInt3(home)}));
  hero->TryChangeState(runTowards(VInt3::right));
  // The arrival gives true, and the run that breaks off the way home gives false. Sending the
  // first navigation twice adds no outcome.
  EXPECT_THAT(outcomes, testing::ElementsAre(true, false));
}

TEST_F(ActorStates, AStraightWalkGoesAllTheWayAlsoAfterOneThatStoppedFarOff) {
  const Vector3 goal = home + Vector3{0, 0, 6};
  NavEvent nav = navigationAlong({VInt3(goal)});
  // He halts about 4 short of a goal that is 6 away. Were this distance still in force for the
  // next walk, he would stay there and miss the 1.2 allowed below.
  nav.m_stopDis = 4;
  hero->TryChangeState(nav);
  ASSERT_TRUE(comesToRest(hero));
  ActorBehaviorTools::MoveToPos(hero, VInt3(goal), EMoveType::Run);
  ASSERT_TRUE(comesToRest(hero));
  EXPECT_LT((hero->GetPosition() - goal).length(), 1.2f);
}

TEST_F(ActorStates, AJumpLandsAndOneThatIsBrokenOffComesDown) {
  int landedJump = 0;
  EventSys::AddHandler(EEventType::JumpOver, [&](auto& id, auto&) { landedJump = unbox<int>(id); });
  // Measured from the height he started at, and high enough that he is clearly off the ground.
  const auto isAloft = [&] { return fromHome().y > 1.5f; };
  JumpEvent::SendJumpEvent(hero, home + Vector3{0, 0, 6}, 4, 0);
  EXPECT_TRUE(map.runUntil(isAloft, 2));
  ASSERT_TRUE(comesToRest(hero));
  EXPECT_LT((fromHome() - Vector3{0, 0, 6}).length(), 0.1f);
  EXPECT_EQ(landedJump, 4);

  JumpEvent::SendJumpEvent(hero, home, 5, 0);
  ASSERT_TRUE(map.runUntil(isAloft, 2));
  // Leaving and entering again breaks off the jump in mid-air.
  hero->ActorEnter(false);
  hero->ActorEnter(true);
  hero->TryChangeState(runTowards(VInt3::right));
  map.run(0.5);
  EXPECT_NEAR(fromHome().y, 0, 0.1f);
  // Jump 5 never landed, so the number reported is still that of the first jump.
  EXPECT_EQ(landedJump, 4);
}

TEST_F(ActorStates, WhoHasJumpedToTheSideStandsAsHeHasLanded) {
  JumpEvent::SendJumpEvent(hero, home + Vector3{5, 0, 0}, 4, 0);
  ASSERT_TRUE(comesToRest(hero));
  // Taken on landing and compared after half a second in Idle, which must not turn him to another
  // side.
  const float landed = hero->GetViewEulerAngelY();
  map.run(0.5);
  EXPECT_EQ(hero->GetViewEulerAngelY(), landed);
}

TEST_F(ActorStates, AJumpEndsThoughOneFramePassesOverItsLanding) {
  JumpEvent::SendJumpEvent(hero, home + Vector3{0, 0, 6}, 4, 0);
  // Twelve frames of 0.32 seconds make 3.84 seconds. At such a step the moment of landing can fall
  // between two frames, and the jump has to end all the same.
  for (int frame = 0; frame < 12; ++frame) map.stage.frame(0.32);
  EXPECT_EQ(hero->StateType, Type::Idle);
}

TEST_F(ActorStates, AJumpEndsWhateverElseAnimatesItsTakeOff) {
  ActorAnimationComponent& animation = *hero->viewComponent->m_animationComponent;
  // First the animation is paused before a jump over 6, then the idle animation replaces the
  // take-off of a jump on the spot. The end of the jump may depend on neither.
  for (const bool isPaused : {true, false}) {
    if (isPaused) animation.PauseAnimation();
    JumpEvent::SendJumpEvent(hero, home + Vector3{0, 0, isPaused ? 6.f : 0.f}, 4, 0);
    if (!isPaused) animation.PlayIdle();
    EXPECT_TRUE(comesToRest(hero)) << isPaused;
  }
}

TEST_F(ActorStates, AMountThatIsStillLoadingDoesNotCarryWhoHasJumpedOrDied) {
  ActorRideMountEvent ride;
  ride.m_mountID = 301;
  hero->RideMountHandle(ride);
  // Only while the model is loading does the test mean anything, so this is asserted before the
  // jump and again before the death.
  ASSERT_TRUE(hero->mountComponent->bLoadingMountModel());
  JumpEvent::SendJumpEvent(hero, home + Vector3{0, 0, 6}, 4, 0);
  ASSERT_TRUE(comesToRest(hero));
  EXPECT_FALSE(hero->mountComponent->IsMounting());

  hero->RideMountHandle(ride);
  ASSERT_TRUE(hero->mountComponent->bLoadingMountModel());
  hero->GetCreatureData()->SetCurrentHP(0);
  map.run(2);
  EXPECT_EQ(hero->StateType, Type::Dead);
  EXPECT_FALSE(hero->mountComponent->IsMounting());
}

TEST_F(ActorStates, AClimbEndsWhateverItsPath) {
  int climbs = 0;
  EventSys::AddHandler(EEventType::ClimeOver, [&](auto&, auto&) { ++climbs; });
  const auto at = [&](float y, float z) { return home + Vector3{0, y, z}; };
  // He is not put back between climbs, so each begins where the last one ended. With several rungs
  // he goes to the end farther from him: from 0 to 2, from 2 to 4, from 4 to 1. A single rung, or
  // none, leaves him at 1.
  const std::pair<List<Vector3>, float> paths[] = {{{at(0, 0), at(1, 0.5f), at(2, 1), at(2.2f, 2)}, 2},
                                                   {{at(1, 4), at(0, 2)}, 4},
                                                   {{at(-0.2f, 1), at(0, 3), at(1, 4)}, 1},
                                                   {{at(0, 5)}, 1},
                                                   {{}, 1}};
  for (const auto& [rungs, endZ] : paths) {
    const auto point = ladder(rungs);
    ClimbEvent::SendClimbEvent(hero, point);
    EXPECT_EQ(hero->StateType, Type::Climb);
    ASSERT_TRUE(comesToRest(hero)) << rungs.count();
    EXPECT_NEAR(fromHome().z, endZ, 0.6f);
    // The point must be released again, even when there was nothing to climb.
    EXPECT_FALSE(point->m_start);
  }
  // Five climbs are sent and all come to rest, but only three of them are reported as over.
  EXPECT_EQ(climbs, 3);
}

// ---- Fighting

TEST_F(ActorStates, AGuardLetGoDuringAStaggerComesDownAfterIt) {
  // He faces the hero.
  SceneActor* soldier = map.spawn(MapStage::kSoldier, {0, 0, 3});
  soldier->GetCreatureData()->SetMaxBlockValue(100);
  soldier->GetCreatureData()->SetBlockValue(100);
  // The direction is one of the world. He looks back at the hero, so the world's right is his
  // left, and the guard walks left while x grows.
  soldier->m_ActorController->CastBlock(VInt3::right, true);
  map.run(0.3);
  // The cast throws if he is not guarding. The reference is read again after the stagger, so it
  // counts on the state object staying the same.
  const auto& guard = dynamic_cast<BlockState&>(*soldier->ActiveState());
  EXPECT_EQ(guard.m_blockState, EBlockState::WalkLeft);
  EXPECT_GT(soldier->GetPosition().x, home.x + 0.1f);

  // A block event with a hard time is a blow against the raised guard, here with a stagger of 0.45
  // seconds.
  soldier->TryChangeState(eventWith<BlockEvent>([](auto& hit) { hit.m_hardTime = VInt(0.45f); }));
  map.frame();
  soldier->m_ActorController->CastBlock(VInt3::zero, false);
  soldier->TryChangeState(runTowards(VInt3::right));
  map.run(0.3);
  // A frame and 0.3 seconds have passed, less than the 0.45, so neither letting go nor the wish to
  // run has ended the stagger.
  EXPECT_EQ(guard.m_blockState, EBlockState::Hard);
  // The blow has pushed him away from the hero, who stands at the smaller z.
  EXPECT_GT(soldier->GetPosition().z, home.z + 3.1f);
  // What is left of the stagger, about 0.15 seconds, fits into this wait.
  EXPECT_TRUE(comesToRest(soldier, 0.3));
}

TEST_F(ActorStates, AStunKnocksAwayAndTheStateLastsUntilTheLastControlIsOver) {
  using enum EActorControllState;
  SceneActor* soldier = map.spawn(MapStage::kSoldier, {0, 0, 2});
  soldier->TryChangeState(controlBy(C_Dizziness, hero));
  map.run(0.5);
  // From 2 to 3.5: the stun has thrown him 1.5 away from its source.
  EXPECT_NEAR(soldier->GetPosition().z - home.z, 3.5f, 0.01f);
  // The second control begins before the first is lifted, so there is no moment without one.
  soldier->TryChangeState(controlBy(C_Frozen));
  soldier->attributeComponent->m_actorStateSnapshot.CleanControll(C_Dizziness, 1);
  // The dizziness is gone, but the frost still holds him.
  EXPECT_FALSE(comesToRest(soldier, 0.3));
  soldier->attributeComponent->m_actorStateSnapshot.CleanControll(C_Frozen, 1);
  EXPECT_TRUE(comesToRest(soldier, 0.1));
}

TEST_F(ActorStates, WhoThawsAfterAJumpIsAnimatedAgain) {
  const AnimationContext& body = *hero->viewComponent->m_animationComponent->m_AnimationContext();
  hero->TryChangeState(controlBy(EActorControllState::C_Frozen));
  // A jump is accepted even from UnControl, so he leaves that state while the frost remains in his
  // snapshot.
  JumpEvent::SendJumpEvent(hero, home + Vector3{0, 0, 3}, 4, 0);
  ASSERT_TRUE(comesToRest(hero));
  hero->TryChangeState(runTowards(VInt3::right));
  map.frame();
  // He is running, yet his animation stands still until the frost itself is lifted.
  EXPECT_EQ(body.AnimSpeed(), 0);
  hero->attributeComponent->m_actorStateSnapshot.CleanControll(EActorControllState::C_Frozen, 1);
  map.frame();
  EXPECT_GT(body.AnimSpeed(), 0);
}

TEST_F(ActorStates, WhoRollsOutOfAFallDiesOnlyAfterwards) {
  SceneActor* soldier = rollingSoldier();
  const float fromX = soldier->GetPosition().x;
  // Health runs out in the middle of the roll; he must still be in the air shortly after, and dead
  // only once the roll has carried him along.
  soldier->GetCreatureData()->SetCurrentHP(0);
  map.run(0.2);
  EXPECT_GT(soldier->m_ActorController->height(), VInt::zero);
  EXPECT_TRUE(map.runUntil([&] { return soldier->StateType == Type::Dead; }, 2));
  EXPECT_GT(soldier->GetPosition().x, fromX + 1);

  map.script(concat("WrapSys.RebirthActor(", soldier->m_SerialID, ")"));
  EXPECT_EQ(soldier->StateType, Type::Idle);
}

TEST_F(ActorStates, WhatEndsARollInTheAirBringsHimDown) {
  // One round ends the roll by a change of state, the other by ending the state machine itself.
  for (const bool isClash : {true, false}) {
    SceneActor* soldier = rollingSoldier();
    map.run(0.2);
    ASSERT_GT(soldier->m_ActorController->height(), VInt::zero);
    isClash ? soldier->TryChangeState(CompeteEvent()) : soldier->ActiveStateMachine()->End();
    map.frame();
    EXPECT_EQ(soldier->m_ActorController->height(), VInt::zero) << isClash;
    // Both the height and the logic height have to return, and within one frame.
    EXPECT_EQ(soldier->m_ActorController->m_HeightLogic, VInt::zero) << isClash;
    map.run(3);
  }
}

TEST_F(ActorStates, AMonsterFallsOnceAndIsTakenAwayUnlessItsKindStays) {
  int falls = 0;
  EventSys::AddHandler(EEventType::ActorFallDown, [&](auto&, auto&) { ++falls; });
  // These pointers turn null when the actor is destroyed, which is what the test asks of them
  // later; a plain pointer would dangle.
  const LifePtr<SceneActor> soldier = map.spawn(MapStage::kSoldier, {0, 0, 3});
  const LifePtr<SceneActor> lasting = map.spawn(MapStage::kSoldier, {3, 0, 3});
  lasting->GetMonsterData()->m_type = static_cast<MonsterTypeEnum>(7);
  for (const auto& monster : {soldier, lasting}) monster->GetCreatureData()->SetCurrentHP(0);
  map.run(1);
  EXPECT_EQ(soldier->StateType, Type::Dead);
  // Nine seconds after the death one is gone, while the other still lies there.
  map.run(8);
  EXPECT_FALSE(soldier);
  EXPECT_EQ(lasting->StateType, Type::Dead);
  // One fall for each of the two, also for the one that lay there all the time.
  EXPECT_EQ(falls, 2);
}

TEST_F(ActorStates, ARoutedMonsterRunsToItsPointAndVanishes) {
  const LifePtr<SceneActor> nowhereToGo = map.spawn(MapStage::kSoldier, {-2, 0, 3});
  nowhereToGo->TryChangeState(CollapseEvent());
  // Without a point to run to he vanishes almost at once.
  map.run(0.2);
  EXPECT_FALSE(nowhereToGo);

  const auto point = make<ReqMapItem>();
  point->m_pointType = static_cast<int>(PointType::PT_CollapsePoint);
  point->m_position = make<ReqVector3>(home + Vector3{2, 0, 9});
  // Replaces the map's items with this one; InitReqMapItem has to run afterwards, and both before
  // the next soldier is routed.
  MapDatas::Instance()->GetCurrentReqMap()->m_mapItemList = {point};
  MapDatas::Instance()->InitReqMapItem();
  const LifePtr<SceneActor> soldier = map.spawn(MapStage::kSoldier, {2, 0, 3});
  soldier->TryChangeState(CollapseEvent());
  map.run(0.3);
  // Held up on the way, it sets out again.
  soldier->TryChangeState(IdleEvent());
  float lastZ = 0;
  // Notes his place at each poll for as long as he exists, and the comma makes the condition false
  // until he is gone. So lastZ is where he was last seen.
  EXPECT_TRUE(map.runUntil([&] { return !soldier || (lastZ = soldier->GetPosition().z - home.z, false); }, 8));
  // He set out at 3 for a point at 9, so he vanished close to it and not where he was held up.
  EXPECT_GT(lastZ, 7.5f);
}

TEST_F(ActorStates, AClashMakesInvincibleAndGivesBackOnlyItsOwnHold) {
  SceneActor* boss = map.spawn(MapStage::kBoss, {0, 0, 3});
  boss->TryChangeState(CompeteEvent());
  map.run(1);
  EXPECT_TRUE(boss->attributeComponent->m_isInvincible());
  // A second hold, taken while the clash has its own. Ending the clash gives back one of them, so
  // the boss stays invincible until the other is given back as well.
  boss->attributeComponent->SetIsInvincible(true);
  // The same event type also ends a clash, with m_start set to false.
  boss->TryChangeState(eventWith<CompeteEvent>([](auto& result) { result.m_start = false; }));
  ASSERT_TRUE(comesToRest(boss));
  EXPECT_TRUE(boss->attributeComponent->m_isInvincible());
  boss->attributeComponent->SetIsInvincible(false);
  EXPECT_FALSE(boss->attributeComponent->m_isInvincible());
}

TEST_F(ActorStates, PosesLastUntilTheNextEventAndTheHerosEndTheDungeon) {
  List<int> reports;
  EventSys::AddHandler(EEventType::Dungeon_End, [&](auto& how, auto&) { reports.add(unbox<int>(how)); });
  // A pose has no end of its own here: it must still be there after half a second and give way to
  // the idle event at once.
  const auto holds = [&](SceneActor* actor, const IStateEvent& pose) {
    actor->TryChangeState(pose);
    map.run(0.5);
    EXPECT_EQ(actor->StateType, pose.GetStateType());
    actor->TryChangeState(IdleEvent());
    EXPECT_EQ(actor->StateType, Type::Idle);
  };
  SceneActor* soldier = map.spawn(MapStage::kSoldier, {0, 0, 3});
  holds(soldier, AppearEvent());
  holds(soldier, VictoryEvent());
  holds(hero, FailEvent());
  holds(hero, VictoryEvent());
  // Only the presence of both values matters, so repeated or further reports do no harm.
  EXPECT_THAT(reports, testing::IsSupersetOf({0, 1}));
}

// ---- The components

TEST_F(ActorStates, TheOrderOfACardsTickIsFixed) {
  // Dereferencing gives the actual class of each component. Namespace, Actor and Component are cut
  // from its name, so ActorAttributeComponent becomes Attribute, and each name is followed by a
  // blank, also the last.
  const auto namesOf = [](const BaseSceneActor::Components& components) {
    std::string names;
    for (const auto& component : components)
      names += replaceText(readableName(typeid(*component).name()), "brelm::", "") + " ";
    return replaceText(replaceText(names, "Actor", ""), "Component", "");
  };
  // The two lists are checked apart. Adding, removing or moving a component means changing the
  // expected string.
  EXPECT_EQ(namesOf(hero->GetActorComponents()), "Attribute PABody ");
  EXPECT_EQ(
      namesOf(hero->GetDisplayActorComponents()),
      "Combo StateMachine Move Display Behavior FightLogic Shield ColliderEffect Shove DamageDerive Attacked Buff "
      "Rage DealForHero AutoCastCombo ");
}

TEST_F(ActorStates, ScriptsPlaceAnActorAndAskForItsWay) {
  // The script checks the state values, moves the hero 2 to the right and returns whether there is
  // a way back to where he was.
  const Value corners = map.script(R"(
    local hero = classes.GameActorMgr.Instance:GetHero()
    assert(hero.StateType == classes.ActorStateType.Idle and classes.ActorStateType.Compete == 131072)
    local here = hero.moveComponent:GetPosition()
    hero.moveComponent:SetPostion(here.x + 2, here.y, here.z, true)
    return hero.moveComponent:CalculateNavPath(here) ~= nil)");
  EXPECT_TRUE(Convert<bool>::from(corners));
  EXPECT_NEAR(fromHome().x, 2, 0.001f);
}

}  // namespace
}  // namespace brelm
