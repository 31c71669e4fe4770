/*
 * Runs videos by the clock, without decoding them. play sets Preparing, a later advanceAll leads
 * to prepare, which fires Ready or Failed, and advance then counts the time until it wraps or
 * fires Ended. fire sets the state before it calls onEvent, so a handler that starts the video
 * again is not undone.
 */
#include "engine/media/VideoPlayback.h"

#include <cmath>

#include "engine/base/Log.h"
#include "engine/base/ProcessState.h"
#include "engine/base/Text.h"
#include "engine/media/VideoFile.h"
#include "engine/render/Active.h"
#include "engine/render/surfaces/Texture.h"
#include "engine/scene/Clock.h"
#include "engine/scene/SceneObject.h"

namespace engine {
namespace {

struct VideoMode {
  bool isManual = false;
};

}  // namespace

void VideoPlayback::play() {
  if (isPlaying() || !isActive()) return;
  startFrame_ = Clock::frameCount();
  // Without a picture there is nothing to go on with, so a paused video is then prepared anew from
  // the beginning.
  if (state_ == State::Paused && picture_) {
    state_ = State::Playing;
    return;
  }
  time_ = 0;
  state_ = State::Preparing;
}

void VideoPlayback::pause() {
  if (isPlaying()) state_ = State::Paused;
}

void VideoPlayback::stop() {
  state_ = State::Stopped;
  time_ = 0;
}

void VideoPlayback::prepare() {
  std::optional<VideoFile> file;
  // Meant for a missing file; an exception puts its own message in its place.
  std::string fault = concat("there is no video \"", source(), "\"");
  try {
    file = VideoFile::open(source());
  } catch (const std::exception& error) {
    fault = error.what();
  }
  if (!file) return fire(Event::Failed, fault);
  length_ = file->length;
  // Must be made before Ready is fired, or fire would make one of the default size.
  picture_ = make<Texture>(file->width, file->height);
  fire(Event::Ready);
}

void VideoPlayback::advance() {
  if (startFrame_ == Clock::frameCount()) return;
  const bool isManual = processState<VideoMode>().isManual;
  if (state_ == State::Preparing && !isManual) return prepare();
  if (state_ != State::Playing) return;
  time_ += Clock::unscaledDelta();
  // In manual mode the time still runs, but the end has to come from a call of fire.
  if (isManual || time_ < length_) return;
  if (loop && length_ > 0) {
    // Keeps what went past the end: with a length of 12, a time of 12.25 becomes 0.25.
    time_ = std::fmod(time_, length_);
  } else {
    fire(Event::Ended);
  }
}

void VideoPlayback::fire(Event event, const std::string& message) {
  if (event == Event::Ready && !picture_) picture_ = make<Texture>(VideoFile().width, VideoFile().height);
  state_ = event == Event::Ready ? State::Playing : State::Stopped;
  onEvent(event, message);
}

void VideoPlayback::setManual(bool manual) { processState<VideoMode>().isManual = manual; }

void VideoPlayback::advanceAll() {
  for (const Ptr<VideoPlayback>& player : Active<VideoPlayback>::list()) {
    if (player && player->isActive()) guard([&] { player->advance(); }, player->object());
  }
}

void VideoPlayback::onEnable() { Active<VideoPlayback>::add(this); }

void VideoPlayback::onDisable() {
  Active<VideoPlayback>::remove(this);
  stop();
}

}  // namespace engine
