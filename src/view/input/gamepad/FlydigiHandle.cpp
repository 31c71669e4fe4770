#include "view/input/gamepad/FlydigiHandle.h"

#include "view/input/gamepad/FlydigiMessages.h"
#include "view/input/gamepad/FlydigiSdk.h"

namespace brelm {

void FlydigiHandle::Init(ThirdInputMgr* manager) {
  ThirdInputBase::Init(manager);
  const Ptr<FlydigiSdk>& sdk = FlydigiSdk::Instance();
  // A restart has destroyed the receiver, but not the SDK.
  FlydigiSdkCallBack::Init();
  sdk->Init();
  sdk->ConnectEvent = [](const std::string& /*status*/) {};
}

void FlydigiHandle::Connect() {
  RegisterFlydigiEvent();
  if (const Ptr<FlydigiSdk>& sdk = FlydigiSdk::Instance(); !sdk->IsConnect()) sdk->ConnectGamepad();
}

void FlydigiHandle::Disconnect() {
  UnRegisterFlydigiEvent();
  if (const Ptr<FlydigiSdk>& sdk = FlydigiSdk::Instance(); sdk->IsConnect()) sdk->DisConnectGamepad();
}

void FlydigiHandle::RegisterFlydigiEvent() {
  FlydigiSdk::Instance()->KeyPressEvent = bind(this, &FlydigiHandle::FlykeyPressEvent);
  FlydigiSdk::Instance()->AxisEvent = bind(this, &FlydigiHandle::FlyAxisEvent);
}

void FlydigiHandle::UnRegisterFlydigiEvent() {
  FlydigiSdk::Instance()->KeyPressEvent = nullptr;
  FlydigiSdk::Instance()->AxisEvent = nullptr;
}

void FlydigiHandle::FlykeyPressEvent(const std::string& payload) {
  using enum FlydigiKeyCode;
  using enum ThirdInputMgr::KEYWORD_TYPE;
  constexpr std::pair<FlydigiKeyCode, ThirdInputMgr::KEYWORD_TYPE> kButtons[] = {
      {BTN_X, NORMAL_ATTACK},     {BTN_Y, ENERGIA_ATTACK}, {BTN_B, PEERLESS},   {BTN_A, DODGE},
      {BTN_RB, EX_SKILL},         {BTN_RT, COMBINE_SKILL}, {BTN_LB, BLOCK},     {BTN_LT, LOCK},
      {BTN_THUMBR, CHANGE_MOUNT}, {DPAD_UP, ROLE_1},       {DPAD_DOWN, ROLE_2}, {DPAD_LEFT, ROLE_3},
      {DPAD_RIGHT, ROLE_4},       {BTN_START, PAUSE},
  };
  const std::optional<KeyPressData> press = KeyPressData::CreateFromJSON(payload);
  if (!InputMgr || !press) return;
  for (const auto& [button, word] : kButtons) {
    if (button == press->keyCode) InputMgr->KeywordInputHandle(word, press->pressed);
  }
}

void FlydigiHandle::FlyAxisEvent(const std::string& payload) {
  const std::optional<AxisData> axis = AxisData::CreateFromJSON(payload);
  if (!InputMgr || !axis) return;
  const Vector2 value(axis->x, -axis->y);
  if (axis->axisCode == FlydigiKeyCode::DPAD_THUMBSTICK_L)
    InputMgr->AxisInputHandle(ThirdInputMgr::AXIS_TYPE::LEFT, value);
  if (axis->axisCode == FlydigiKeyCode::DPAD_THUMBSTICK_R)
    InputMgr->AxisInputHandle(ThirdInputMgr::AXIS_TYPE::RIGHT, value);
}

}  // namespace brelm
