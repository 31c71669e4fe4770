#include "view/input/KeyboardInput.h"

#include "engine/device/Input.h"
#include "engine/scene/Clock.h"

namespace brelm {

namespace {

using KeyWord = ThirdInputMgr::KEYWORD_TYPE;

/// The order in which keys count that go down in one frame.
constexpr std::pair<Key, KeyWord> kKeyWords[] = {
    {Key::L, KeyWord::PEERLESS},    {Key::J, KeyWord::NORMAL_ATTACK}, {Key::I, KeyWord::ENERGIA_ATTACK},
    {Key::Y, KeyWord::EX_SKILL},    {Key::N, KeyWord::DODGE},         {Key::O, KeyWord::COMBINE_SKILL},
    {Key::Tab, KeyWord::LOCK},      {Key::Space, KeyWord::BLOCK},     {Key::X, KeyWord::CHANGE_MOUNT},
    {Key::Digit1, KeyWord::ROLE_1}, {Key::Digit2, KeyWord::ROLE_2},   {Key::Digit3, KeyWord::ROLE_3},
    {Key::Digit4, KeyWord::ROLE_4},
};

/// How many steps the camera turns in this frame: as far in a second at any rate. A hitch does not throw it round.
float cameraSteps() {
  constexpr float kStepsPerSecond = 30, kLongestFrame = 0.1f;
  return std::min(Clock::unscaledDelta(), kLongestFrame) * kStepsPerSecond;
}

float axisOfKeys(Key negative, Key positive) {
  return Input::isHeld(negative) ? -1.f : Input::isHeld(positive) ? 1.f : 0.f;
}

}  // namespace

void KeyboardInput::UpdateScan() {
  if (!InputMgr) return;
  // As far as a thumb would be from the centre of the stick, in pixels.
  constexpr float kReach = 150;
  InputMgr->AxisInputHandle(ThirdInputMgr::AXIS_TYPE::LEFT,
                            Vector2(axisOfKeys(Key::A, Key::D), axisOfKeys(Key::S, Key::W)) * kReach);
  InputMgr->AxisInputHandle(ThirdInputMgr::AXIS_TYPE::RIGHT,
                            Vector2(axisOfKeys(Key::Q, Key::E), axisOfKeys(Key::Down, Key::Up)) * cameraSteps());
  KeyCodeInput();
}

void KeyboardInput::KeyCodeInput() {
  // Never lost to another key: the hero would go on guarding.
  if (Input::wentUp(Key::Space)) InputMgr->KeywordInputHandle(KeyWord::BLOCK, false);
  for (const auto& [key, word] : kKeyWords) {
    if (Input::wentDown(key)) InputMgr->KeywordInputHandle(word, true);
  }
}

}  // namespace brelm
