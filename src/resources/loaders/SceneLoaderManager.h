#pragma once
#include "core/systems/TSingleton.h"

namespace brelm {

/// Hears how far a scene has come, from 0 to 1, and at last that it is there. A report with an error is the last one.
using SceneLoadingCallback =
    Delegate<void(const std::string& sceneName, const std::string& error, float progress, bool isDone)>;

/// Opens and closes scenes with their bundles, one at a time, and tells the event bus of each. A scene counts as
/// loaded one frame after the engine has opened it. To load one that is loaded or on its way does nothing at all.
class SceneLoaderManager : public TSingleton<SceneLoaderManager> {
 public:
  /// The scene may also be built in. A single one closes all others, whose names stay among the loaded ones.
  void LoadScene(const std::string& sceneName, const SceneLoadingCallback& callback, bool isSingle, bool needSetActive);
  void LoadSceneAsync(const std::string& sceneName, const SceneLoadingCallback& callback, bool isSingle,
                      bool needSetActive);
  /// Calls back also for a scene that was not open.
  void UnloadSceneAsync(const std::string& sceneName, const Delegate<void()>& cb = nullptr);

  /// Asks the engine, whoever has opened the scene.
  static bool HasLoadedScene(const std::string& sceneName);
  /// New objects go there from now on. Nothing happens for a scene that is not open.
  static void SetActiveScene(const std::string& sceneName);
  const OrderedSet<std::string>& GetLoadedScenes() const { return m_loadedScene; }
  const OrderedSet<std::string>& GetLoadingScenes() const { return m_loadingScene; }
  /// It is to be closed, and may still look open: whoever wants it waits until it has gone.
  bool IsLeaving(const std::string& sceneName) const { return m_leaving.contains(sceneName); }

 private:
  struct CheckSceneLoadingStatusParam {
    std::string m_SceneName;
    SceneLoadingCallback m_SceneLoadingCallback;
    bool m_isSingle = false, m_needSetActive = false;
  };

  bool Accept(const std::string& sceneName);
  void LoadSceneAsyncHandle(const CheckSceneLoadingStatusParam& load);
  void CompleteInNextFrame(const CheckSceneLoadingStatusParam& load);
  void LoadSceneComplete(const CheckSceneLoadingStatusParam& load);
  void Fail(const CheckSceneLoadingStatusParam& load);
  void HandleUnloadSceneDone(const std::string& sceneName, const Delegate<void()>& doneCallBack);

  OrderedSet<std::string> m_loadedScene, m_loadingScene;
  /// Once for each request to close it.
  List<std::string> m_leaving;
};

}  // namespace brelm
