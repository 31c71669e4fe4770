#include <gmock/gmock.h>

#include "core/events/EventSys.h"
#include "engine/device/DeviceActions.h"
#include "engine/device/DeviceFacts.h"
#include "engine/device/Input.h"
#include "engine/scene/SceneObject.h"
#include "engine/testing/TestStage.h"
#include "lua/CacheLuaVariable.h"
#include "view/audio/VibrateComponent.h"
#include "view/audio/VibrateSys.h"

namespace brelm {

namespace {

TEST(Vibration, ASkillShakesThePhoneIfThePlayerWantsIt) {
  TestStage stage;
  DeviceFacts::current().platform = Platform::Android;
  const auto vibration = make<VibrateSys>();
  vibration->Init();
  for (const auto& [isWanted, strength] : {std::pair{false, 1}, {true, 0}, {true, 2}, {true, 4}}) {
    CacheLuaVariable::Shared().m_isOpenVibrate = isWanted;
    EventSys::AddEventNow(EEventType::PhoneVibrate, box(strength), box(300));
  }
  EXPECT_THAT(DeviceActions::wishes(), testing::ElementsAre("vibrate 5 300"));
  vibration->Release();
}

TEST(Vibration, AShakeIsToldOnceEachTimeItIsAskedFor) {
  TestStage stage;
  const auto shake = SceneObject::create()->addComponent<VibrateComponent>();
  shake->Init(1.5f, [] { TestStage::note("shaken"); });
  shake->SetNeedCheck(true);
  for (const float pull : {1.4f, 2.8f, 1.2f, 9.f}) {
    Input::sensors().acceleration = {pull, 0, 0};
    TestStage::note(concat(pull));
    stage.frame();
  }
  EXPECT_EQ(TestStage::takeCalls(), "1.4 2.8 1.2 shaken 9");
}

}  // namespace

}  // namespace brelm
