/*
 * Drives the sample game's windows together with its battles, talks and sounds, mostly by input
 * and by events sent through EventSys. A test sits the player down in a scene, causes two things
 * that can get in each other's way, such as a shot and a boss's entrance, and checks which one
 * wins. Many run() calls are part of the check, because they place a step inside or after an
 * animation or a click delay.
 */
#include <filesystem>
#include <set>

#include "actors/components/ActorAttributeComponent.h"
#include "actors/data/CreatureData.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "client/Player.h"
#include "combat/damage/state/ActorRageComponent.h"
#include "core/time/LockStep.h"
#include "engine/media/AudioClip.h"
#include "engine/media/AudioSource.h"
#include "resources/ResourceMgr.h"
#include "resources/instances/InstanceObject.h"
#include "ui/events/UIBrEventTigger.h"
#include "ui/windows/WindowStage.h"
#include "view/audio/PlayAudio.h"

namespace brelm {
namespace {

/// The sample game's own windows, with their scripts.
struct SampleWindows : WithWindows<Player>, testing::Test {
  static constexpr char kBattle[] = "PlayUIWindow", kQuestion[] = "Popupswindow", kTalk[] = "NPCTalkUIWindow";

  bool comes(const std::string& name) {
    return runUntil([&] { return isOpen(name); }, 10);
  }
  // The window stays open while it is hidden, so visibility is read from the alpha of its controls
  // and not from isOpen.
  static bool isBattleSeen() { return node(kBattle, "controls")->object()->component<UiWidget>()->alpha() == 1; }
};

TEST_F(SampleWindows, TheBattlesWindowIsAwayWhileThePeerlessHasItsShots) {
  using enum EEventType;
  sitDown();
  // The peerless needs rage, so it is filled up first. The short run ends while the shots are
  // still on.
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
  // The shots are over by now, as the first part has shown, but their end must not bring the
  // window back while the entrance still hides it. Only the event with false does that.
  run(1.5);
  EXPECT_FALSE(isBattleSeen());
  EventSys::AddEventNow(UI_Msg_HideOrShowPlayUI, box(false));
  EXPECT_TRUE(isBattleSeen());

  // The switch is global, so it is turned on just for this one event and restored before the
  // check.
  LockStep::Current().isOn = true;
  EventSys::AddEventNow(UI_Msg_PlayUIHide, box(false), box(true));
  LockStep::Current().isOn = false;
  EXPECT_TRUE(isBattleSeen()) << "a shared battle has no shots";
}

TEST_F(SampleWindows, TheBattlesWindowCountsTheLivingAndSaysThatTheGuardIsBroken) {
  sitDown();
  const SceneActor* slain = spawn(kSoldier, {-1, 0, 4});
  spawn(kSoldier, {1, 0, 4}), frame();
  EXPECT_EQ(text(kBattle, "foes"), "Soldiers: 2");
  // The count follows the health and not the presence of the body, so it drops within one frame.
  slain->GetCreatureData()->SetCurrentHP(0), frame();
  EXPECT_EQ(text(kBattle, "foes"), "Soldiers: 1") << "he is falling";

  EXPECT_EQ(text(kBattle, "guard/text"), "Guard");
  // The empty guard alone is not what the label follows here. RefreshSucBlock comes after it to
  // pass the change on.
  hero()->GetCreatureData()->SetBlockValue(VInt::zero);
  hero()->attributeComponent->RefreshSucBlock(true), frame();
  EXPECT_EQ(text(kBattle, "guard/text"), "Broken");
  // The guard recovers without further input, so the label must change back by itself.
  EXPECT_TRUE(runUntil([] { return text(kBattle, "guard/text") == "Guard"; }, 10));
}

TEST_F(SampleWindows, NoHintLiesOverTheResult) {
  sitDown();
  script("HintSys.AddHints 'Strike on.'");
  // The hint has to be on screen before the dungeon ends, or its absence below would prove
  // nothing.
  ASSERT_TRUE(comes("HintUIWindow"));
  EventSys::AddEventNow(EEventType::Dungeon_End, box(0));
  ASSERT_TRUE(comes("ResultWindow"));
  run(0.1);
  EXPECT_TRUE(isGone("HintUIWindow"));
}

TEST_F(SampleWindows, OfTwoQuickClicksTheSecondDoesNotReachTheNextWindowButStrikesDoNotSwallowOthers) {
  sitDown();
  const Vector2 leave = placeOf(node(kBattle, "leave"));
  tap(leave), run(0.2);
  ASSERT_TRUE(isOpen(kQuestion));
  // This click comes 0.2 after the one that opened the question and must be swallowed. After
  // another 0.5 the same button works.
  tap(placeOf(node(kQuestion, "left"))), run(0.5);
  EXPECT_TRUE(isOpen(kQuestion));
  tap(kQuestion, "left"), run(0.5);
  EXPECT_FALSE(isOpen(kQuestion));

  const Vector2 strike = placeOf(node(kBattle, "attack")), automatic = placeOf(node(kBattle, "auto"));
  // A strike must not start that waiting time, so the tap on the other button directly after it
  // has to count.
  tap(strike), tap(automatic);
  EXPECT_TRUE(script("return classes.AutoBattleSys.Instance.IsAutoState").boolean());
}

TEST_F(SampleWindows, TheEndOfATalkIsHeardAndMayTakeTheCamera) {
  addRows(
      "ResNPCList",
      "- {ID: 206, name: Scout, monsterID: 204, model: elder, scale: 1, sceneID: '9', chatContent: Look!, clickState: "
      "1, bornPos: [{x: 18, y: 1, z: 60}, {x: 0, y: 200, z: 0}, {x: 0}, {x: 0}, {x: 1, y: 2, z: 1}]}");
  sitDown();
  // Records the arguments of the event. An empty record therefore means that the talk has not
  // reported its end yet.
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
  // An ASSERT, because the next line reads the first argument. That argument is the id of the NPC
  // that was clicked, 206.
  ASSERT_EQ(ends->first.count(), 1);
  EXPECT_EQ(toInt64(ends->first[0]), 206);
  EXPECT_TRUE(isCameraHome()) << "it does not stay with the talk";
}

TEST_F(SampleWindows, AnAnswerMayComeWhenTheWindowThatAskedHasGone) {
  sitDown(kCity);
  // The first round answers with the window closed, the second with the same window opened anew.
  // In both, the question outlives the window that asked it, and its callback must not raise an
  // error.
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

TEST_F(SampleWindows, TheHeroStandsBehindTheRollWhoeverSpeaksMeanwhile) {
  sitDown(kCity);
  // Measures from where the hero stands at that moment, so it can be called repeatedly. The run
  // after the release lets the key's effect end before the next step.
  const auto walks = [&] {
    const Vector3 from = hero()->GetPosition();
    Input::press(Key::W), run(0.3), Input::release(Key::W), run(0.1);
    return Vector3::distance(from, hero()->GetPosition()) > 0.5f;
  };
  script("UIManager.Open 'HeroesWindow'");
  ASSERT_TRUE(comes("HeroesWindow"));
  hit(Key::X), run(0.5);
  // Both must be false: the window blocks walking and also the key X that would put him on a
  // mount.
  EXPECT_FALSE(walks() || hero()->viewComponent->m_isOnMount());
  tap("HeroesWindow", "enlist");
  ASSERT_TRUE(comes(kQuestion));
  tap(kQuestion, "left"), run(0.5);
  // Closing the inner window must not undo the block that the outer one still holds.
  EXPECT_FALSE(walks()) << "a question has given the steering back";
  // Even an explicit order to enable the input has to wait until the window is closed.
  EventSys::AddEventNow(EEventType::EnableControllerInput, box(true));
  EXPECT_FALSE(walks()) << "so does the camera that comes back from the tower";
  tap("HeroesWindow", "close"), run(0.5);
  EXPECT_TRUE(walks());
}

TEST_F(SampleWindows, ButtonsClickAndTheRollGoesWithAFlickInSilence) {
  // Heard by what they do.
  const std::set<std::string> skills = {"attack", "skill", "art", "peerless", "together", "dodge", "guard"};
  sitDown(kCity);
  for (const auto& file : std::filesystem::recursive_directory_iterator(HOUSE_ROOT "/content/AssetBundle")) {
    if (file.path().extension() != ".prefab" || file.path().parent_path().filename() != "View") continue;
    const std::string name = file.path().stem();
    const auto window = ResourceMgr::CreateInstance(RessType::RT_UIView, name, RessStorgeType::RST_Never);
    // The argument includes inactive buttons, which may be switched on later. A button whose
    // collider is disabled can't be clicked and passes without a sound.
    for (const auto& button : window->m_GameObject->componentsInChildren<UIBrEventTigger>(true)) {
      const bool isHeard = button->object()->component<PlayAudio>() || skills.contains(button->object()->name());
      EXPECT_TRUE(isHeard || !button->isColliderEnabled()) << name << "/" << button->object()->name();
    }
    // Given back on each round, so that the windows don't pile up while the folder is walked
    // through.
    window->Recycle();
  }

  // At one time, soon after.
  const auto clicks = [&] {
    int64_t most = 0;
    for (int i = 0; i < 10; ++i) {
      frame();
      most = std::max(most, std::ranges::count_if(SceneObject::findComponents<AudioSource>(), [](const auto& source) {
                        return source->isPlaying() && source->clip()->name() == "click";
                      }));
    }
    return most;
  };
  script("UIManager.Open 'HeroesWindow'");
  ASSERT_TRUE(comes("HeroesWindow"));
  run(0.5);
  const Ptr<Transform> roll = node("HeroesWindow", "UseItems");
  const Vector2 card = placeOf(node("HeroesWindow", "card_6"));
  const float start = roll->localPosition().y;
  // The finger goes down on a card but is lifted 150 higher, so this must count as a drag and not
  // as a click.
  touch(TouchPhase::Began, card), touch(TouchPhase::Ended, card + Vector2(0, 150));
  EXPECT_GT(roll->localPosition().y, start + 100);
  EXPECT_EQ(clicks(), 0);
  run(1);
  // More than the finger's 150, so the roll has moved on after the release.
  EXPECT_GT(roll->localPosition().y, start + 250) << "it glides";
  // The point on the screen is the same as before, though the roll has moved beneath it.
  tap(card);
  EXPECT_EQ(clicks(), 1);
}

TEST_F(SampleWindows, AChiefsTitleComesAndGoesWithTheViewOfHim) {
  const auto goOn = [] { script("MapManager.GetSceneComponent(classes.SceneBaseMonsterComponent):NextState()"); };
  sitDown(kDungeon);
  while (!script("return WrapSys.GetCurrentPassState():match '^4' ~= nil").boolean()) goOn(), run(1);
  // The loop stops as soon as the state's name begins with 4. One more step starts the scene that
  // shows the chief.
  goOn();
  int seen = 0;
  for (int i = 0; i < 200; ++i) {
    frame();
    // Title and view have to change in the same frame, so they are compared in each one. The
    // ASSERT stops at the first mismatch and prints its number.
    ASSERT_EQ(isOpen("BossShowUpWindow"), !isCameraHome()) << i;
    seen += isOpen("BossShowUpWindow");
  }
  // Without this the test would also pass if neither the title nor the view ever appeared.
  EXPECT_GT(seen, 60);
}

}  // namespace
}  // namespace brelm
