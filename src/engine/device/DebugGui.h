#pragma once
#include <string>

#include "engine/base/Containers.h"
#include "engine/base/Delegate.h"
#include "engine/math/Rect.h"

namespace engine {

/// Plain controls for developers: a component asks for them anew in each `onDebugGui`, and the call answers what the
/// user did. They are not drawn but noted; tests read the notes and press the buttons.
class DebugGui {
 public:
  static void label(const std::string& text);
  /// True in the frame in which it is pressed.
  static bool button(const std::string& text);
  /// The calls below return what the user has made of the value.
  static bool toggle(const std::string& text, bool value);
  static std::string field(const std::string& name, const std::string& value);
  static float slider(const std::string& name, float value, float low, float high);

  enum class Kind { Label, Button, Toggle, Field, Slider, Row, Column, Area, Window };
  /// Controls that are asked for while the group lives stand in it. Rows and columns find their place themselves.
  class Group {
   public:
    explicit Group(Kind kind, const std::string& title = "", const Rect& place = {});
    ~Group();
    Group(const Group&) = delete;
    Group& operator=(const Group&) = delete;
  };

  // ---- For tests

  struct Control {
    Kind kind;
    std::string text, value;
    /// How many groups it stands in.
    int depth;
    Rect place;
  };
  /// Everything that was asked for in the last frame.
  static const List<Control>& controls();
  /// Presses the button or turns the toggle the next time it is asked for.
  static void click(const std::string& text);
  /// Writes into the field, or moves the slider to the number, the next time it is asked for.
  static void enter(const std::string& name, const std::string& value);

  /// Forgets the controls of the frame before. Called by the frame loop.
  static void beginFrame();
};

}  // namespace engine
