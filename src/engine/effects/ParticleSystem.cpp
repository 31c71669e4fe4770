/*
 * Runs the clock of a particle effect through the states stopped, playing and paused, and tells
 * the renderer whether there is anything to draw. The public operations reach this system and its
 * children through each, and change state through enter. Once a frame advanceAll moves the enabled
 * systems on.
 */
#include "engine/effects/ParticleSystem.h"

#include <cmath>

#include "engine/render/Active.h"
#include "engine/render/shapes/ParticleRenderer.h"
#include "engine/scene/Clock.h"
#include "engine/scene/SceneObject.h"

namespace engine {

template <class Call>
void ParticleSystem::each(bool withChildren, const Call& call) {
  call(*this);
  if (!withChildren) return;
  for (const Ptr<ParticleSystem>& system : object()->componentsInChildren<ParticleSystem>()) {
    // The search may return this system too, which has had its call already.
    if (system.raw() != this) call(*system);
  }
}

void ParticleSystem::play(bool withChildren) {
  each(withChildren, [](ParticleSystem& system) {
    if (!system.isActive() || system.isPlaying()) return;
    // A paused system keeps its time and goes on from there.
    if (!system.isPaused()) system.time_ = 0;
    system.startFrame_ = Clock::frameCount();
    system.enter(State::Playing);
  });
}

void ParticleSystem::pause(bool withChildren) {
  each(withChildren, [](ParticleSystem& system) {
    if (system.isPlaying()) system.enter(State::Paused);
  });
}

void ParticleSystem::stop(bool withChildren) {
  each(withChildren, [](ParticleSystem& system) { system.enter(State::Stopped); });
}

void ParticleSystem::clear(bool withChildren) {
  each(withChildren, [](ParticleSystem& system) {
    system.left_ = 0;
    system.showOrHide();
  });
}

void ParticleSystem::simulate(float seconds, bool withChildren, bool restart) {
  each(withChildren, [&](ParticleSystem& system) {
    if (restart || system.state_ == State::Stopped) system.time_ = 0;
    system.enter(State::Paused);
    system.moveOn(seconds);
  });
}

void ParticleSystem::enter(State state) {
  // Only the change to stopped starts the countdown, so stopping twice does not prolong it. It is
  // set before showOrHide, which depends on it.
  if (state == State::Stopped && state_ != State::Stopped) left_ = lifetime;
  state_ = state;
  showOrHide();
}

/// Whether that is the end is seen only when the clock runs: a paused system can be moved on as far as one likes.
void ParticleSystem::moveOn(float seconds) {
  time_ += seconds;
  // With a duration of 5, a time of 5.2 becomes 0.2. A duration of 0 would make fmod return no
  // number.
  if (loop && time_ >= duration) time_ = duration > 0 ? std::fmod(time_, duration) : 0;
}

void ParticleSystem::advance(float seconds) {
  if (seconds <= 0 || startFrame_ == Clock::frameCount()) return;
  if (isPlaying()) {
    moveOn(seconds);
    // The particles outlast the end: with duration and lifetime both 5, the system is alive for
    // about 10 seconds at speed 1.
    if (!loop && time_ >= duration) enter(State::Stopped);
  } else if (state_ == State::Stopped && left_ > 0) {
    left_ -= seconds;
    showOrHide();
  }
}

void ParticleSystem::advanceAll() {
  for (const Ptr<ParticleSystem>& system : Active<ParticleSystem>::all()) {
    if (system) system->advance((system->usesUnscaledTime ? Clock::unscaledDelta() : Clock::delta()) * system->speed);
  }
}

void ParticleSystem::showOrHide() const {
  if (const Ptr<ParticleRenderer> renderer = object()->component<ParticleRenderer>()) renderer->isEmpty = !isAlive();
}

void ParticleSystem::onEnable() {
  Active<ParticleSystem>::add(this);
  // It may have been simulated while it was off.
  state_ = State::Stopped;
  left_ = 0;
  showOrHide();
  // The children start by their own onEnable and their own setting.
  if (playsOnEnable) play(false);
}

void ParticleSystem::onDisable() {
  Active<ParticleSystem>::remove(this);
  // stop fills left_ with the lifetime and clear empties it; in the other order particles would
  // remain.
  stop(false);
  clear(false);
}

}  // namespace engine
