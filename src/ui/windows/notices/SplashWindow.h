#pragma once
#include "ui/windows/BrWindow.h"

namespace brelm {

class VideoPlayerBase;

/// Plays the video of the SplashParameter that it is opened with. However that ends, it closes and calls back.
class SplashWindow : public BrWindow {
 protected:
  void OnCreate() override;
  void InitView(const Ptr<Object>& parameters) override;
  void OnDisableView() override;

 private:
  Ptr<VideoPlayerBase> videoPlayer;
};

}  // namespace brelm
