#include "ui/windows/notices/SplashWindow.h"

#include "core/settings/BrApplication.h"
#include "update/VersionUpdateManager.h"
#include "view/video/EngineVideoPlayer.h"
#include "view/video/PluginVideoPlayer.h"

namespace brelm {

void SplashWindow::OnCreate() {
  const Ptr<SceneObject> screen = GetTrans("Texture")->object();
  if (BrApplication::platform() == Platform::WindowsEditor) {
    videoPlayer = screen->addComponent<PluginVideoPlayer>();
  } else {
    videoPlayer = screen->addComponent<EngineVideoPlayer>();
  }
  videoPlayer->Init("Splash Video Player");
}

void SplashWindow::InitView(const Ptr<Object>& parameters) {
  BrWindow::InitView(parameters);
  const Ptr<SplashParameter> splash = as<SplashParameter>(parameters);
  if (!splash) return;
  const VideoPlayerBase::Action over = weakly(this, [this, splash] {
    // The player goes with the window, and this callback with the player.
    const Delegate<void()> end = splash->endCallback;
    DisableSelf();
    if (end) end();
  });
  videoPlayer->VideoPath(splash->videoPath, splash->pathType)
      .SetFitScreenType(VideoPlayerBase::FitScreenType::Height)
      .Volume(100)
      .FinishCallback(over)
      .ErrorCallback(over)
      .Play();
}

void SplashWindow::OnDisableView() {
  if (videoPlayer) videoPlayer->Release();
}

}  // namespace brelm
