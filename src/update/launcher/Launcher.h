#pragma once

#include "Ground.h"

namespace engine {
class SceneObject;
}

namespace brelm {

class VerUpdateUILauncher;
class VerUpdateUIWindow;
struct SplashParameter;

/// The windows of the time before the game's own: they hang on a root of their own, with its camera, below the
/// start-up's object. Their templates are part of the package; one that is missing throws IoError.
class Launcher {
 public:
  static void Register();

  /// Below the game's own root of windows, where the first scene has one.
  static void LoadVerUpdateSplashWindow(const Ptr<SplashParameter>& parameter);
  static void OpenVerUpdateUIWindow();
  static void OpenSmallPkgDownloadUIWindow();
  static void OpenCheckCanPlayUIWindow();
  /// The root goes with it, unless a small package still needs it.
  static void CloseVerUpdateUIWindow();
  static void CloseSmallPkgDownloadUIWindow();

  /// None while it is closed.
  static const Ptr<VerUpdateUIWindow>& verUpdateWindow() { return Shared().verUpdateWindow; }

  /// For the launcher's script: what it may tell while the player waits, as JSON.
  static const std::string& GetLoadingIntroductionStr() { return Shared().strLoadingIntroduction; }
  static const std::string& GetLoadingIntroductionTextStr() { return Shared().strLoadingIntroductionText; }

 private:
  struct State {
    Ptr<SceneObject> verUpdateUIRoot;
    Ptr<VerUpdateUILauncher> verUpdateUILauncher;
    Ptr<VerUpdateUIWindow> verUpdateWindow;
    std::string strLoadingIntroduction, strLoadingIntroductionText;
  };
  static State& Shared() { return processState<State>(); }

  static void InitUpdateJsons();
  static void LoadVerUpdateRoot();
  static Ptr<SceneObject> Open(const std::string& name);
  static void CloseRoot();
};

}  // namespace brelm
