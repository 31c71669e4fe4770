#include "actors/components/ActorAttributeComponent.h"
#include "actors/states/ActorStateType.h"
#include "client/Player.h"
#include "engine/scene/SceneObject.h"
#include "view/input/FightInput.h"
#include "view/input/gamepad/FlydigiSdk.h"

namespace brelm {

namespace {

struct Hands : testing::Test, Player {
  void SetUp() override { sitDown(); }
  Vector3 wayWith(std::initializer_list<Key> keys) {
    const Vector3 start = hero()->GetPosition();
    for (const Key key : keys) Input::press(key);
    run(0.4);
    for (const Key key : keys) Input::release(key);
    run(0.2);
    return hero()->GetPosition() - start;
  }
};

TEST_F(Hands, KeysMoveTheHeroAsTheCameraLooks) {
  EXPECT_GT(wayWith({Key::W}).z, 1);
  EXPECT_EQ(hero()->StateType, ActorStateType::Idle);
  EXPECT_LT(wayWith({Key::W, Key::S}).z, -0.5f);
  hero()->attributeComponent->m_isChaos = true;
  EXPECT_GT(wayWith({Key::A}).x, 0.5f);
  hero()->attributeComponent->m_isChaos = false;

  Input::press(Key::E), run(0.5), Input::release(Key::E), run(0.3);
  const Vector3 view = camera().transform()->forward();
  EXPECT_GT(view.x, 0.2f);
  EXPECT_GT(Vector3::dot(wayWith({Key::W}).normalized(), Vector3(view.x, 0, view.z).normalized()), 0.95f);
}

TEST_F(Hands, TheEndOfAPauseDoesNotUndoALock) {
  EventSys::AddEventNow(EEventType::EnableControllerInput, box(false), box(0));
  EventSys::AddEventNow(EEventType::GamePause, box(false));
  EXPECT_LT(wayWith({Key::W, Key::J}).length(), 0.01f);
  EXPECT_EQ(playing(), 0);
  EventSys::AddEventNow(EEventType::EnableControllerInput, box(true));
  EXPECT_GT(wayWith({Key::W}).z, 1);
}

TEST_F(Hands, AGuardThatIsLetGoInTheFrameOfAnotherKeyEnds) {
  Input::press(Key::Space), run(0.3);
  ASSERT_EQ(hero()->StateType, ActorStateType::Block);
  Input::release(Key::Space), Input::press(Key::Tab), run(0.5);
  EXPECT_EQ(hero()->StateType, ActorStateType::Idle);
}

TEST_F(Hands, WhatADeviceHeldIsLetGoWithTheFocus) {
  for (const Key key : {Key::W, Key::Space}) {
    ThirdInputMgr::Instance()->SwitchInput(THIRD_INPUT_TYPE::KEYWORD);
    Input::press(key), run(0.3);
    ASSERT_NE(hero()->StateType, ActorStateType::Idle);
    ThirdInputMgr::Instance()->OnApplication(false);
    run(0.5);
    EXPECT_EQ(hero()->StateType, ActorStateType::Idle);
    Input::release(key);
  }
}

}  // namespace

}  // namespace brelm
