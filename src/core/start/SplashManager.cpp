#include "core/start/SplashManager.h"

#include "core/logging/Debugger.h"
#include "engine/device/DeviceFacts.h"
#include "update/VersionUpdateManager.h"
#include "view/video/MediaExpandTools.h"

namespace brelm {

const char* SplashManager::VideoFor(int screenWidth, int screenHeight) {
  const float shape = static_cast<float>(screenWidth) / static_cast<float>(screenHeight);
  return shape < 16.0f / 9.0f ? SPLASH_TABLET_VIDEO_NAME : SPLASH_VIDEO_NAME;
}

void SplashManager::StartSplash(const Delegate<void()>& endCallback) {
  Debugger::Log("StartSplash");
  const DeviceFacts& device = DeviceFacts::current();
  const auto parameter = make<SplashParameter>();
  parameter->videoPath =
      MediaExpandTools::GetFilePath(VideoFor(device.screenWidth, device.screenHeight), parameter->pathType);
  Debugger::Log("StartSplash 1");
  parameter->endCallback = [self = Ptr<SplashManager>(this), endCallback] {
    Debugger::Log("SplashParameter endCallback");
    self->Dispose();
    if (endCallback) endCallback();
  };
  VersionUpdateManager::Instance()->LoadVerUpdateSplashWindow(parameter);
}

}  // namespace brelm
