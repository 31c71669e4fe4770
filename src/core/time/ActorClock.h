#pragma once
#include "math/VInt.h"

namespace brelm {

/// The clock that actors, timers and all battle logic go by: seconds of game time, or on lockstep maps the battle's
/// logic time, 0 there until the first server frame has set it.
struct ActorClock {
  static VInt Now();
  static void Set(VInt time);
};

}  // namespace brelm
