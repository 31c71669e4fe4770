#pragma once
#include "Ground.h"
#include "engine/scene/Routine.h"

namespace engine {
class SceneObject;
}

namespace brelm {

/// Brings the running game back to its first scene without ending the process: all systems, windows, scenes and kept
/// objects go, and the start-up runs again.
class RestartMgr {
 public:
  /// From the main thread. Nothing happens while a restart is under way.
  static void ReStart(bool needLogout);
  /// From the call until the first scene is there again.
  static bool Restarting() { return Shared().restarting; }
  /// At least once in this process.
  static bool IsRestarted() { return Shared()._isRestarted; }
  /// Whether the last restart, also that of an earlier process, has logged the account out.
  static bool HasLogout();

  /// The short way back to the first scene, which waits for nothing and spares nobody. The restart does not take it.
  static void ClearSceneObjects();
  /// Another that it does not take: it spares no SDK's object, and a restart that is under way does not end with it.
  static void Destroy_DontDestroyGameObjects1();
  /// Has nothing to do: the systems that outlive a restart are initialised again by the next start-up.
  static void ClearIInitializeableSys() {}

 private:
  struct State {
    bool restarting = false, _isRestarted = false;
    /// Shown while there is nothing else.
    Ptr<SceneObject> transitionGo;
  };
  static State& Shared() { return processState<State>(); }

  static Routine CheckResLoadJobAllComplete();
  static void RestartHandleAfterClearRes();
  static void ShowTransition();
  static void ClearBattle();
  static void Destroy_DontDestroyGameObjects();
  static void DestroyKeptObjects(bool sparesSdks);
  static void LoadRootScene(bool endsRestart);
};

}  // namespace brelm
