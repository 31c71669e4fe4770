// What a player sees and does in a shared battle when news takes its time, and when he comes later than the others.
#include <deque>

#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/ActorController.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/animation/ActorAnimationComponent.h"
#include "combat/skills/SkillKey.h"
#include "combat/skills/combos/CCombo.h"
#include "combat/skills/plays/SkillState.h"
#include "engine/animation/Animator.h"
#include "net/lockstep/LockStepStage.h"

namespace brelm {
namespace {

// Two ways to be late: tickOverLink() delays what this client sends, and shownAfter() lets the
// client itself join late. Each test sets up its own battle first.
struct SlowLink : testing::Test, LockStepStage {
  /// What this client sends now is back after so many frames.
  void tickOverLink(int delay, int count) {
    server.relays = false;
    for (; count > 0; --count) {
      // A copy, so that both iterators below belong to the same list.
      const auto sent = server.Received();
      onTheWay.emplace_back(sent.begin() + taken, sent.end());
      taken = static_cast<int>(sent.size());
      // One batch is queued per tick, even an empty one, so the length of the queue measures time.
      // With a delay of 3, the batch queued in the first round is added in the fourth, just before
      // its tick.
      for (; static_cast<int>(onTheWay.size()) > delay; onTheWay.pop_front()) {
        for (const std::string& action : onTheWay.front()) server.Add(action);
      }
      tick();
    }
  }

  /// The second player does that, and three seconds later this client comes to the battle.
  AnimatorStateInfo shownAfter(LockStepActionType type, const LockStepData& deed) {
    // Closes frames on the server alone. This client does not tick meanwhile and has them all to
    // catch up with.
    const auto pass = [this](int frames) {
      while (frames-- > 0) server.CloseFrame();
    };
    map = kTeamBattle;
    logIn();
    admitPlayers();
    pass(100);
    addAsOther(type, deed);
    // These 90 frames are the three seconds, at 30 frames a second.
    pass(90);
    connect();
    closeFrame();
    while (ranFrame() == 0 || LockStepNetMsgLogic::IsInStartingPhase()) tick();
    // One more tick once the starting phase is over, so the animation is read as the player first
    // gets to see it.
    tick();
    return other()->viewComponent->m_animationComponent->m_animator()->currentState();
  }

  std::deque<std::vector<std::string>> onTheWay;
  // How many of the server's received actions are queued already. It lasts between calls, as the
  // queue does, so a test may tick in several portions without sending an action twice.
  int taken = 0;
};

TEST_F(SlowLink, WhoStandsInAnotherWalksOutOfHimWithoutALeap) {
  enterDuel();
  server.relays = false;
  const Vector3 start = hero()->GetPosition();
  // So close that the two overlap, slightly to the side and in the hero's way.
  other()->SetLogicPosition(VInt3(start + Vector3{0.1f, 0, 0.3f}), true);
  tick(2);
  for (int frame = 0; frame < 20; ++frame) {
    const Vector3 before = hero()->GetPosition();
    hero()->m_ActorController->Move(VInt3::forward);
    tick();
    // The way he can go in one frame. A leap out of the other card would show as a step longer
    // than this, and 5% is left for rounding.
    const float pace = hero()->attributeComponent->GetCurrentMoveSpeed().scalar() * static_cast<float>(kFrame);
    ASSERT_LT((hero()->GetPosition() - before).length(), pace * 1.05f) << frame;
  }
  EXPECT_GT((hero()->GetPosition() - start).z, 1) << "he is past him";
}

TEST_F(SlowLink, TheFirstBlowGoesWhereItsPlayerAims) {
  constexpr int kDelay = 9;
  enterDuel();
  hero()->moveComponent->SetForword(Vector3::forward);
  // Right behind the hero, who faces forward, so the blow lands only if it is turned towards its
  // target.
  other()->SetLogicPosition(hero()->GetLogicPosition() - VInt3(0.f, 0.f, 1.6f), true);
  // Runs ten ticks longer than the delay, so that older actions have come back before the health
  // is noted.
  tickOverLink(kDelay, kDelay + 10);
  const VInt health = other()->CurrentHP();
  hero()->m_ActorController->FightInputCastSkill(SkillKey::SkillKeyA, false, false);
  tickOverLink(kDelay, kDelay + 30);
  EXPECT_LT(other()->CurrentHP(), health);
}

TEST_F(SlowLink, TheKeyAfterACallIsTheFirstDeedOfWhoComes) {
  constexpr int kDelay = 9;
  enterDuel();
  tickOverLink(kDelay, 150);
  ASSERT_EQ(script("return WrapSys.ChangeFightCard(102, 0)"), Value(true));
  // Three ticks of a delay of nine: the call is still on its way when the key is pressed, so the
  // wish to strike has to wait for the new card.
  tickOverLink(kDelay, 3);
  EventSys::AddEventNow(EEventType::UI_Msg_Attack, box(false), box(std::string(SkillKey::SkillKeyA)));
  const auto strikes = [] {
    const Ptr<CCombo> combo = SkillState::ComboOf(hero());
    return combo && combo->m_skillID == 10201;
  };
  for (int frame = 0; frame < 45 && !strikes(); ++frame) tickOverLink(kDelay, 1);
  EXPECT_TRUE(strikes());
}

TEST_F(SlowLink, WhoseCallIsRefusedStrikesOnAtHisPace) {
  constexpr int kDelay = 3;
  enterDuel();
  tickOverLink(kDelay, 150);
  const auto strike = [] {
    EventSys::AddEventNow(EEventType::UI_Msg_Attack, box(false), box(std::string(SkillKey::SkillKeyA)));
  };
  strike();
  // Two ticks are less than the delay of three, so the blow has not come back when the call is
  // sent. The server's frames bring the blow first, and the call then finds him busy.
  tickOverLink(kDelay, 2);
  // He is free here, but no longer when the wish is heard.
  ASSERT_EQ(script("return WrapSys.ChangeFightCard(102, 0)"), Value(true));
  tickOverLink(kDelay, 6);
  strike();
  List<int> skills;
  for (int frame = 0; frame < 25; ++frame) {
    tickOverLink(kDelay, 1);
    const Ptr<CCombo> combo = SkillState::ComboOf(hero());
    // A combo lasts several ticks, so each skill is noted once, in the order first seen. The blow
    // after the refused call must go on to 10102.
    if (combo && !skills.contains(combo->m_skillID)) skills.add(combo->m_skillID);
  }
  EXPECT_THAT(skills, testing::ElementsAre(10101, 10102));
}

TEST_F(SlowLink, WhoComesLaterSeesTheFallenLie) {
  LockStepMonsterDeadData death;
  death.m_mid = kOtherRid;
  death.m_cardID = 101;
  const AnimatorStateInfo shown = shownAfter(LockStepActionType::ePlayer_Dead, death);
  EXPECT_TRUE(shown.isName("die"));
  // A value of 1 or more means the clip has run to its end: he lies there and is not seen falling.
  EXPECT_GE(shown.normalizedTime, 1);
}

TEST_F(SlowLink, WhoComesLaterSeesTheRunnersRun) {
  const AnimatorStateInfo shown =
      shownAfter(LockStepActionType::ePlayer_MoveDir, LockStepMoveDirData(Vector3::forward, {}, true));
  EXPECT_TRUE(shown.isName("run") || shown.isName("run_in"));
}

}  // namespace
}  // namespace brelm
