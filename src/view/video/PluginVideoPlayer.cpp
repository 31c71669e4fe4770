/*
 * Plays a splash video through a VideoParts::Plugin, which pairs a MediaPlayer with the component
 * that puts its pictures on the widget. The base's Init calls InitVideoPlayer to attach both;
 * VideoPath then stores the place, and Play opens it. What the player reports comes back through
 * OnPlayerEvent and goes on to one of three callbacks. Play, Pause, Continue and Rewind use the
 * player unchecked, so they need Init before them and no Release since.
 */
#include "view/video/PluginVideoPlayer.h"

#include "engine/base/Log.h"
#include "engine/render/surfaces/Shader.h"

namespace brelm {

Ptr<Shader> PluginVideoPlayer::GetShader() const { return VideoParts::PluginShader(); }

bool PluginVideoPlayer::InitVideoPlayer() {
  m_plugin.Attach(object(), m_texture, weakly(this, &PluginVideoPlayer::OnPlayerEvent),
                  weakly(this, &PluginVideoPlayer::FitScreen));
  return true;
}

void PluginVideoPlayer::Release() {
  m_plugin.Destroy();
  startCallBack = endCallBack = errorCallBack = nullptr;
  VideoPlayerBase::Release();
}

VideoPlayerBase& PluginVideoPlayer::VideoPath(const std::string& path, int type) {
  // The number is cast as it stands, so it must be a valid MediaPlayer::Location.
  m_fileLocation = static_cast<MediaPlayer::Location>(type);
  return VideoPlayerBase::VideoPath(path, type);
}

VideoPlayerBase& PluginVideoPlayer::Volume(float value) {
  // From percent to a fraction: 50 becomes 0.5.
  if (m_plugin.player) m_plugin.player->volume = value / 100;
  return VideoPlayerBase::Volume(value);
}

VideoPlayerBase& PluginVideoPlayer::InReadyCallback(const Action& action) {
  startCallBack = action;
  return *this;
}

VideoPlayerBase& PluginVideoPlayer::FinishCallback(const Action& action) {
  endCallBack = action;
  return *this;
}

VideoPlayerBase& PluginVideoPlayer::ErrorCallback(const Action& action) {
  errorCallBack = action;
  return *this;
}

void PluginVideoPlayer::Play() {
  m_plugin.player->open(m_fileLocation, m_path, false);
  m_plugin.player->play();
}

void PluginVideoPlayer::Pause() { m_plugin.player->pause(); }
void PluginVideoPlayer::Continue() { m_plugin.player->play(); }
float PluginVideoPlayer::GetPlayTime() const { return m_plugin.PlayTime(); }

void PluginVideoPlayer::Rewind() {
  m_plugin.player->rewind();
  // A rewound video counts as started again, without waiting for another Ready event.
  VideoParts::RunIfSet(startCallBack);
}

void PluginVideoPlayer::OnPlayerEvent(const Ptr<MediaPlayer>&, MediaPlayer::Event event, int errorCode) {
  using Event = MediaPlayer::Event;
  if (event == Event::Failed) Log::error("PluginVideoPlayer: " + MediaPlayer::errorText(errorCode));
  VideoParts::RunIfSet(event == Event::Ready ? startCallBack : event == Event::Ended ? endCallBack : errorCallBack);
}

}  // namespace brelm
