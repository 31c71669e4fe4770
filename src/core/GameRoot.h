#pragma once
#include "core/TimeScaleEvent.h"

namespace brelm {

/// Drives the running game.
class GameRoot {
 public:
  /// Seconds that have passed since the start of the process, summed up frame by frame.
  struct Clocks {
    float m_gameTime = 0;
    /// Runs on while the game is paused.
    float m_realTime = 0;
    /// Knows no time scale.
    float m_unScaledRealTime = 0;
  };
  static Clocks& Time() { return processState<Clocks>(); }

  /// What the pause is to restore when it ends has gone back to normal meanwhile.
  static void RevertTimeScale(const TimeScaleEvent& request);
};

}  // namespace brelm
