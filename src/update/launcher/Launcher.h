#pragma once

#include "Ground.h"

namespace engine {
class SceneObject;
}

namespace brelm {

class VerUpdateUIWindow;

/// The windows of the time before the game's own: they hang on a root of their own, with its camera, below the
/// start-up's object. Their templates are part of the package; one that is missing throws IoError.
class Launcher {
 public:
  static void OpenVerUpdateUIWindow();
  static void OpenSmallPkgDownloadUIWindow();
  static void OpenCheckCanPlayUIWindow();
  /// The root goes with it, unless a small package still needs it.
  static void CloseVerUpdateUIWindow();
  static void CloseSmallPkgDownloadUIWindow();

  /// None while it is closed.
  static const Ptr<VerUpdateUIWindow>& verUpdateWindow() { return Shared().verUpdateWindow; }

 private:
  struct State {
    Ptr<SceneObject> verUpdateUIRoot;
    Ptr<VerUpdateUIWindow> verUpdateWindow;
  };
  static State& Shared() { return processState<State>(); }

  static Ptr<SceneObject> Open(const std::string& name);
  static void CloseRoot();
};

}  // namespace brelm
