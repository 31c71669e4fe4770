#pragma once
#include <coroutine>
#include <exception>
#include <type_traits>

#include "engine/base/Ptr.h"

namespace engine {

class Component;
class Request;
class Routine;

/// What a routine waits for before it goes on.
class Wait {
 public:
  enum class Kind { Frame, Seconds, RealSeconds, EndOfFrame, Request, Routine };

  /// Any number waits for the next frame.
  template <class Number, class = std::enable_if_t<std::is_arithmetic_v<Number>>>
  Wait(Number) {}
  Wait(Kind kind, double seconds = 0) : kind(kind), seconds(seconds) {}
  /// Goes on right after its completion; none waits for the next frame.
  template <class T, class = std::enable_if_t<std::is_base_of_v<engine::Request, T>>>
  Wait(const Ptr<T>& request) : kind(request ? Kind::Request : Kind::Frame), object(request) {}
  /// Goes on right after its end. One that has not begun is started on the same component.
  Wait(const engine::Routine& routine);

  Kind kind = Kind::Frame;
  double seconds = 0;
  Ptr<Object> object;
};

/// The routine step of the next frame.
inline const Wait::Kind nextFrame = Wait::Kind::Frame;
/// The end of this frame, or of the next if this one has come there already.
inline const Wait::Kind endOfFrame = Wait::Kind::EndOfFrame;
/// The first later frame in which so much game time, or real time, has passed.
inline Wait seconds(double seconds) { return {Wait::Kind::Seconds, seconds}; }
inline Wait realSeconds(double seconds) { return {Wait::Kind::RealSeconds, seconds}; }

/// Work that is written in one piece and runs over many frames. A function that returns Routine and waits with
/// `co_yield` is one:
///
///   Routine Door::open(float width) {
///     for (float gap = 0; gap < width; gap += speed * Clock::delta()) {
///       setGap(gap);
///       co_yield nextFrame;
///     }
///     co_yield seconds(2);
///   }
///   startRoutine(open(1.5f));
///
/// Take arguments by value: references into the caller die with the first wait, and so do the captures of a lambda.
/// The function begins when the routine is started or first stepped. All copies of a Routine stand for the same one.
class Routine {
 public:
  struct promise_type;

  /// One that has ended.
  Routine() = default;

  bool isDone() const noexcept;
  /// Runs on to the next wait, whatever the routine waits for; false when it has ended. Errors come out of this call
  /// and end the routine.
  bool step();
  /// Ends the routine. One that stops itself runs on to its next wait.
  void stop();
  /// What it waits for now.
  Wait wait() const;

  friend bool operator==(const Routine& a, const Routine& b) noexcept {
    return a.state_.identity() == b.state_.identity();
  }

 private:
  friend class RoutineRunner;
  friend class Wait;
  class State;
  explicit Routine(Ptr<State> state) : state_(std::move(state)) {}
  Ptr<State> state_;
};

/// What the compiler asks of a function that returns Routine.
struct Routine::promise_type {
  Routine get_return_object();
  std::suspend_always initial_suspend() noexcept { return {}; }
  std::suspend_always final_suspend() noexcept { return {}; }
  std::suspend_always yield_value(Wait next) {
    wait = std::move(next);
    return {};
  }
  void return_void() noexcept {}
  void unhandled_exception() noexcept { error = std::current_exception(); }

  Wait wait = nextFrame;
  std::exception_ptr error;
};

}  // namespace engine
