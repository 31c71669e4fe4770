#pragma once
#include "view/video/VideoParts.h"
#include "view/video/VideoPlayerBase.h"

namespace brelm {

/// The splash player of a developer's editor. It can pause and rewind, and gives up at the first error.
class PluginVideoPlayer : public VideoPlayerBase {
 public:
  void Release() override;
  VideoPlayerBase& VideoPath(const std::string& path, int type) override;
  VideoPlayerBase& Volume(float value) override;
  VideoPlayerBase& InReadyCallback(const Action& action) override;
  VideoPlayerBase& FinishCallback(const Action& action) override;
  VideoPlayerBase& ErrorCallback(const Action& action) override;
  void Play() override;
  void Pause() override;
  void Continue() override;
  void Rewind() override;
  float GetPlayTime() const override;

 private:
  Ptr<Shader> GetShader() const override;
  bool InitVideoPlayer() override;
  void OnPlayerEvent(const Ptr<MediaPlayer>& player, MediaPlayer::Event event, int errorCode);

  VideoParts::Plugin m_plugin;
  Action startCallBack, endCallBack, errorCallBack;
  MediaPlayer::Location m_fileLocation = MediaPlayer::Location::Absolute;
};

}  // namespace brelm
