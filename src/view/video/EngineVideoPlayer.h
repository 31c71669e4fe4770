#pragma once
#include "view/video/VideoPlayerBase.h"

namespace engine {
class VideoPlayer;
}

namespace brelm {

/// The splash player of all devices. A video that fails is tried three more times.
class EngineVideoPlayer : public VideoPlayerBase {
 public:
  void Release() override;
  VideoPlayerBase& InReadyCallback(const Action& action) override;
  VideoPlayerBase& FinishCallback(const Action& action) override;
  VideoPlayerBase& ErrorCallback(const Action& action) override;
  void Play() override;
  float GetPlayTime() const override;

 private:
  Ptr<Shader> GetShader() const override;
  bool InitVideoPlayer() override;
  bool InitAudioPlayer() override;
  void FitScreenByVideoTexture(const Ptr<VideoPlayer>& video);

  Ptr<VideoPlayer> m_video;
};

}  // namespace brelm
