#pragma once
#include "core/systems/TCoreSystem.h"
#include "engine/scene/Routine.h"

namespace brelm {

/// Changes the main scene behind a loading screen: the old scene goes, the old game state leaves, the new scene comes
/// on top of an empty one. The progress runs from 0 to 0.7 meanwhile; the rest is the new state's.
///
/// The latest request wins. An earlier one stops at its next step and never calls back; a scene that it has sent for
/// is closed again when it arrives, unless the latest wants the same.
class LoadingSys : public TCoreSystem<LoadingSys> {
 public:
  static constexpr float UNLOAD_SCENE_PROGRESS = 0.2f, MAX_BEFORE_START_LOAD_SCENE_PROGRESS = 0.29f;
  static constexpr float START_LOAD_SCENE_PROGRESS = 0.3f, MAX_BEFORE_SCENE_LOADED_PROGRESS = 0.69f;
  static constexpr float SCENE_LOAD_COMPLETE_PROGRESS = 0.7f;

  /// Calls back when the new scene is there. One that cannot be loaded is logged, and the change ends without a call.
  void StartLoading(const std::string& sceneName, const Delegate<void()>& done);
  /// Shows the loading screen for a while, and loads nothing.
  void StartFakeLoading(float seconds, const Delegate<void()>& done);
  /// For the map that comes next; empty for no window.
  std::string GetLoadingWindowName() const;

  /// 0 while no change is under way.
  static float GetLoadingProgress() { return Shared().m_loadingProgress; }
  /// One step on, unless the cap is reached.
  static void UpdateLoadingProgress(float cap, float step);
  static bool m_loadSceneComplete() { return Shared()._m_loadSceneComplete; }
  static void SetLoadSceneComplete(bool complete) { Shared()._m_loadSceneComplete = complete; }

  /// Unloads the main scene.
  void ReleseMainScene();
  /// The same after the story map's scene, which lies in the main city.
  void ReleaseMainCityScene();

  void Init() override;
  void Release() override;

 private:
  struct State {
    float m_loadingProgress = 0;
    bool _m_loadSceneComplete = false;
    /// The main scene. Forgotten as soon as it is told to go.
    std::string m_lastSceneName;
    bool m_hasLoadDummy = false;
  };
  static State& Shared() { return processState<State>(); }

  /// One change of scenes.
  struct Change : Object {
    std::string scene;
    Delegate<void()> done;
    /// All is done but for the scene's arrival.
    bool waitsForScene = false;
  };

  Routine Run(Ptr<Change> change);
  void BeginUnload(const std::string& target);
  std::string TakeMainScene();
  void UnloadMainScene(const std::string& sceneName);
  void Unload(const std::string& sceneName);
  bool IsInTheWay(const std::string& sceneName) const;
  void BeginLoad(const std::string& sceneName);
  void OnSceneReport(const std::string& sceneName, const std::string& error, float progress, bool isDone);
  void Complete();
  void HandleSetNeedLoadingUI(const Ptr<Object>& needed, const Ptr<Object>&);

  bool needLoadingUI = true;
  /// The latest change, while it is under way.
  Ptr<Change> m_change;
  /// Main scenes on their way in and out.
  OrderedSet<std::string> m_arriving, m_leaving;
};

}  // namespace brelm
