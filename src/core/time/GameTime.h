#pragma once
#include "Ground.h"

namespace brelm {

/// What has passed since the start of the process, summed up frame by frame by the game root, in seconds.
struct GameTime {
  static GameTime& Shared() { return processState<GameTime>(); }

  float m_gameTime = 0;
  /// Runs on while the game is paused.
  float m_realTime = 0;
  /// Knows no time scale.
  float m_unScaledRealTime = 0;
  /// The engine's number of the last frame.
  int m_frameCount = 0;
};

}  // namespace brelm
