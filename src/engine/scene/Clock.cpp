/*
 * Keeps time as whole ticks in one process-wide state and turns them into seconds only on the way
 * out. Each frame, `beginFrame` reads the source once and moves the unscaled and scaled clocks;
 * `takeFixedStep` then lets the fixed clock catch up with scaled time, one step a call, until it
 * returns false. A manual source takes the place of both the steady and the system clock.
 */
#include "engine/scene/Clock.h"

#include <atomic>
#include <chrono>
#include <cmath>
#include <ctime>

#include "engine/base/Error.h"
#include "engine/base/ProcessState.h"

namespace engine {
namespace {

using Ticks = std::atomic<int64_t>;

constexpr int64_t kUnixEpoch = 621'355'968'000'000'000;
// Lies outside all real offsets, so that a zone fixed at 0 still counts as fixed.
constexpr int kZoneOfDevice = INT32_MIN;

template <class C>
int64_t ticksOf(std::chrono::time_point<C> now) {
  return std::chrono::duration_cast<std::chrono::duration<int64_t, std::ratio<1, Clock::kTicksPerSecond>>>(
             now.time_since_epoch())
      .count();
}
int64_t steadyTicks() { return ticksOf(std::chrono::steady_clock::now()); }
int64_t deviceUtcTicks() { return kUnixEpoch + ticksOf(std::chrono::system_clock::now()); }

int64_t toTicks(double seconds) { return std::llround(seconds * Clock::kTicksPerSecond); }
double toSeconds(int64_t ticks) { return static_cast<double>(ticks) / Clock::kTicksPerSecond; }

struct ClockState {
  const int64_t start = steadyTicks();
  std::atomic<bool> isManual{false};
  /// The one source while time is manual.
  Ticks manualTime{0};
  /// Wall clock: added to the manual time, or to the device's clock.
  Ticks wallShift{0};
  std::atomic<int> zone{kZoneOfDevice};

  std::atomic<int> frameCount{0};
  Ticks delta{0}, unscaledDelta{0}, time{0}, unscaledTime{0}, fixedTime{0};
  const Ticks fixedStep{toTicks(0.02)};
  std::atomic<float> timeScale{1};

  int64_t now() const { return isManual ? manualTime.load() : steadyTicks() - start; }
};

ClockState& state() { return processState<ClockState>(); }

tm localTime(int64_t utcTicks) {
  // Rounds down, not towards zero: half a second before 1970 is second -1, not 0.
  const time_t seconds = static_cast<time_t>(std::floor(toSeconds(utcTicks - kUnixEpoch)));
  tm result{};
  localtime_r(&seconds, &result);
  return result;
}

}  // namespace

int Clock::frameCount() { return state().frameCount; }
float Clock::delta() { return static_cast<float>(toSeconds(state().delta)); }
float Clock::unscaledDelta() { return static_cast<float>(toSeconds(state().unscaledDelta)); }
double Clock::time() { return toSeconds(state().time); }
double Clock::unscaledTime() { return toSeconds(state().unscaledTime); }
double Clock::realTime() { return toSeconds(state().now()); }
double Clock::fixedTime() { return toSeconds(state().fixedTime); }
int64_t Clock::frameTicks(bool scaled) { return scaled ? state().time : state().unscaledTime; }

float Clock::timeScale() { return state().timeScale; }
void Clock::setTimeScale(float scale) {
  // Written as a negation so that NaN is refused too; `scale < 0` would let it through.
  if (!(scale >= 0)) throw InvalidArgument("the time scale cannot be " + std::to_string(scale));
  state().timeScale = scale;
}

float Clock::fixedStep() { return static_cast<float>(toSeconds(state().fixedStep)); }

int64_t Clock::utcTicks() {
  const auto& clock = state();
  return clock.wallShift + (clock.isManual ? clock.manualTime.load() : deviceUtcTicks());
}
int64_t Clock::localTicks() {
  const int64_t utc = utcTicks();
  return utc + zoneOffset(utc) * kTicksPerSecond;
}
int Clock::zoneOffset(int64_t utcTicks) {
  const int fixed = state().zone;
  return fixed != kZoneOfDevice ? fixed : static_cast<int>(localTime(utcTicks).tm_gmtoff);
}
int64_t Clock::unixMilliseconds() { return (utcTicks() - kUnixEpoch) / (kTicksPerSecond / 1000); }

void Clock::manual() {
  auto& clock = state();
  if (clock.isManual) return;
  const int64_t wall = utcTicks();
  // Starts from the last frame's time, not from now, so that a frame without `advance` has a delta
  // of 0. The wall clock was read before the switch and is set again after it, so it doesn't jump
  // with the source.
  clock.manualTime = clock.unscaledTime.load();
  clock.isManual = true;
  setUtcTicks(wall);
}
void Clock::advance(double seconds) {
  if (!state().isManual) throw InvalidOperation("only a manual clock can be advanced");
  state().manualTime += toTicks(seconds);
}
// Shifts by the difference, because `utcTicks` already contains the present shift; this works for
// either source.
void Clock::setUtcTicks(int64_t ticks) { state().wallShift += ticks - utcTicks(); }
void Clock::setZoneOffset(int seconds) { state().zone = seconds; }

void Clock::beginFrame() {
  auto& clock = state();
  const int64_t now = clock.now(), passed = now - clock.unscaledTime;
  const float scale = clock.timeScale;
  clock.unscaledDelta = passed;
  // A scale of 1 bypasses floating point and stays exact. Otherwise it rounds to a whole tick:
  // 166,667 at 0.5 gives 83,334.
  clock.delta = scale == 1 ? passed : std::llround(static_cast<double>(passed) * scale);
  clock.unscaledTime = now;
  clock.time += clock.delta;
  ++clock.frameCount;
}

bool Clock::takeFixedStep() {
  auto& clock = state();
  // After a long stop only the last second is made up.
  const int64_t tooLate = clock.time - clock.fixedTime - kTicksPerSecond;
  // Skips whole steps, rounded up, so that `fixedTime` stays a multiple of the step. When 2.51 s
  // behind, 1.51 s is too late; 76 steps or 1.52 s are skipped, and 0.99 s is left, enough for 49
  // steps.
  if (tooLate > 0) clock.fixedTime += (tooLate + clock.fixedStep - 1) / clock.fixedStep * clock.fixedStep;
  if (clock.time - clock.fixedTime < clock.fixedStep) return false;
  clock.fixedTime += clock.fixedStep;
  return true;
}

}  // namespace engine
