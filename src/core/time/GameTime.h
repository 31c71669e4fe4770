#pragma once
#include "Ground.h"
#include "math/VInt.h"

namespace brelm {

/// What has passed since the start of the process, summed up frame by frame by the game root, in seconds.
///
/// Doubles, as is every moment that somebody keeps to compare it later: after ten hours floats are four milliseconds
/// apart, and after a month a quarter of a second. A difference of two moments may be a float.
struct GameTime {
  static GameTime& Shared() { return processState<GameTime>(); }

  double m_gameTime = 0;
  /// Runs on while the game is paused.
  double m_realTime = 0;
  /// Knows no time scale.
  double m_unScaledRealTime = 0;
  /// The engine's number of the last frame.
  int m_frameCount = 0;

  /// Such a moment for battle logic.
  static VInt ToLogic(double seconds) { return VInt::Raw(RoundHalfEven(seconds * VIntConst::Precision)); }
};

}  // namespace brelm
