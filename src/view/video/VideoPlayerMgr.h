#pragma once
#include "view/video/MediaPlayerMgrBase.h"

namespace engine {
class VideoPlayer;
}

namespace brelm {

/// The back end on the engine's player. It cannot pause; after an error it plays again at once.
class VideoPlayerMgr : public MediaPlayerMgrBase {
 public:
  /// `prepared` runs once, however often the video is begun.
  void PlayVideo(const std::string& videoName, const CallBack& end, const CallBack& prepared,
                 const CallBack& error) override;
  float GetPlayTime() const override;
  void Release() override;

 private:
  void ForgetCallBacks() override { playCallBack = nullptr; }

  Ptr<VideoPlayer> m_video;
  CallBack playCallBack;
  int m_connectCount = 0;
};

}  // namespace brelm
