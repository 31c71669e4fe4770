/*
 * Opens videos by path and passes their events to the listener together with an error code.
 */
#include "engine/media/MediaPlayer.h"

#include "engine/render/surfaces/Texture.h"

namespace engine {

bool MediaPlayer::open(Location location, const std::string& path, bool playNow) {
  // Must come before play, which does nothing while a video is still playing.
  stop();
  dropPicture();
  location_ = location;
  path_ = path;
  if (playNow && !path.empty()) play();
  return !path.empty();
}

std::string MediaPlayer::errorText(int code) { return code == kNoError ? "No error" : "Loading failed"; }

void MediaPlayer::onEvent(Event event, const std::string&) {
  if (listener) listener(this, event, event == Event::Failed ? kLoadingFailed : kNoError);
}

}  // namespace engine
