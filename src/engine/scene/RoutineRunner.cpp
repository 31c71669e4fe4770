/*
 * Runs the routines that were started on components. start puts a routine into a list of the
 * process and runs it to its first wait at once; beginWait notes when that wait is over. Waits for
 * a frame or for time are checked by continueInFrame, those for the end of a frame by
 * continueAtEnd, while requests and other routines call advance themselves when they are done.
 * Ended routines stay in the list until the next pass has gone through it.
 */
#include "engine/scene/RoutineRunner.h"

#include <cmath>

#include "engine/base/ProcessState.h"
#include "engine/math/Scalars.h"
#include "engine/scene/Clock.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/FrameTimes.h"
#include "engine/scene/ObjectLife.h"
#include "engine/scene/Request.h"

namespace engine {

struct RoutineRunner::List {
  std::vector<Ptr<Routine::State>> routines;
  /// How often the end of a frame has come.
  int ends = 0;

  // A routine and what it waits for hold each other.
  ~List() { stop(routines); }
  /// Marks all first: the end of one must not wake another.
  static void stop(const std::vector<Ptr<Routine::State>>& routines) {
    for (const auto& routine : routines) routine.raw()->isStopped = true;
    for (const auto& routine : routines) routine.raw()->stop();
  }
};

void RoutineRunner::start(Component& host, const Routine& routine, const std::string& method) {
  ObjectLife::checkThread();
  Routine::State* state = routine.state_.raw();
  if (!state || state->isEnded) return;
  if (state->isBegun) throw InvalidOperation("a routine can be started only once");
  const SceneObject* object = host.object().get();
  if (!object || !object->isActive() || host.isGone()) {
    Log::error(concat("no routine can run on \"", object ? object->name() : "", "\", which is not active"), &host);
    // Ends the routine although it has not begun, so isDone is true for its owner and whoever
    // waits for it goes on.
    state->stop();
    return;
  }
  state->host = &host;
  state->method = method;
  host.hasRoutines_ = true;
  processState<List>().routines.push_back(state);
  advance(*state);
}

void RoutineRunner::stopAll(Component& host, const std::string* method) {
  if (!host.hasRoutines_) return;
  // The flag spares components without routines the search through the list. With a name it stays
  // set, since routines started by other names may remain.
  if (!method) host.hasRoutines_ = false;
  // Collected first, because ending a routine runs destructors and wakes others, which may start
  // routines and change the list.
  std::vector<Ptr<Routine::State>> stopping;
  for (const auto& routine : processState<List>().routines) {
    if (routine.raw()->host.raw() == &host && (!method || routine.raw()->method == *method))
      stopping.push_back(routine);
  }
  List::stop(stopping);
}

void RoutineRunner::advance(Routine::State& routine) {
  // Late calls are normal: a request may complete after the routine that waited for it was
  // stopped.
  if (routine.isEnded || routine.isStopped || routine.isResuming) return;
  const Ptr<Routine::State> held(&routine);
  // finish clears routine.host, so the component is held here for the whole run.
  const Ptr<Component> host = routine.host;
  const FrameTimes::Part part(typeid(*host.raw()));
  // A wait that is over already leads straight to the next resume. This is a loop and not a
  // recursion, so many such waits in a row do not deepen the stack.
  for (;;) {
    if (!routine.resume()) {
      if (beginWait(routine)) return;
      continue;
    }
    if (const std::exception_ptr error = routine.function.promise().error) {
      runCallback(*host.raw(), [&] { std::rethrow_exception(error); });
    }
    routine.finish();
    return;
  }
}

bool RoutineRunner::beginWait(Routine::State& routine) {
  const Wait wait = routine.function.promise().wait;
  routine.afterFrame = FrameLoop::number();
  switch (wait.kind) {
    case Wait::Kind::Frame:
      // The time test is then met at any time, and afterFrame alone decides.
      routine.dueTicks = INT64_MIN;
      return true;
    case Wait::Kind::Seconds:
    case Wait::Kind::RealSeconds:
      // Counted from the time of this frame, not from the moment of the call. A wait of 0 seconds
      // or less is due by time at once, but afterFrame still puts it off to a later frame.
      routine.dueTicks =
          truncateTo<int64_t>(static_cast<double>(Clock::frameTicks(wait.kind == Wait::Kind::Seconds)) +
                              std::round(wait.seconds * Clock::kTicksPerSecond));
      return true;
    case Wait::Kind::EndOfFrame:
      // If ends is 7 now, the next end makes it 8, and 7 < 8 lets the routine go on. One that
      // begins this wait during that pass stores 8 and stays until 9.
      routine.afterEnd = processState<List>().ends;
      return true;
    case Wait::Kind::Request: {
      auto& request = static_cast<Request&>(*wait.object.raw());
      if (request.isDone()) return false;
      request.addCompleted([held = Ptr<Routine::State>(&routine)](const Ptr<Request>&) { advance(*held.raw()); });
      return true;
    }
    case Wait::Kind::Routine: {
      auto* inner = static_cast<Routine::State*>(wait.object.raw());
      if (!inner || inner->isEnded) return false;
      if (!inner->isBegun) {
        // Set before the start, so that if this routine is ended meanwhile, finish stops the inner
        // one too. In that case the result below is true, and advance does not resume a destroyed
        // coroutine.
        routine.inner = inner;
        start(*routine.host.raw(), Routine(inner), "");
        // One that ends at once wakes nobody: a loop over many of them stays a loop.
        if (inner->isEnded) return routine.isEnded;
      }
      inner->waiting.push_back(&routine);
      return true;
    }
  }
  return true;
}

template <class IsDue>
void RoutineRunner::continueWhere(IsDue isDue) {
  auto& routines = processState<List>().routines;
  // The count is taken once, so routines started during the pass are not visited in it. They may
  // make the vector move its storage, hence the index and the copied Ptr.
  const size_t count = routines.size();
  for (size_t i = 0; i < count; ++i) {
    const Ptr<Routine::State> routine = routines[i];
    if (!routine.raw()->isEnded && isDue(*routine.raw(), routine.raw()->function.promise().wait.kind)) {
      advance(*routine.raw());
    }
  }
  std::erase_if(routines, [](const auto& routine) { return routine.raw()->isEnded; });
}

void RoutineRunner::continueInFrame() {
  const int frame = FrameLoop::number();
  const int64_t scaled = Clock::frameTicks(true), real = Clock::frameTicks(false);
  continueWhere([=](const Routine::State& routine, Wait::Kind kind) {
    // Relies on the order of Kind: Frame, Seconds and RealSeconds come before the kinds that are
    // continued elsewhere. A wait begun in frame 5 is passed over in frame 5 and looked at from
    // frame 6 on.
    if (kind > Wait::Kind::RealSeconds || routine.afterFrame >= frame) return false;
    return routine.dueTicks <= (kind == Wait::Kind::RealSeconds ? real : scaled);
  });
}

void RoutineRunner::continueAtEnd() {
  const int end = ++processState<List>().ends;
  continueWhere([=](const Routine::State& routine, Wait::Kind kind) {
    return kind == Wait::Kind::EndOfFrame && routine.afterEnd < end;
  });
}

}  // namespace engine
