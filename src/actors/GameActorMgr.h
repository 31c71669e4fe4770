#pragma once
#include "math/VInt.h"

namespace brelm {

/// The registry of all actors, and their clock.
class GameActorMgr {
 public:
  /// Seconds of game time: the battle's logic time on lockstep maps, elsewhere the scaled time of the frames.
  static VInt& m_fActorTime() { return processState<ActorClock>().time; }
  /// A place is remembered to which the hero returns in the main city.
  static bool& m_hasLastHeroMainCityPos() { return processState<ActorClock>().hasLastHeroMainCityPos; }

 private:
  struct ActorClock {
    VInt time;
    bool hasLastHeroMainCityPos = false;
  };
};

}  // namespace brelm
