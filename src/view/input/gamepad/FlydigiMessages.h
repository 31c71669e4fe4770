#pragma once
#include <optional>

#include "Ground.h"

namespace brelm {

/// The buttons and sticks of a gamepad. Messages name them, in any case of letters.
enum class FlydigiKeyCode {
  // clang-format off
  BTN_A, BTN_B, BTN_X, BTN_Y, BTN_LT, BTN_RT, BTN_LB, BTN_RB, BTN_SELECT, BTN_START, BTN_THUMBL, BTN_THUMBR,
  DPAD_UP, DPAD_DOWN, DPAD_LEFT, DPAD_RIGHT, BTN_BACK, BTN_HOME, BTN_MENU, BTN_C, BTN_Z,
  BTN_M1, BTN_M2, BTN_M3, BTN_M4, BTN_M5, BTN_M6, AXIS_X, AXIS_Y, AXIS_Z, AXIS_RZ, ROULETTE_X, ROULETTE_Y,
  DPAD_THUMBSTICK_L, DPAD_THUMBSTICK_R, DPAD_THUMBSTICK_S, DPAD_CROSS_KEY,
  // clang-format on
};

// Messages are JSON objects whose values are texts. One that is not as it should be reads as nothing.

struct KeyPressData {
  static std::optional<KeyPressData> CreateFromJSON(const std::string& json);
  FlydigiKeyCode keyCode;
  bool pressed;
};

struct AxisData {
  static std::optional<AxisData> CreateFromJSON(const std::string& json);
  FlydigiKeyCode axisCode;
  /// y counts downwards.
  float x, y;
};

}  // namespace brelm
