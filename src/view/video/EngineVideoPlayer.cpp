/*
 * Plays a video with the engine's own VideoPlayer, drawing into a render texture and sending the
 * sound to an audio source. InitVideoPlayer has to come first, since the audio set-up and the
 * callback setters use m_video unchecked. Play then gives the player its address, and the player's
 * events lead to fitting the picture, stopping or trying again. The setters return the object
 * itself, so that calls can be chained.
 */
#include "view/video/EngineVideoPlayer.h"

#include "core/tools/BrelmTools/Scene.h"
#include "engine/base/Log.h"
#include "engine/media/AudioSource.h"
#include "engine/media/VideoPlayer.h"
#include "engine/render/surfaces/RenderTexture.h"
#include "engine/ui/widgets/UiRoot.h"
#include "engine/ui/widgets/UiTexture.h"
#include "view/video/VideoParts.h"

namespace brelm {

Ptr<Shader> EngineVideoPlayer::GetShader() const { return VideoParts::EngineShader(); }

bool EngineVideoPlayer::InitVideoPlayer() {
  m_video = BrelmTools::GetOrAddComponent<VideoPlayer>(object());
  m_video->playsOnEnable = false;
  m_video->target = m_renderTexture;
  m_video->setTrackCount(1);
  // Even with no action this installs the handler that fits the picture, so a caller who sets no
  // ready callback still gets the right shape.
  InReadyCallback(nullptr);
  return true;
}

bool EngineVideoPlayer::InitAudioPlayer() {
  VideoPlayerBase::InitAudioPlayer();
  m_video->setTrack(0, m_audio);
  return true;
}

void EngineVideoPlayer::Release() {
  destroy(std::exchange(m_video, nullptr));
  VideoPlayerBase::Release();
}

// Replaces the previous handler. The fitting is part of each new one and runs before the action.
VideoPlayerBase& EngineVideoPlayer::InReadyCallback(const Action& action) {
  m_video->onReady = weakly(this, [this, action](const Ptr<VideoPlayer>& video) {
    FitScreenByVideoTexture(video);
    VideoParts::RunIfSet(action);
  });
  return *this;
}

// The handler uses nothing of this object, so it needs no weak binding as the others do.
VideoPlayerBase& EngineVideoPlayer::FinishCallback(const Action& action) {
  m_video->onEnded = [action](const Ptr<VideoPlayer>& video) {
    video->stop();
    VideoParts::RunIfSet(action);
  };
  return *this;
}

VideoPlayerBase& EngineVideoPlayer::ErrorCallback(const Action& action) {
  m_video->onFailed = weakly(this, [this, action](const Ptr<VideoPlayer>& video, const std::string& message) {
    Log::error("EngineVideoPlayer: " + message);
    // The count rises with each failure. With a limit of three, failures one to three play again
    // and the fourth stops the video and runs the action. Play sets it back to zero.
    if (m_connectCount++ < m_limitCount) return video->play();
    video->stop();
    VideoParts::RunIfSet(action);
  });
  return *this;
}

void EngineVideoPlayer::Play() {
  if (!m_hadInit) return;
  m_connectCount = 0;
  m_video->aspect = VideoPlayer::Aspect::Stretch;
  m_video->address = m_path;
  m_video->play();
}

float EngineVideoPlayer::GetPlayTime() const { return m_video ? m_video->time() : 0; }

void EngineVideoPlayer::FitScreenByVideoTexture(const Ptr<VideoPlayer>& video) {
  const Ptr<Texture>& picture = video->picture();
  const Ptr<UiRoot> root = picture && m_texture ? UiRoot::of(transform()) : nullptr;
  // Both sides are cast before dividing, as whole numbers would lose the shape: 1920 by 1080 would
  // give 1 and not 1.78.
  if (root) Fit(*m_texture, *root, static_cast<float>(picture->width()) / static_cast<float>(picture->height()));
}

}  // namespace brelm
