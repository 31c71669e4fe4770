#pragma once
#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/scene/Routine.h"

namespace engine {

/// What all copies of a Routine share.
class Routine::State : public Object {
 public:
  explicit State(std::coroutine_handle<promise_type> function) : function(function) {}
  ~State() override {
    if (function) function.destroy();
  }
  /// Runs the function to its next wait; true when it has come to its end or was stopped meanwhile.
  bool resume();
  /// Frees the function with all that it holds, then lets go on who waited for it.
  void finish();
  void stop();

  std::coroutine_handle<promise_type> function;
  /// The component that it was started on, if it was.
  Ptr<Component> host;
  std::string method;
  bool isBegun = false, isResuming = false, isStopped = false, isEnded = false;

  // When the present wait is over.
  int afterFrame = 0, afterEnd = 0;
  int64_t dueTicks = 0;
  /// Routines that go on when this one ends.
  std::vector<Ptr<State>> waiting;
  /// One that this routine began by waiting for it, and which ends with it.
  Ptr<State> inner;
};

/// Runs the routines that were started on components, in the order of their start. Inner part of this folder.
class RoutineRunner {
 public:
  static void start(Component& host, const Routine& routine, const std::string& method);
  /// All of the component's routines or, with a name, those started by it.
  static void stopAll(Component& host, const std::string* method = nullptr);

  /// Those that wait for a frame or for time.
  static void continueInFrame();
  static void continueAtEnd();

 private:
  friend class Routine::State;
  struct List;
  /// Runs on as long as the routine need not wait.
  static void advance(Routine::State& routine);
  /// False when what the routine wants to wait for is there already.
  static bool beginWait(Routine::State& routine);
  template <class IsDue>
  static void continueWhere(IsDue isDue);
};

}  // namespace engine
