#pragma once
#include <cstdint>

namespace engine {

/// All clocks of the process. They come from one source and move together at the beginning of each frame; `realTime`
/// and the wall clock move on inside it. Any thread may read them.
///
/// Internally time is counted in whole ticks of 100 ns, so that 50 steps of 0.02 seconds are exactly one second.
class Clock {
 public:
  static constexpr int64_t kTicksPerSecond = 10'000'000;

  /// Number of the present frame, from 1.
  static int frameCount();
  /// Seconds since the frame before, scaled and as they were. Never capped.
  static float delta();
  static float unscaledDelta();
  /// Seconds since the start at the beginning of this frame, scaled and as they were.
  static double time();
  static double unscaledTime();
  /// Seconds since the start, now.
  static double realTime();

  /// 1 unless set; 0 stops scaled time and the fixed steps, nothing else. Below 0 throws InvalidArgument.
  static float timeScale();
  static void setTimeScale(float scale);
  /// Seconds of one fixed step: 0.02.
  static float fixedStep();
  /// Scaled time up to which fixed steps have run.
  static double fixedTime();

  /// Wall clock: ticks since the beginning of the year 1.
  static int64_t utcTicks();
  static int64_t localTicks();
  /// Seconds by which local time is ahead of UTC at that moment, daylight saving included.
  static int zoneOffset(int64_t utcTicks);
  /// Milliseconds since 1970, UTC.
  static int64_t unixMilliseconds();

  // ---- For tests

  /// From now on time stands still, where the last frame has left it, until `advance`.
  static void manual();
  static void advance(double seconds);
  /// Sets the wall clock alone; it goes on from there.
  static void setUtcTicks(int64_t ticks);
  /// Fixes the zone, without daylight saving.
  static void setZoneOffset(int seconds);

 private:
  friend class FrameLoop;
  friend class RoutineRunner;
  /// Time of this frame, scaled or as it was.
  static int64_t frameTicks(bool scaled);
  /// Moves all clocks on to a new frame.
  static void beginFrame();
  /// Takes one fixed step out of the time that has passed, if there is enough.
  static bool takeFixedStep();
};

}  // namespace engine
