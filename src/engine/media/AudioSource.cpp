/*
 * Keeps the position of a source in its clip, with the states stopped, playing and paused. play
 * and unpause go through start, which notes the frame; advanceAll then moves the time on, and
 * advance stops or wraps it at the ends of the clip.
 */
#include "engine/media/AudioSource.h"

#include <algorithm>
#include <cmath>

#include "engine/media/AudioClip.h"
#include "engine/render/Active.h"
#include "engine/scene/Clock.h"

namespace engine {

void AudioSource::setClip(const Ptr<AudioClip>& clip) {
  if (clip_ == clip) return;
  stop();
  clip_ = clip;
}

void AudioSource::play() {
  if (!clip_ || !isActive()) return;
  // A paused source keeps its time, and a stopped one begins at 0 or where setTime has put it.
  if (state_ == State::Playing) time_ = 0;
  start();
}

void AudioSource::pause() {
  if (state_ == State::Playing) state_ = State::Paused;
}

void AudioSource::unpause() {
  if (state_ == State::Paused) start();
}

void AudioSource::start() {
  state_ = State::Playing;
  startFrame_ = Clock::frameCount();
}

void AudioSource::stop() {
  state_ = State::Stopped;
  time_ = 0;
}

void AudioSource::setTime(float seconds) { time_ = clip_ ? std::clamp(seconds, 0.f, clip_->length()) : 0; }

void AudioSource::advance(float seconds) {
  if (!isPlaying() || startFrame_ == Clock::frameCount()) return;
  // A clip may be destroyed while it plays.
  if (!clip_) return stop();
  time_ += seconds * pitch;
  const float length = clip_->length();
  if (time_ >= 0 && time_ < length) return;
  if (!loop || length <= 0) return stop();
  // With a negative pitch the time falls below 0, and fmod keeps the sign: with a length of 2,
  // -0.5 stays -0.5 and the next line makes it 1.5.
  time_ = std::fmod(time_, length);
  if (time_ < 0) time_ += length;
}

void AudioSource::advanceAll() {
  for (const Ptr<AudioSource>& source : Active<AudioSource>::all()) {
    if (source) source->advance(Clock::unscaledDelta());
  }
}

void AudioSource::onEnable() {
  Active<AudioSource>::add(this);
  if (playsOnEnable) play();
}

void AudioSource::onDisable() {
  Active<AudioSource>::remove(this);
  stop();
}

void AudioSource::setMixer(const Ptr<AudioMixer>& mixer) {
  mixer_ = mixer;
  findOutput();
}
void AudioSource::setGroup(const std::string& group) {
  group_ = group;
  findOutput();
}
// Both setters end here, so mixer and group may come in either order. It replaces an output that
// was set directly.
void AudioSource::findOutput() { output = mixer_ ? mixer_->group(group_) : nullptr; }

}  // namespace engine
