/*
 * Drives the game with simulated keys, gamepad messages, mouse and fingers, and checks what the
 * hero, the team and the camera make of them. The fixture calls sitDown before each test; the
 * tests then press through Input, let time pass on the stage, and read the hero's state and place,
 * the number of what he plays, or the camera's angle. Presses without a frame between them reach
 * the game together, and several tests rest on that. A call for another card waits for the end of
 * a blow, so the order of key presses matters too.
 */
#include "actors/components/ActorAttributeComponent.h"
#include "actors/data/CreatureData.h"
#include "actors/states/ActorStateType.h"
#include "battle/teams/BattleTeamMgr.h"
#include "client/Player.h"
#include "combat/skills/team/CombineSkillMgr.h"
#include "core/settings/Constants.h"
#include "engine/device/DeviceFacts.h"
#include "engine/device/ScriptedPlatform.h"
#include "engine/scene/SceneObject.h"
#include "lua/CacheLuaVariable.h"
#include "map/props/ScenePropComponent.h"
#include "tools/LogUIMgr.h"
#include "view/input/FightInput.h"
#include "view/input/gamepad/FlydigiSdk.h"

namespace brelm {

namespace {

struct Hands : testing::Test, Player {
  void SetUp() override { sitDown(); }
  // Gives the way the hero makes while the keys are held for 0.4 seconds and in the 0.2 seconds
  // after, in which he comes to a stop. A check for Idle can therefore follow directly.
  Vector3 wayWith(std::initializer_list<Key> keys) {
    const Vector3 start = hero()->GetPosition();
    for (const Key key : keys) Input::press(key);
    run(0.4);
    for (const Key key : keys) Input::release(key);
    run(0.2);
    return hero()->GetPosition() - start;
  }
  static BattleTeam& team() { return *BattleTeamMgr::Instance()->GetTeamData(hero()->Rid()); }
  /// With the key of the first who waits, be he rested or not.
  const CardActor* callNext() {
    const CardActor* next = team().FightCards()[1];
    // With no waiting time left, a test can call again and again. The card is looked up before the
    // key goes down, since the change may put somebody else into this place.
    team().SetSwitchCD(next->m_cardID, VInt::zero);
    hit(Key::Digit1);
    return next;
  }
};

TEST_F(Hands, KeysMoveTheHeroAsTheCameraLooks) {
  EXPECT_GT(wayWith({Key::W}).z, 1);
  EXPECT_EQ(hero()->StateType, ActorStateType::Idle);
  EXPECT_LT(wayWith({Key::W, Key::S}).z, -0.5f);
  // While this is set, A carries him towards positive x. It has to be cleared again, or the walk
  // along the camera's view below would be turned round as well.
  hero()->attributeComponent->m_isChaos = true;
  EXPECT_GT(wayWith({Key::A}).x, 0.5f);
  hero()->attributeComponent->m_isChaos = false;

  Input::press(Key::E), run(0.5), Input::release(Key::E), run(0.3);
  const Vector3 view = camera().transform()->forward();
  EXPECT_GT(view.x, 0.2f);
  // The view is flattened to the ground, because the camera may look down while the hero walks
  // level. A dot product above 0.95 means that the two directions lie less than about 18 degrees
  // apart.
  EXPECT_GT(Vector3::dot(wayWith({Key::W}).normalized(), Vector3(view.x, 0, view.z).normalized()), 0.95f);
}

TEST_F(Hands, TheEndOfAPauseDoesNotUndoALock) {
  EventSys::AddEventNow(EEventType::EnableControllerInput, box(false), box(0));
  // If the end of a pause simply switched the input on, W would move him and J would strike. Both
  // have to do nothing until the input is enabled by its own event.
  EventSys::AddEventNow(EEventType::GamePause, box(false));
  EXPECT_LT(wayWith({Key::W, Key::J}).length(), 0.01f);
  EXPECT_EQ(playing(), 0);
  EventSys::AddEventNow(EEventType::EnableControllerInput, box(true));
  EXPECT_GT(wayWith({Key::W}).z, 1);
}

TEST_F(Hands, AGuardThatIsLetGoInTheFrameOfAnotherKeyEnds) {
  Input::press(Key::Space), run(0.3);
  ASSERT_EQ(hero()->StateType, ActorStateType::Block);
  // No frame lies between the release and the press, so a reader that took one key per frame could
  // lose the release and leave him in Block.
  Input::release(Key::Space), Input::press(Key::Tab), run(0.5);
  EXPECT_EQ(hero()->StateType, ActorStateType::Idle);
}

TEST_F(Hands, KeysThatGoDownInOneFrameAllCount) {
  const auto casts = Heard::of(EEventType::UI_Msg_Hero_SkillKey);
  Input::press(Key::N), Input::press(Key::J), Input::press(Key::Space), run(0.2);
  ASSERT_EQ(casts->first.count(), 2);
  EXPECT_EQ(toText(casts->first[0]) + toText(casts->first[1]), "AN");
  EXPECT_TRUE(runUntil([] { return hero()->StateType == ActorStateType::Block; }, 2));
}

TEST_F(Hands, ACardThatIsCalledInTheMiddleOfABlowComesAfterItHoweverOneStrikesOn) {
  // Strikes again at each check, for at most three seconds. The called card has to get its turn
  // between these blows and must not wait until the player stops.
  const auto strikesOnUntil = [&](const auto& test) { return runUntil([&] { return hit(Key::J), test(); }, 3); };
  const auto isHero = [](int card) { return [card] { return hero()->m_cardID == card; }; };
  // A first blow has the number of the card times 100 plus 1, such as 10101 for card 101, so the
  // remainder is 1 whoever is the hero.
  const auto strikes = [] { return playing() % 100 == 1; };
  ASSERT_TRUE(strikesOnUntil(strikes));
  hit(Key::Digit1);
  EXPECT_TRUE(strikes());
  EXPECT_TRUE(strikesOnUntil(isHero(kSwordsman)));

  ASSERT_TRUE(strikesOnUntil(strikes));
  EXPECT_EQ(script("return classes.WrapSys.ChangeFightCard(103, 0)"), Value(true));
  EXPECT_TRUE(strikesOnUntil(isHero(kHalberdier)));
}

TEST_F(Hands, WhateverOnePressesAfterACallIsTheFirstDeedOfWhoComes) {
  const auto casts = Heard::of(EEventType::UI_Msg_Hero_SkillKey);
  // The key follows the call after 0 to 11 frames and so meets the change at different moments.
  // The blow has to belong to the one who comes: for a card 102 it would be 10201. Each pass ends
  // at rest, so that no blow is left over to be taken for that of the next pass.
  for (int delay = 0; delay < 12; ++delay) {
    SCOPED_TRACE(delay);
    const CardActor* next = callNext();
    run(delay * kFrame);
    hit(Key::J);
    EXPECT_TRUE(runUntil([] { return playing() == hero()->m_cardID * 100 + 1; }, 0.5));
    EXPECT_EQ(hero(), next);
    ASSERT_TRUE(rest());
  }
  callNext();
  Input::press(Key::Space);
  EXPECT_TRUE(runUntil([] { return hero()->StateType == ActorStateType::Block; }, 1));
  Input::release(Key::Space);
}

TEST_F(Hands, AKeyForTheNextCardIsGivenUpWithTheInput) {
  callNext();
  hit(Key::J);
  EventSys::AddEventNow(EEventType::EnableControllerInput, box(false));
  // The blow is still kept for the newcomer when the lock arrives. This frame lets the lock take
  // hold before it is lifted; after that, two seconds have to pass without a blow.
  frame();
  EventSys::AddEventNow(EEventType::EnableControllerInput, box(true));
  EXPECT_FALSE(runUntil([] { return playing() > 100; }, 2));
}

TEST_F(Hands, WhoWasCalledInABlowComesAlthough) {
  const std::pair<const char*, std::function<void()>> kMeantime[] = {
      {"somebody is called who rests", [this] { hit(Key::Digit1); }},
      {"the team casts its skill", [this] { CombineSkillMgr::Instance()->FillCombineValue(), hit(Key::O); }},
      {"the hero falls", [] { hero()->GetCreatureData()->SetCurrentHP(0); }}};
  const auto changes = Heard::of(EEventType::SwitchCardSuccess);
  for (const auto& [what, happen] : kMeantime) {
    SCOPED_TRACE(what);
    sitDown();
    changes->first.clear();
    // The swordsman's waiting time is set beyond the present actor time, so Digit1 finds him
    // resting. The blow begins before Digit2 calls the halberdier, whose call must wait, and what
    // happens next falls into that wait.
    team().SetSwitchCD(kSwordsman, GameActorMgr::m_fActorTime() + VInt(100));
    hit(Key::J), hit(Key::Digit2);
    happen();
    EXPECT_TRUE(runUntil([] { return hero()->m_cardID == kHalberdier; }, 4));
    // Runs on for a second, so that a change made twice would be counted as well.
    run(1);
    EXPECT_EQ(changes->first.count(), 1);
  }
}

TEST_F(Hands, ACalledCardThatCannotComeAnyMoreLeavesTheHeroHisBlows) {
  hit(Key::J), hit(Key::Digit1);
  // The called card falls while the call still waits for the end of the blow. A call that stayed
  // open would hold back the next J for somebody who cannot come.
  BattleTeamMgr::Instance()->GetCardByIdx(1)->GetCreatureData()->SetCurrentHP(0);
  ASSERT_TRUE(rest());
  hit(Key::J);
  EXPECT_NE(playing(), 0);
}

TEST_F(Hands, AHeldKeyTurnsTheCameraAsFarAtAnyRate) {
  // With as many frames as the rate, the key is held for one second in each case: 30 * 1/30, 10 *
  // 1/10, 144 * 1/144. The half second afterwards lets the camera come to rest, and deltaAngle
  // copes with the jump from 360 to 0.
  const auto turnAt = [&](int rate, int frames) {
    const float before = camera().transform()->eulerAngles().y;
    Input::press(Key::E);
    for (int i = 0; i < frames; ++i) stage.frame(1.0 / rate);
    Input::release(Key::E), run(0.5);
    return deltaAngle(before, camera().transform()->eulerAngles().y);
  };
  const float turn = turnAt(30, 30);
  EXPECT_GT(turn, 30);
  EXPECT_NEAR(turnAt(10, 10), turn, 2);
  EXPECT_NEAR(turnAt(144, 144), turn, 2);
  // One frame of a whole second holds the key just as long, yet a stall must not swing the view
  // round.
  EXPECT_LT(turnAt(1, 1), 5) << "a hitch";
}

TEST_F(Hands, WhatADeviceHeldIsLetGoWithTheFocus) {
  for (const Key key : {Key::W, Key::Space}) {
    ThirdInputMgr::Instance()->SwitchInput(THIRD_INPUT_TYPE::KEYWORD);
    Input::press(key), run(0.3);
    ASSERT_NE(hero()->StateType, ActorStateType::Idle);
    // The key is still down here and is released only after the check, so the return to Idle
    // cannot come from the release.
    ThirdInputMgr::Instance()->OnApplication(false);
    run(0.5);
    EXPECT_EQ(hero()->StateType, ActorStateType::Idle);
    Input::release(key);
  }
}

TEST_F(Hands, AGamepadSpeaksThroughItsSdk) {
  const auto platform = make<ScriptedPlatform>();
  const std::string sdk = FlydigiSdkAndroid::kSdkClass;
  platform->answer(concat(FlydigiSdkAndroid::kPlayerClass, ".currentActivity"), platform->objectOf("Activity"));
  for (const char* method : {".FlyDigiInit", ".ConnectGamepad", ".DisConnectGamepad"})
    platform->answer(sdk + method, {});
  platform->answer(sdk + ".FlyIsConnected", false);
  NativeBridge::setPlatform(platform);
  DeviceFacts::current().platform = Platform::Android;
  ThirdInputMgr::Instance()->OnApplication(true);
  EXPECT_THAT(platform->calls().back(), testing::HasSubstr("ConnectGamepad"));

  const auto send = [&](const char* method, const char* message) {
    NativeBridge::sendMessage(FlydigiSdkCallBack::GAMEOBJECT, method, message);
    run(0.3);
  };
  const Vector3 start = hero()->GetPosition();
  // The pad counts y downwards, so -0.4 means ahead, towards positive z. The second message puts
  // the stick back in the middle, which ends the walk.
  send("AxisCallback", R"({"axisCode": "DPAD_THUMBSTICK_L", "x": "0", "y": "-0.4"})");
  send("AxisCallback", R"({"axisCode": "DPAD_THUMBSTICK_L", "x": "0", "y": "0"})");
  EXPECT_GT(hero()->GetPosition().z - start.z, 0.5f);
  EXPECT_EQ(hero()->StateType, ActorStateType::Idle);
  // Broken JSON has to be passed over without a blow. The message after it counts, although its
  // key is written in small letters.
  send("KeyPressCallback", R"({"keyCode": "BTN_X", "pressed")");
  EXPECT_EQ(playing(), 0);
  send("KeyPressCallback", R"({"keyCode": "btn_x", "pressed": "1"})");
  EXPECT_EQ(playing(), 10101);
}

TEST_F(Hands, TheMouseTurnsTheCameraButNotOverTheStick) {
  const auto turnOfDragFrom = [&](float x) {
    const float before = camera().transform()->eulerAngles().y;
    Input::moveMouse({x, 300}), Input::press(Key::MouseLeft), frame();
    Input::moveMouse({x + 100, 300}), frame();
    Input::release(Key::MouseLeft), run(0.5);
    return deltaAngle(before, camera().transform()->eulerAngles().y);
  };
  // This is about 13.5 degrees. A drag that begins at 100 belongs to the stick and turns nothing;
  // one that begins at 700 turns the view by the whole amount.
  const double whole = 100 * 0.25 * 720 / 1334;
  EXPECT_NEAR(turnOfDragFrom(100), 0, 0.01);
  EXPECT_NEAR(turnOfDragFrom(700), whole, 0.1);
  // Straight ahead the camera does not turn by itself.
  Input::press(Key::W), run(0.1);
  EXPECT_NEAR(turnOfDragFrom(100), 0, 0.01);
  EXPECT_NEAR(turnOfDragFrom(700), whole, 0.1);
  Input::release(Key::W);
}

TEST_F(Hands, ASecondFingerTurnsTheViewAndTapsThoseOnTheMapWhileTheFirstWalks) {
  sitDown(kCity);
  const SceneActor* elder = CacheLuaVariable::Shared().m_propComponent->GetSceneTableData(204);
  const auto goToElder = [&] { hero()->SetLogicPosition(VInt3(elder->GetPosition() + Vector3(1, 0, -1)), true); };
  goToElder();
  EventSys::AddEventNow(EEventType::SetCameraAngle, box(180.0f), box(true));
  run(1);
  const auto touch = [](int finger, TouchPhase phase, const Vector3& place) {
    Input::touch(finger, phase, place.xy());
  };
  const Vector3 stick = {165, 175, 0}, ahead = stick + Vector3(0, 60, 0);
  touch(0, TouchPhase::Began, stick), frame();
  touch(0, TouchPhase::Moved, ahead), run(0.1);
  ASSERT_EQ(hero()->StateType, ActorStateType::Move);

  const float before = camera().transform()->eulerAngles().y;
  touch(1, TouchPhase::Began, {700, 600, 0}), frame();
  for (float x = 710; x <= 800; x += 10) touch(1, TouchPhase::Moved, {x, 600, 0}), frame();
  touch(1, TouchPhase::Ended, {800, 600, 0}), run(0.1);
  EXPECT_GT(deltaAngle(before, camera().transform()->eulerAngles().y), 8);

  // He has walked on meanwhile, so he is put back, and the camera gets a moment to follow before
  // the elder's chest is turned into a place on the screen. Finger 0 stays down during the tap.
  goToElder(), run(0.1);
  const Vector3 chest = camera().worldToScreen(elder->GetPosition() + Vector3::up * 1.2f);
  touch(1, TouchPhase::Began, chest), frame();
  touch(1, TouchPhase::Ended, chest), frame();
  touch(0, TouchPhase::Ended, ahead);
  EXPECT_TRUE(runUntil([] { return FollowCamera::Shared().m_isNpcShow; }, 1));
}

TEST_F(Hands, WithinTheCompanyAStarDrawnClockwiseSwitchesTheLockstepLog) {
  script("hints = '' function HintSys.AddHints(text) hints = hints .. text .. ';' end");
  const auto isOnAfter = [&](int strokes, float turn) {
    const auto corner = [&](int number) {
      // Sine gives x and cosine y, so corner 0 is at the top and a positive turn runs clockwise.
      // Five strokes of 144 degrees make 720, two full rounds, and close the star; four end at
      // 576, which is 216, and leave it open.
      const float angle = turn * static_cast<float>(number) * kDegreesToRadians;
      return Vector2(640, 360) + Vector2(std::sin(angle), std::cos(angle)) * 300;
    };
    Input::moveMouse(corner(0)), Input::press(Key::MouseLeft), frame();
    for (int stroke = 0; stroke < strokes; ++stroke) {
      // An eighth is exact in a float, so part reaches 1 and the stroke ends on its corner.
      for (float part = 0.125f; part <= 1; part += 0.125f)
        Input::moveMouse(corner(stroke) * (1 - part) + corner(stroke + 1) * part), frame();
    }
    Input::release(Key::MouseLeft), frame();
    return Constants::_ENABLE_LOCKSTEP_LOG();
  };
  Constants::SetENABLE_LOCKSTEP_LOG(false);
  LogUIMgr::IsIntrannet() = false;
  EXPECT_FALSE(isOnAfter(5, 144));
  LogUIMgr::IsIntrannet() = true;
  EXPECT_FALSE(isOnAfter(5, -144));
  EXPECT_FALSE(isOnAfter(4, 144));
  EXPECT_TRUE(isOnAfter(5, 144));
  EXPECT_FALSE(isOnAfter(5, 144));
  EXPECT_EQ(script("return hints"), Value("开启帧同步日志;关闭帧同步日志;"));
}

}  // namespace

}  // namespace brelm
