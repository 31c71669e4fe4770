// What a player does while his link is lost, and what became of him meanwhile, must come out the same for everybody.
#include "actors/components/ActorController.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/data/CreatureData.h"
#include "actors/states/ActorStateType.h"
#include "battle/Fight.h"
#include "core/systems/SystemManager.h"
#include "net/lockstep/LockStepStage.h"
#include "net/lockstep/actions/PlayerActions.h"
#include "view/input/WidgetTouch.h"

namespace brelm {
namespace {

// Test and stage in one, so the tests call tick(), hero() and server directly. Those that lose the
// link go through begin(), lose() and comeBack() in that order.
struct LostLink : testing::Test, LockStepStage {
  /// Until the players may move.
  void begin() {
    enterDuel();
    // The comma makes each poll run a tick before it looks at the level's state, so waiting itself
    // moves the battle on.
    ASSERT_TRUE(runUntil([&] { return tick(), Fight::Level() == ELevelStateType::Level_Normal; }));
  }
  void lose() {
    // Stays false until comeBack() raises it, so the frames ticked in between belong to the time
    // away.
    server.admits = false;
    loseLink();
  }
  /// So many frames pass without him.
  void comeBack(int missedFrames = 60) {
    tick(missedFrames);
    server.admits = true;
    // He has caught up when the frame he ran last is the one the server has open. The helper
    // returns void because ASSERT_TRUE leaves it without a value.
    ASSERT_TRUE(runUntil([&] { return tick(), ranFrame() == server.OpenFrame(); }, 30));
    tick(20);
  }
  /// Metres from where the battle has him to where he sees himself.
  static float lead(const CardActor* card = hero()) {
    return (card->GetPosition() - card->GetLogicPosition().vec3()).length();
  }
  static bool isMovingForAll() { return LockStepMoveDir::IsMoving(kOwnRid); }
  // Reads the state of the hero on this client, while isMovingForAll() asks what lockstep holds
  // for his rid. The two may differ while the link is lost.
  static bool isRunning() { return hero()->StateType == ActorStateType::Move; }

  void holdStick(int frames) {
    // The stick is reported anew before each tick, as a finger that stays on it would do.
    for (; frames > 0; --frames, tick()) WidgetTouch::Shared().On_JoystickMove(true, {0, 40});
  }
  static void letGoOfStick() { WidgetTouch::Shared().On_JoystickTouchUp(true, {}); }
};

TEST_F(LostLink, WhoLetsGoOfTheStickMeanwhileHasStoppedForAll) {
  begin();
  holdStick(20);
  ASSERT_TRUE(isRunning() && isMovingForAll());
  lose();
  letGoOfStick();
  comeBack();
  EXPECT_FALSE(isMovingForAll());
  EXPECT_LT(lead(), 0.01f);

  // Nor does he tell it over and over.
  const size_t told = server.Received().size();
  // The stop has been sent by now, so thirty more ticks must not add to what the server received.
  tick(30);
  EXPECT_EQ(server.Received().size(), told);
}

TEST_F(LostLink, WhoKeepsRunningStandsUntilItIsBackAndGoesOn) {
  begin();
  holdStick(20);
  lose();
  holdStick(2);
  // Taken two frames after the loss, so that he is measured where he has come to stand.
  const Vector3 before = hero()->GetPosition();
  holdStick(60);
  EXPECT_FALSE(isRunning());
  EXPECT_EQ(hero()->GetPosition(), before);
  EXPECT_TRUE(isMovingForAll());
  // No further frames need to be missed, since holdStick() has already ticked 62 of them. The
  // stick is not reported during the catch-up, which is why he no longer moves for all afterwards.
  comeBack(0);
  EXPECT_EQ(hero()->GetLogicPosition(), VInt3(before));
  EXPECT_FALSE(isMovingForAll());
  holdStick(20);
  EXPECT_TRUE(isRunning() && isMovingForAll());
  EXPECT_GT((hero()->GetLogicPosition().vec3() - before).length(), 1);
}

TEST_F(LostLink, WhoCastsAsHeRunsAndLetsGoHasStoppedForAllToo) {
  begin();
  holdStick(20);
  hero()->m_ActorController->CastSkill("A");
  ASSERT_TRUE(runUntil([&] { return tick(), hero()->StateType == ActorStateType::Skill; }, 2));
  // Let go while the skill still runs, so the stop has to reach the others although he is not in
  // the Move state.
  letGoOfStick();
  ASSERT_TRUE(runUntil([&] { return tick(), hero()->StateType == ActorStateType::Idle; }, 5));
  tick(10);
  EXPECT_FALSE(isMovingForAll());
}

/// In the logic of one frame.
struct Blow : Object {
  void Strike(const VInt&) {
    // Tied to the frame number rather than to a moment, so the blow falls in the same logic frame
    // even if that frame is run late.
    if (LockStepStage::ranFrame() == frame) strike();
  }
  int frame = 0;
  std::function<void()> strike;
};

TEST_F(LostLink, WhoWasPushedMeanwhileSeesHimselfWhereThePushHasTakenHim) {
  begin();
  const auto push = make<Blow>();
  push->strike = [victim = hero()] { victim->moveComponent->AddDeltaLogicPosition({2, 0, 0}); };
  SystemManager::Instance()->RegisterUpdateLogic(bind(push.raw(), &Blow::Strike));
  const float before = hero()->GetLogicPosition().vec3().x;
  lose();
  // Twenty frames ahead lies within the sixty that comeBack() lets pass, so the push of 2 along x
  // is met while catching up.
  push->frame = ranFrame() + 20;
  comeBack();
  EXPECT_GT(hero()->GetLogicPosition().vec3().x, before + 1.5f);
  EXPECT_LT(lead(), 0.01f);
}

TEST_F(LostLink, HeSeesTheOthersWhereTheyHaveGoneMeanwhile) {
  begin();
  lose();
  const Vector3 start = other()->GetLogicPosition().vec3();
  // One report a frame, each 0.1 further along x: from 0.1 at step 1 to 3 at step 30, before the
  // stop.
  for (int step = 1; step <= 30; ++step, tick())
    addAsOther(LockStepActionType::ePlayer_MoveDir,
               LockStepMoveDirData(Vector3::right, start + Vector3{0.1f * static_cast<float>(step), 0, 0}, true));
  addAsOther(LockStepActionType::ePlayer_MoveDir, LockStepMoveDirData::Stop());
  comeBack();
  EXPECT_LT(lead(other()), 0.4f);
}

TEST_F(LostLink, AMissedDeathIsNoNewsAfterARevival) {
  map = kTeamBattle;
  begin();
  // What he sends is now received but not handed back, so the test decides in which frame his
  // death appears.
  server.relays = false;
  hero()->GetCreatureData()->SetCurrentHP(0);
  ASSERT_TRUE(runUntil([&] { return tick(), !server.Received().empty(); }, 2));
  lose();
  tick(10);
  // His own report goes into a frame while he is away. The revival follows ten ticks later, so he
  // meets both in the frames he missed.
  server.Add(server.Received().back());
  tick(10);
  addAsOther(LockStepActionType::ePlayer_Revive,
             LockStepPlayerRevive(0, 500, hero()->GetLogicPosition().vec3(), Vector3::forward));
  server.relays = true;
  comeBack();
  EXPECT_NE(hero()->StateType, ActorStateType::Dead);
  EXPECT_GT(hero()->CurrentHP(), VInt(100));
}

}  // namespace
}  // namespace brelm
