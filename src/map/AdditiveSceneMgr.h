#pragma once
#include "core/systems/TCoreSystem.h"

namespace engine {
class Routine;
}

namespace brelm_resource {
struct ResAdditiveSceneConfig;
}

namespace brelm {

enum class EAdditiveSceneLoadState {
  None = 0,
  Loading = 1,
  LoadDone = 2,
  /// Given up while it was loading: it is unloaded when it arrives.
  Release = 3
};

/// A scene that is, or was, open beside the main one.
class AdditiveScene : public Object {
 public:
  explicit AdditiveScene(std::string sceneName);

  /// The light that the scene's row asks for is in force from the one to the other. Each counts once.
  void OnShow();
  void OnHide();
  void SetCurRealTimeLightState();

  const std::string mSceneName;
  EAdditiveSceneLoadState mLoadState = EAdditiveSceneLoadState::None;
  Ptr<brelm_resource::ResAdditiveSceneConfig> m_additiveSceneConfig;
  bool m_bEnableRealTimeLight = false;
  /// Of the call that waits for the load.
  Delegate<void()> m_loaded;

 private:
  friend class AdditiveSceneMgr;
  bool m_hasPushedLight = false;
};

/// The stack of scenes that lie over the main one. The top one is shown and is the active scene.
class AdditiveSceneMgr : public TCoreSystem<AdditiveSceneMgr> {
 public:
  using Callback = Delegate<void()>;

  /// Calls back when the scene is there; not if it was loading already, or is given up before.
  void EnterAdditiveScene(const std::string& sceneName, const Callback& callback = nullptr);
  /// Closes the top scene. Unless it is released it stays loaded for the next time.
  void ExitAdditiveScene(bool releaseScene, const Callback& callback = nullptr);
  /// The same for the scene of that name, wherever it lies. Nothing happens when it is not open.
  void CloseAdditiveScene(const std::string& sceneName, bool releaseScene);
  /// Closes and unloads them all.
  void ReleaseAdditiveScene();
  /// Remembers the active scene as the main one.
  void ResetCurScene();

  EAdditiveSceneLoadState GetAdditiveSceneLoadState(const std::string& sceneName) const;
  void RefreshReallightState();

  void Init() override;
  void Release() override;

 private:
  Routine LoadingAdditiveScene(std::string sceneName, Delegate<void(bool loaded)> done);
  void OnLoadEnd(const Ptr<AdditiveScene>& scene, bool loaded);
  void ShowTop();
  void ReleaseScene(const Ptr<AdditiveScene>& scene);
  void OnSceneUnloading(const Ptr<Object>& sceneName, const Ptr<Object>&);
  static void InnerShowAdditiveScene(AdditiveScene& scene);
  static void InnerHideAdditiveScene(AdditiveScene& scene) { scene.OnHide(); }
  static void SetSetActiveScene(const std::string& sceneName);

  OrderedMap<std::string, Ptr<AdditiveScene>> m_AdditiveSceneDic;
  List<Ptr<AdditiveScene>> m_openSceneStack;
  std::string m_CurSceneName;
};

}  // namespace brelm
