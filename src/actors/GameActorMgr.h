#pragma once
#include "math/VInt.h"

namespace brelm {

/// The registry of all actors, and their clock.
class GameActorMgr {
 public:
  /// Seconds of game time: the battle's logic time on lockstep maps, elsewhere the scaled time of the frames.
  static VInt& m_fActorTime() { return processState<ActorClock>().time; }

 private:
  struct ActorClock {
    VInt time;
  };
};

}  // namespace brelm
