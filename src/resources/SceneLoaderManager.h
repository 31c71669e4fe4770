/*
 * Declares how scenes are opened, at once or in the background, and closed, with one set of names
 * that tells which are loaded.
 */
#pragma once
#include "core/systems/TSingleton.h"

namespace brelm {

/// Opens and closes scenes.
class SceneLoaderManager : public TSingleton<SceneLoaderManager> {
 public:
  /// How far the scene has come, from 0 to 1.
  using SceneLoadingCallback =
      Delegate<void(const std::string& sceneName, const std::string& error, float progress, bool isDone)>;

  bool HasLoadedScene(const std::string& sceneName) const;
  // Gives the set itself, not a copy: copy the names before a loop whose body changes the set.
  const OrderedSet<std::string>& GetLoadedScenes() const { return m_loadedScene; }

  void LoadScene(const std::string& sceneName, const SceneLoadingCallback& callback, bool isSingle, bool needSetActive);
  void LoadSceneAsync(const std::string& sceneName, const SceneLoadingCallback& callback, bool isSingle,
                      bool needSetActive);
  void UnloadSceneAsync(const std::string& sceneName, const Delegate<void()>& done);

 private:
  OrderedSet<std::string> m_loadedScene;
};

}  // namespace brelm
