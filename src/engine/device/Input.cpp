#include "engine/device/Input.h"

#include <deque>
#include <set>

#include "engine/base/ProcessState.h"

namespace engine {
namespace {

bool hasGone(const Touch& touch) { return touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Canceled; }

struct KeyState {
  bool isHeld = false, wentDown = false, wentUp = false;
};

struct State {
  List<Touch> touches;
  Vector2 mouse;
  OrderedMap<std::string, float> axes;
  OrderedMap<Key, KeyState> keys;
  std::string typed;
  Sensors sensors;

  /// Each event tells whether this frame can still take it.
  struct Event {
    /// Fingers and keys by a number of their own: a later event does not overtake an earlier one.
    int source;
    Delegate<bool(State&)> apply;
  };
  std::deque<Event> events;

  Touch* find(int finger) {
    for (Touch& touch : touches) {
      if (touch.finger == finger) return &touch;
    }
    return nullptr;
  }

  bool take(int finger, TouchPhase phase, const Vector2& position) {
    Touch* touch = find(finger);
    if (phase == TouchPhase::Began) {
      if (touch) return !hasGone(*touch);
      touches.add({finger, phase, position, {}});
      leadMouse();
      return true;
    }
    // A finger that was never put down cannot move.
    if (!touch) return true;
    const bool goesOn = touch->phase == TouchPhase::Moved && phase == TouchPhase::Moved;
    if (touch->phase != TouchPhase::Stationary && !goesOn) return false;
    touch->delta += position - touch->position;
    touch->position = position;
    touch->phase = phase;
    leadMouse();
    return true;
  }
  void leadMouse() { mouse = touches.front().position; }

  bool take(Key key, bool isDown) {
    KeyState& state = keys[key];
    if (state.isHeld == isDown) return true;
    if (state.wentDown || state.wentUp) return false;
    state.isHeld = isDown;
    (isDown ? state.wentDown : state.wentUp) = true;
    return true;
  }

  void age() {
    touches.removeIf(&hasGone);
    for (Touch& touch : touches) {
      touch.phase = TouchPhase::Stationary;
      touch.delta = {};
    }
    for (auto& [key, state] : keys) state.wentDown = state.wentUp = false;
    axes.clear();
    typed.clear();
  }
};

/// Events that no other one has to wait for.
constexpr int kAlone = -1;
int sourceOf(Key key) { return static_cast<int>(key) * 2; }
int sourceOf(int finger) { return finger * 2 + 1; }

State& state() { return processState<State>(); }
void queue(int source, Delegate<bool(State&)> apply) { state().events.push_back({source, std::move(apply)}); }

}  // namespace

const List<Touch>& Input::touches() { return state().touches; }
Vector2 Input::mousePosition() { return state().mouse; }
float Input::axis(const std::string& name) { return state().axes.valueOr(name, 0); }
bool Input::isHeld(Key key) { return state().keys.valueOr(key, {}).isHeld; }
bool Input::isAnyHeld() {
  const State& now = state();
  return !now.touches.empty() ||
         std::any_of(now.keys.begin(), now.keys.end(), [](const auto& key) { return key.second.isHeld; });
}
bool Input::wentDown(Key key) { return state().keys.valueOr(key, {}).wentDown; }
bool Input::wentUp(Key key) { return state().keys.valueOr(key, {}).wentUp; }
const std::string& Input::typedText() { return state().typed; }
Sensors& Input::sensors() { return state().sensors; }

void Input::touch(int finger, TouchPhase phase, const Vector2& position) {
  queue(sourceOf(finger), [=](State& state) { return state.take(finger, phase, position); });
}
void Input::moveMouse(const Vector2& position) {
  queue(kAlone, [=](State& state) {
    state.mouse = position;
    return true;
  });
}
void Input::turn(const std::string& axis, float amount) {
  queue(kAlone, [=](State& state) {
    state.axes[axis] += amount;
    return true;
  });
}
void Input::press(Key key) {
  if (key == Key::Backspace) type("\b");
  if (key == Key::Return) type("\r");
  queue(sourceOf(key), [=](State& state) { return state.take(key, true); });
}
void Input::release(Key key) {
  queue(sourceOf(key), [=](State& state) { return state.take(key, false); });
}
void Input::type(const std::string& text) {
  queue(kAlone, [=](State& state) {
    state.typed += text;
    return true;
  });
}

void Input::beginFrame() {
  State& now = state();
  now.age();
  std::set<int> waiting;
  std::deque<State::Event> left;
  for (State::Event& event : std::exchange(now.events, {})) {
    if (!waiting.contains(event.source) && event.apply(now)) continue;
    waiting.insert(event.source);
    left.push_back(std::move(event));
  }
  now.events = std::move(left);
}

}  // namespace engine
