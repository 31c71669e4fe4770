/*
 * Starts the video on enabling if an address is set, and hands what happens to the delegates.
 */
#include "engine/media/VideoPlayer.h"

#include "engine/media/AudioSource.h"
#include "engine/render/surfaces/RenderTexture.h"

namespace engine {

void VideoPlayer::onEnable() {
  VideoPlayback::onEnable();
  if (playsOnEnable && !address.empty()) play();
}

void VideoPlayer::onEvent(Event event, const std::string& message) {
  if (event == Event::Failed) {
    if (onFailed) onFailed(this, message);
  } else {
    // Whatever is neither Failed nor Ready ends up at onEnded.
    const Notice& notice = event == Event::Ready ? onReady : onEnded;
    if (notice) notice(this);
  }
}

}  // namespace engine
