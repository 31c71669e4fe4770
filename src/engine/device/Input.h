#pragma once
#include <string>

#include "engine/base/Containers.h"
#include "engine/math/Vector3.h"

namespace engine {

enum class TouchPhase { Began, Moved, Stationary, Ended, Canceled };

/// A finger on the screen, in pixels from the bottom left.
struct Touch {
  int finger = 0;
  TouchPhase phase = TouchPhase::Began;
  Vector2 position;
  /// The way since the frame before.
  Vector2 delta;
};

/// Keys, and buttons of the mouse.
// clang-format off
enum class Key {
  A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
  Digit0, Digit1, Digit2, Digit3, Digit4, Digit5, Digit6, Digit7, Digit8, Digit9,
  F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12,
  Left, Right, Up, Down, Home, End, Tab, Space, Return, Escape, Backspace, Delete, Shift, Control, Alt,
  MouseLeft, MouseRight, MouseMiddle,
};
// clang-format on

/// What the senses of the device read. Whoever stands for the device writes it.
struct Sensors {
  bool gyroscopeEnabled = false;
  /// Seconds between two readings of the gyroscope.
  float gyroscopeInterval = 0.02f;
  /// In radians per second, as measured and without the sensor's drift.
  Vector3 rotationRate, rotationRateUnbiased;
  /// In units of gravity: what the player does to the device, and that together with gravity.
  Vector3 userAcceleration, acceleration;
};

/// Touches, mouse, keys and sensors as they are in this frame.
class Input {
 public:
  static const List<Touch>& touches();
  /// It goes where the first finger goes.
  static Vector2 mousePosition();
  /// What was turned in this frame, the wheel for instance: "Mouse ScrollWheel". 0 for all others.
  static float axis(const std::string& name);
  static bool isHeld(Key key);
  /// Any key, button or finger.
  static bool isAnyHeld();
  static bool wentDown(Key key);
  static bool wentUp(Key key);
  /// Characters that were typed in this frame; among them the keys that change a text, "\b" for Backspace and "\r" for
  /// Return, each in its place.
  static const std::string& typedText();
  static Sensors& sensors();

  // ---- For whoever stands for the device, tests above all: events, to be seen from the next frame on. Nothing is
  // swallowed: a key that is pressed and released at once is down in one frame and up in the next. Phases of a touch
  // that follow from time alone come by themselves.

  static void touch(int finger, TouchPhase phase, const Vector2& position);
  static void moveMouse(const Vector2& position);
  static void turn(const std::string& axis, float amount);
  /// A key that is held already repeats: that counts for text only.
  static void press(Key key);
  static void release(Key key);
  static void type(const std::string& text);

  /// Takes over the events that have come. Called by the frame loop.
  static void beginFrame();
};

}  // namespace engine
