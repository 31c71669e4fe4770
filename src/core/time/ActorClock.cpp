/*
 * Keeps the actors' time for the process, and answers zero on a lockstep map until hasSetActorTime
 * is set.
 */
#include "core/time/ActorClock.h"

#include "core/time/LockStep.h"

namespace brelm {
namespace {

struct Hand {
  VInt time;
};

}  // namespace

VInt ActorClock::Now() {
  return LockStep::IsOn() && !LockStep::Current().hasSetActorTime ? VInt::zero : processState<Hand>().time;
}

void ActorClock::Set(VInt time) { processState<Hand>().time = time; }

}  // namespace brelm
