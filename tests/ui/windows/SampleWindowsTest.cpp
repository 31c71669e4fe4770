#include "client/Player.h"
#include "combat/damage/state/ActorRageComponent.h"
#include "core/time/LockStep.h"
#include "ui/windows/WindowStage.h"

namespace brelm {
namespace {

/// The sample game's own windows, with their scripts.
struct SampleWindows : WithWindows<Player>, testing::Test {
  static constexpr char kBattle[] = "PlayUIWindow", kQuestion[] = "Popupswindow", kTalk[] = "NPCTalkUIWindow";

  bool comes(const std::string& name) {
    return runUntil([&] { return isOpen(name); }, 10);
  }
  static bool isBattleSeen() { return node(kBattle, "controls")->object()->component<UiWidget>()->alpha() == 1; }
};

TEST_F(SampleWindows, TheBattlesWindowIsAwayWhileThePeerlessHasItsShots) {
  using enum EEventType;
  sitDown();
  const auto castPeerless = [&] {
    hero()->RageComponent->SetValue(VInt(100));
    hit(Key::L), run(0.2);
  };
  castPeerless();
  EXPECT_FALSE(isBattleSeen());
  run(1.5);
  EXPECT_TRUE(isBattleSeen());

  // A boss makes his entrance meanwhile.
  ASSERT_TRUE(rest());
  castPeerless();
  EventSys::AddEventNow(UI_Msg_HideOrShowPlayUI, box(true));
  run(1.5);
  EXPECT_FALSE(isBattleSeen());
  EventSys::AddEventNow(UI_Msg_HideOrShowPlayUI, box(false));
  EXPECT_TRUE(isBattleSeen());

  LockStep::Current().isOn = true;
  EventSys::AddEventNow(UI_Msg_PlayUIHide, box(false), box(true));
  LockStep::Current().isOn = false;
  EXPECT_TRUE(isBattleSeen()) << "a shared battle has no shots";
}

TEST_F(SampleWindows, OfTwoQuickClicksTheSecondDoesNotReachTheNextWindowButStrikesDoNotSwallowOthers) {
  sitDown();
  const Vector2 leave = placeOf(node(kBattle, "leave"));
  tap(leave), run(0.2);
  ASSERT_TRUE(isOpen(kQuestion));
  tap(placeOf(node(kQuestion, "left"))), run(0.5);
  EXPECT_TRUE(isOpen(kQuestion));
  tap(kQuestion, "left"), run(0.5);
  EXPECT_FALSE(isOpen(kQuestion));

  const Vector2 strike = placeOf(node(kBattle, "attack")), automatic = placeOf(node(kBattle, "auto"));
  tap(strike), tap(automatic);
  EXPECT_TRUE(script("return classes.AutoBattleSys.Instance.IsAutoState").boolean());
}

TEST_F(SampleWindows, TheEndOfATalkIsHeardAndMayTakeTheCamera) {
  addRows(
      "ResNPCList",
      "- {ID: 206, name: Scout, monsterID: 204, model: elder, scale: 1, sceneID: '9', chatContent: Look!, clickState: "
      "1, bornPos: [{x: 18, y: 1, z: 60}, {x: 0, y: 200, z: 0}, {x: 0}, {x: 0}, {x: 1, y: 2, z: 1}]}");
  sitDown();
  const auto ends = Heard::of(EEventType::NPC_TALK_FINISH);
  EventSys::AddEventNow(EEventType::ClickNpc, box(206), box(3));
  ASSERT_TRUE(comes(kTalk));
  run(0.5);
  EXPECT_TRUE(ends->first.empty() && !isCameraHome());
  // As a trigger does that shows a gate.
  EventSys::AddHandler(EEventType::NPC_TALK_FINISH, weakly(ends, [](auto&&...) {
                         EventSys::AddEventNow(EEventType::EnableFollowCamera, box(false));
                       }));
  tap(kTalk, "close"), run(0.2);
  ASSERT_EQ(ends->first.count(), 1);
  EXPECT_EQ(toInt64(ends->first[0]), 206);
  EXPECT_TRUE(isCameraHome()) << "it does not stay with the talk";
}

TEST_F(SampleWindows, AnAnswerMayComeWhenTheWindowThatAskedHasGone) {
  sitDown(kCity);
  for (const bool isOpenAgain : {false, true}) {
    script("UIManager.Open 'HeroesWindow'");
    ASSERT_TRUE(comes("HeroesWindow"));
    run(0.5);
    script(concat("UIManager.ScriptOf('HeroesWindow'):Choose(", isOpenAgain ? 3 : 2, ")"));
    tap("HeroesWindow", "enlist");
    ASSERT_TRUE(comes(kQuestion));
    script("UIManager.Close 'HeroesWindow'"), run(0.5);
    if (isOpenAgain) script("UIManager.Open 'HeroesWindow'"), run(1);
    tap(kQuestion, "right"), run(0.5);
    EXPECT_THAT(TestStage::takeErrors(), testing::IsEmpty()) << isOpenAgain;
  }
}

}  // namespace
}  // namespace brelm
