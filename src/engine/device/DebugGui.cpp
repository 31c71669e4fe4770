/*
 * Notes each control in a list as it is asked for, and matches it by its text with the clicks and
 * entries left for it. These wait, over any number of frames, until a control of that text takes
 * them. The depth is a counter that groups raise and lower; starting a frame clears only the list.
 */
#include "engine/device/DebugGui.h"

#include <algorithm>

#include "engine/base/ProcessState.h"
#include "engine/base/Text.h"

namespace engine {
namespace {

struct State {
  List<DebugGui::Control> controls;
  int depth = 0;
  List<std::string> clicks;
  OrderedMap<std::string, std::string> entries;

  void add(DebugGui::Kind kind, const std::string& text, const std::string& value = "", const Rect& place = {}) {
    controls.add({kind, text, value, depth, place});
  }
  /// What the user has entered since, or the present value.
  std::string entered(const std::string& name, const std::string& value) {
    const std::string result = entries.valueOr(name, value);
    // Taken out at once, so that an entry counts for a single call.
    entries.remove(name);
    return result;
  }
};

State& state() { return processState<State>(); }

}  // namespace

void DebugGui::label(const std::string& text) { state().add(Kind::Label, text); }

bool DebugGui::button(const std::string& text) {
  state().add(Kind::Button, text);
  return state().clicks.remove(text);
}

bool DebugGui::toggle(const std::string& text, bool value) {
  // Turned before it is noted, so the list shows the new value.
  if (state().clicks.remove(text)) value = !value;
  state().add(Kind::Toggle, text, concat(value));
  return value;
}

std::string DebugGui::field(const std::string& name, const std::string& value) {
  const std::string result = state().entered(name, value);
  state().add(Kind::Field, name, result);
  return result;
}

float DebugGui::slider(const std::string& name, float value, float low, float high) {
  parseNumber(state().entered(name, ""), value);
  // Clamped after the entry is taken: 12 entered for the range 0 to 10 gives 10.
  value = std::max(low, std::min(value, high));
  state().add(Kind::Slider, name, numberText(value));
  return value;
}

DebugGui::Group::Group(Kind kind, const std::string& title, const Rect& place) {
  // Noted before the depth grows: a window at depth 0 holds its button at depth 1.
  state().add(kind, title, "", place);
  ++state().depth;
}
DebugGui::Group::~Group() { --state().depth; }

const List<DebugGui::Control>& DebugGui::controls() { return state().controls; }
void DebugGui::click(const std::string& text) { state().clicks.add(text); }
void DebugGui::enter(const std::string& name, const std::string& value) { state().entries[name] = value; }
void DebugGui::beginFrame() { state().controls.clear(); }

}  // namespace engine
