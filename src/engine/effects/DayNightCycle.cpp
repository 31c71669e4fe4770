/*
 * Advances the time of day and fades the rain on each frame. Cycles enter a process-wide list on
 * waking and leave it on destruction, and current() picks from its end.
 */
#include "engine/effects/DayNightCycle.h"

#include <cmath>

#include "engine/base/ProcessState.h"
#include "engine/math/Scalars.h"
#include "engine/render/lights/Light.h"
#include "engine/scene/Clock.h"
#include "engine/scene/SceneObject.h"

namespace engine {
namespace {

struct Sky {
  /// In the order in which they came.
  List<Ptr<DayNightCycle>> cycles;
};

}  // namespace

Ptr<DayNightCycle> DayNightCycle::current() {
  const auto& cycles = processState<Sky>().cycles;
  // Searches backwards, so the latest arrival wins; empty pointers are passed over.
  const auto newest = std::find_if(cycles.rbegin(), cycles.rend(), [](const auto& cycle) { return cycle != nullptr; });
  return newest == cycles.rend() ? nullptr : *newest;
}

void DayNightCycle::setTimeOfDay(double seconds) {
  // fmod keeps the sign: 90000 becomes 3600, while -3600 needs a day added and becomes 82800.
  const double rest = std::fmod(seconds, kDay);
  timeOfDay_ = rest < 0 ? rest + kDay : rest;
}

// Striking again during a flash restarts its 0.2 seconds.
void DayNightCycle::strike() { flashUntil_ = Clock::time() + kFlash; }
bool DayNightCycle::isFlashing() const { return Clock::time() < flashUntil_; }

void DayNightCycle::refreshLights() { lights_ = object()->componentsInChildren<Light>(); }

void DayNightCycle::onWake() {
  processState<Sky>().cycles.add(this);
  refreshLights();
}

void DayNightCycle::onFrame() {
  setTimeOfDay(timeOfDay_ + Clock::delta() * speed);
  // A full change takes 10 seconds, so a frame of 0.02 seconds moves it by 0.002.
  rainIntensity_ = moveTowards(rainIntensity_, rains ? 1 : 0, Clock::delta() / kRainFade);
}

void DayNightCycle::onDestroy() {
  processState<Sky>().cycles.removeIf([&](const auto& cycle) { return cycle.raw() == this; });
}

}  // namespace engine
