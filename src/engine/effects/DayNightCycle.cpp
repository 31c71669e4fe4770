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
  Ptr<DayNightCycle> current;
};

}  // namespace

Ptr<DayNightCycle> DayNightCycle::current() { return processState<Sky>().current.get(); }

void DayNightCycle::setTimeOfDay(double seconds) {
  const double rest = std::fmod(seconds, kDay);
  timeOfDay_ = rest < 0 ? rest + kDay : rest;
}

void DayNightCycle::strike() { flashUntil_ = Clock::time() + kFlash; }
bool DayNightCycle::isFlashing() const { return Clock::time() < flashUntil_; }

void DayNightCycle::refreshLights() { lights_ = object()->componentsInChildren<Light>(); }

void DayNightCycle::onWake() {
  processState<Sky>().current = this;
  refreshLights();
}

void DayNightCycle::onFrame() {
  setTimeOfDay(timeOfDay_ + Clock::delta() * speed);
  rainIntensity_ = moveTowards(rainIntensity_, rains ? 1 : 0, Clock::delta() / kRainFade);
}

void DayNightCycle::onDestroy() {
  if (processState<Sky>().current.raw() == this) processState<Sky>().current = nullptr;
}

}  // namespace engine
