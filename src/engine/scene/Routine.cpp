/*
 * Steps a coroutine and ends it. All copies of a Routine share one State, which owns the
 * coroutine; resume runs it to its next wait, and finish destroys it and wakes those who waited. A
 * routine without a host is driven by its owner through step, one with a host by RoutineRunner.
 */
#include "engine/scene/Routine.h"

#include "engine/base/Error.h"
#include "engine/scene/RoutineRunner.h"

namespace engine {

Wait::Wait(const engine::Routine& routine) : kind(Kind::Routine), object(routine.state_) {}

Routine Routine::promise_type::get_return_object() {
  return Routine(make<State>(std::coroutine_handle<promise_type>::from_promise(*this)));
}

bool Routine::isDone() const noexcept { return !state_.raw() || state_.raw()->isEnded; }

bool Routine::step() {
  if (isDone()) return false;
  if (state_->host.raw()) throw InvalidOperation("a routine that was started on a component runs by itself");
  if (!state_->resume()) return true;
  // The error lives in the promise, which finish destroys with the coroutine, so it is copied out
  // first.
  const std::exception_ptr error = state_->function.promise().error;
  state_->finish();
  if (error) std::rethrow_exception(error);
  return false;
}

void Routine::stop() {
  if (!isDone()) state_->stop();
}

Wait Routine::wait() const { return isDone() ? Wait(nextFrame) : state_->function.promise().wait; }

bool Routine::State::resume() {
  if (isResuming) throw InvalidOperation("a routine cannot step itself");
  const Ptr<State> held(this);
  isBegun = isResuming = true;
  function.resume();
  isResuming = false;
  return isStopped || function.done();
}

void Routine::State::stop() {
  isStopped = true;
  // A running coroutine must not be destroyed. If the routine stops itself, only the mark is set;
  // resume then returns true at the next wait, and its caller calls finish.
  if (!isResuming && !isEnded) finish();
}

void Routine::State::finish() {
  const Ptr<State> held(this);
  isEnded = true;
  // isEnded is set and function emptied before the destruction, so destructors of the coroutine's
  // locals that ask for this routine find it ended, and ~State does not destroy it twice.
  std::exchange(function, nullptr).destroy();
  if (inner.raw()) inner.raw()->stop();
  host = nullptr;
  for (const Ptr<State>& one : std::exchange(waiting, {})) RoutineRunner::advance(*one.raw());
}

}  // namespace engine
