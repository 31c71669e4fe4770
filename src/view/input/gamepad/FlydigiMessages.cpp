#include "view/input/gamepad/FlydigiMessages.h"

#include <cmath>

#include "engine/data/Json.h"

namespace brelm {

namespace {

// clang-format off
constexpr std::string_view kGamepadNames[] = {
    "BTN_A", "BTN_B", "BTN_X", "BTN_Y", "BTN_LT", "BTN_RT", "BTN_LB", "BTN_RB", "BTN_SELECT", "BTN_START", "BTN_THUMBL",
    "BTN_THUMBR", "DPAD_UP", "DPAD_DOWN", "DPAD_LEFT", "DPAD_RIGHT", "BTN_BACK", "BTN_HOME", "BTN_MENU", "BTN_C",
    "BTN_Z", "BTN_M1", "BTN_M2", "BTN_M3", "BTN_M4", "BTN_M5", "BTN_M6", "AXIS_X", "AXIS_Y", "AXIS_Z", "AXIS_RZ",
    "ROULETTE_X", "ROULETTE_Y", "DPAD_THUMBSTICK_L", "DPAD_THUMBSTICK_R", "DPAD_THUMBSTICK_S", "DPAD_CROSS_KEY",
};
// clang-format on
static_assert(std::size(kGamepadNames) == static_cast<size_t>(FlydigiKeyCode::DPAD_CROSS_KEY) + 1);

class GamepadMessage {
 public:
  explicit GamepadMessage(const std::string& text) {
    try {
      json_ = Json::parse(text);
    } catch (const FormatError&) {
      // It then has no members.
    }
  }

  bool read(const char* name, FlydigiKeyCode& code) const {
    const auto* found = std::find(std::begin(kGamepadNames), std::end(kGamepadNames), upperText(text(name)));
    if (found == std::end(kGamepadNames)) return false;
    code = static_cast<FlydigiKeyCode>(found - kGamepadNames);
    return true;
  }
  bool read(const char* name, int32_t& number) const { return parseNumber(text(name), number); }
  bool read(const char* name, float& number) const { return parseNumber(text(name), number) && std::isfinite(number); }

 private:
  std::string text(const char* name) const {
    const Json* member = json_.find(name);
    return member ? member->plainText() : "";
  }
  Json json_;
};

}  // namespace

std::optional<KeyPressData> KeyPressData::CreateFromJSON(const std::string& json) {
  const GamepadMessage message(json);
  FlydigiKeyCode code{};
  int32_t state = 0;
  if (!message.read("keyCode", code) || !message.read("pressed", state)) return std::nullopt;
  return KeyPressData{code, state == 1};
}

std::optional<AxisData> AxisData::CreateFromJSON(const std::string& json) {
  const GamepadMessage message(json);
  AxisData axis{};
  if (!message.read("axisCode", axis.axisCode) || !message.read("x", axis.x) || !message.read("y", axis.y))
    return std::nullopt;
  return axis;
}

}  // namespace brelm
