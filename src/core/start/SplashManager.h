#pragma once
#include "core/systems/TSingleton.h"

namespace brelm {

/// Plays the first video of all, once per process, and goes.
class SplashManager : public TSingleton<SplashManager> {
 public:
  static constexpr char SPLASH_VIDEO_NAME[] = "Splash.mp4";
  /// For screens that are less wide than 16 to 9.
  static constexpr char SPLASH_TABLET_VIDEO_NAME[] = "Splash_Tablet.mp4";

  /// Calls back when the video is over or has failed.
  void StartSplash(const Delegate<void()>& endCallback);

  static const char* VideoFor(int screenWidth, int screenHeight);
};

}  // namespace brelm
