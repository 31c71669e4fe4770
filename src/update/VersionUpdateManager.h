#pragma once
#include "core/systems/TSingleton.h"

namespace engine {
class Component;
}

namespace brelm {

/// A video that plays before anything else is there.
struct SplashParameter : Object {
  std::string videoPath;
  /// Where the path leads, as MediaExpandTools tells it.
  int pathType = 0;
  Delegate<void()> startCallback, endCallback, errorCallback;
};

/// Brings the resources up to date before the game begins.
class VersionUpdateManager : public TSingleton<VersionUpdateManager> {
 public:
  /// Downloads at a time.
  static int& m_maxDownloadNum() { return processState<Limits>().downloads; }

  /// Calls back once, at the end, and tells whether the game's code itself has changed. The host runs the routines.
  void StartUpdate(const Delegate<void(bool needRestart)>& endCallback, const Ptr<Component>& host);
  /// Plays the video; however it ends, `endCallback` comes.
  void LoadVerUpdateSplashWindow(const Ptr<SplashParameter>& parameter);
  void CloseVerUpdateUIWindow();

 private:
  struct Limits {
    int downloads = 4;
  };
};

}  // namespace brelm
