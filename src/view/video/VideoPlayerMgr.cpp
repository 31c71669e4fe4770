/*
 * Plays in-game videos on the engine's VideoPlayer. PlayVideo sets up the component, its render
 * texture and its audio track, then hangs the callbacks on its events and starts it. One component
 * serves video after video, so each call resets what the last one left.
 */
#include "view/video/VideoPlayerMgr.h"

#include "core/tools/BrelmTools/Scene.h"
#include "engine/base/Log.h"
#include "engine/media/AudioSource.h"
#include "engine/media/VideoPlayer.h"
#include "engine/render/surfaces/RenderTexture.h"
#include "engine/ui/widgets/UiTexture.h"
#include "view/video/MediaExpandTools.h"
#include "view/video/VideoParts.h"

namespace brelm {

void VideoPlayerMgr::PlayVideo(const std::string& videoName, const CallBack& end, const CallBack& prepared,
                               const CallBack& error) {
  playMp4Str = MediaExpandTools::AssemblyQualityPath(videoName);
  if (!InitTexture()) return;
  m_texture->setShader(VideoParts::EngineShader());

  int location = 0;
  m_video = BrelmTools::GetOrAddComponent<VideoPlayer>(object());
  // The component may still be playing the previous video.
  m_video->stop();
  m_video->playsOnEnable = false;
  m_video->target = m_renderTexture;
  m_video->address = MediaExpandTools::GetFilePath(playMp4Str, location);
  m_video->setTrackCount(1);
  object()->setActive(true);
  SetAudio();
  m_video->setTrack(0, m_audio);

  playCallBack = prepared;
  m_connectCount = 0;
  // The callback is cleared before it runs, so a new attempt after an error does not run it again.
  m_video->onReady = weakly(this, [this](const auto&) { VideoParts::RunIfSet(std::exchange(playCallBack, nullptr)); });
  m_video->onEnded = [end](const Ptr<VideoPlayer>& video) {
    // Stopped before the callback, which may already start the next video on this component.
    video->stop();
    VideoParts::RunIfSet(end);
  };
  m_video->onFailed = weakly(this, [this, error](const Ptr<VideoPlayer>& video, const std::string& message) {
    // Errors add up over the whole video. With a limit of 3, the first three each lead to another
    // attempt, and the fourth stops the video and runs `error`.
    if (m_connectCount++ < m_limitCount) {
      Log::error("###" + message);
      return video->play();
    }
    video->stop();
    VideoParts::RunIfSet(error);
  });
  m_video->play();
}

float VideoPlayerMgr::GetPlayTime() const { return m_video ? m_video->time() : 0; }

void VideoPlayerMgr::Release() {
  MediaPlayerMgrBase::Release();
  if (m_video) m_video->stop();
  destroy(std::exchange(m_video, nullptr));
}

}  // namespace brelm
