/*
 * Lays further scenes over the current one and keeps track of which is on top. The dictionary
 * holds one record per scene name with its load state, the stack the order in which scenes were
 * entered. A loaded top is made the active scene; with an empty stack m_CurSceneName is, so
 * ResetCurScene has to set that beforehand. Entering a scene that is not loaded starts a routine
 * that reports to OnLoadEnd, and giving one up goes through ReleaseScene. A record given up while
 * loading waits in state Release until its load has ended.
 */
#include "map/AdditiveSceneMgr.h"

#include "core/events/EventSys.h"
#include "core/start/GameRoot.h"
#include "engine/scene/Routine.h"
#include "engine/scene/Scene.h"
#include "resources/loaders/SceneLoaderManager.h"
#include "schema/tables/maps.h"
#include "tables/TableLoader.h"
#include "view/lighting/CWeatherSys.h"
#include "view/lighting/SceneShaderController.h"

namespace brelm {

// ---- One scene

AdditiveScene::AdditiveScene(std::string sceneName) : mSceneName(std::move(sceneName)) {
  // The first matching row counts. Without one the config stays empty, and OnShow pushes no light
  // state.
  for (const auto& row : TableLoader::Instance()->GetTable<ResAdditiveSceneConfigList>()) {
    if (!m_additiveSceneConfig && row->sceneName == mSceneName) m_additiveSceneConfig = row;
  }
}

void AdditiveScene::OnShow() {
  // The flag pairs a push with one pop: showing twice pushes once, and OnHide pops just what was
  // pushed here.
  if (m_additiveSceneConfig && !std::exchange(m_hasPushedLight, true))
    CWeatherSys::Instance()->PushRealTimeLightState(m_additiveSceneConfig->enableLight);
}

void AdditiveScene::OnHide() {
  if (std::exchange(m_hasPushedLight, false)) CWeatherSys::Instance()->PopRealTimeLightState();
}

void AdditiveScene::SetCurRealTimeLightState() {
  m_bEnableRealTimeLight = SceneShaderController::IsEnableRealtimeLight();
}

// ---- The stack

void AdditiveSceneMgr::Init() {
  EventSys::AddHandler(EEventType::ReleaseAdditiveScene, bind(this, &AdditiveSceneMgr::OnSceneUnloading));
}

void AdditiveSceneMgr::Release() {
  ReleaseAdditiveScene();
  EventSys::RemoveHander(this);
}

void AdditiveSceneMgr::EnterAdditiveScene(const std::string& sceneName, const Callback& callback) {
  if (!m_AdditiveSceneDic.contains(sceneName)) m_AdditiveSceneDic.add(sceneName, make<AdditiveScene>(sceneName));
  const Ptr<AdditiveScene> scene = m_AdditiveSceneDic.at(sceneName);
  if (!m_openSceneStack.empty()) InnerHideAdditiveScene(*m_openSceneStack.back());
  scene->SetCurRealTimeLightState();
  m_openSceneStack.add(scene);

  const EAdditiveSceneLoadState state = scene->mLoadState;
  if (state == EAdditiveSceneLoadState::LoadDone) {
    InnerShowAdditiveScene(*scene);
    if (callback) callback();
  } else if (state != EAdditiveSceneLoadState::Loading) {
    // A scene in Release goes back to Loading here and takes the new callback, so the routine
    // still under way ends for it as for a fresh one.
    scene->mLoadState = EAdditiveSceneLoadState::Loading;
    scene->m_loaded = callback;
    // One that was given up is still on its way.
    if (state == EAdditiveSceneLoadState::None)
      GameRoot::Instance()->startRoutine(
          LoadingAdditiveScene(sceneName, weakly(this, [this, scene](bool loaded) { OnLoadEnd(scene, loaded); })));
  }
}

// Name and callback come by value, since the routine goes on after its caller has returned.
Routine AdditiveSceneMgr::LoadingAdditiveScene(std::string sceneName, Delegate<void(bool)> done) {
  const SceneLoadingCallback report = [done](const std::string& name, const std::string& error, float, bool isDone) {
    if (!error.empty()) {
      Log::error(concat("The scene ", name, " cannot be added: ", error));
      done(false);
    } else if (isDone) {
      // OnLoadEnd runs inside done, so the right scene has been asked for as the active one before
      // the light map is changed.
      done(true);
      if (const auto& light = SceneShaderController::Instance()) light->ModifyLightMap();
    }
  };
  // One that is on its way out would pass for loaded, and the loader ignores one that somebody else has sent for.
  const auto isInTheWay = [&] {
    const Ptr<SceneLoaderManager> loader = SceneLoaderManager::Instance();
    return loader->IsLeaving(sceneName) || loader->GetLoadingScenes().contains(sceneName);
  };
  while (isInTheWay()) co_yield nextFrame;
  if (SceneLoaderManager::HasLoadedScene(sceneName)) {
    report(sceneName, {}, 1, true);
  } else {
    SceneLoaderManager::Instance()->LoadSceneAsync(sceneName, report, /*isSingle=*/false, /*needSetActive=*/true);
  }
  co_yield nextFrame;
}

void AdditiveSceneMgr::OnLoadEnd(const Ptr<AdditiveScene>& scene, bool loaded) {
  const Callback callback = std::exchange(scene->m_loaded, nullptr);
  const bool isGivenUp = scene->mLoadState == EAdditiveSceneLoadState::Release;
  // None means that OnSceneUnloading dropped the record meanwhile, so the late arrival is ignored.
  if (scene->mLoadState == EAdditiveSceneLoadState::None) return;
  // The state changes before ReleaseScene, which would turn back at Release; as LoadDone the
  // given-up scene is unloaded in the normal way. A failed load goes back to None, so entering the
  // scene again starts a new one.
  scene->mLoadState = loaded ? EAdditiveSceneLoadState::LoadDone : EAdditiveSceneLoadState::None;
  if (isGivenUp) ReleaseScene(scene);
  // The loader has made it the active scene, whatever lies on top.
  ShowTop();
  if (loaded && !isGivenUp && callback) callback();
}

void AdditiveSceneMgr::ExitAdditiveScene(bool releaseScene, const Callback& callback) {
  if (!m_openSceneStack.empty()) {
    const Ptr<AdditiveScene> scene = m_openSceneStack.back();
    m_openSceneStack.pop_back();
    InnerHideAdditiveScene(*scene);
    if (releaseScene) ReleaseScene(scene);
  }
  ShowTop();
  if (callback) callback();
}

void AdditiveSceneMgr::CloseAdditiveScene(const std::string& sceneName, bool releaseScene) {
  // Searching from the top closes the uppermost entry of that name. With A, B and C open, closing
  // C shows B, while closing B just takes it out from under C.
  for (int i = m_openSceneStack.count() - 1; i >= 0; --i) {
    const Ptr<AdditiveScene> scene = m_openSceneStack[i];
    if (scene->mSceneName != sceneName) continue;
    if (i == m_openSceneStack.count() - 1) return ExitAdditiveScene(releaseScene);
    m_openSceneStack.removeAt(i);
    if (releaseScene) ReleaseScene(scene);
    return;
  }
}

void AdditiveSceneMgr::ShowTop() {
  if (m_openSceneStack.empty()) return SetSetActiveScene(m_CurSceneName);
  // A top that is still loading is left alone, since OnLoadEnd calls here again when it arrives.
  if (m_openSceneStack.back()->mLoadState == EAdditiveSceneLoadState::LoadDone)
    InnerShowAdditiveScene(*m_openSceneStack.back());
}

/// One that is loading stays known until it has arrived: the loader would not load it a second time.
void AdditiveSceneMgr::ReleaseScene(const Ptr<AdditiveScene>& scene) {
  if (scene->mLoadState == EAdditiveSceneLoadState::Loading) scene->mLoadState = EAdditiveSceneLoadState::Release;
  if (scene->mLoadState == EAdditiveSceneLoadState::Release) return;
  // After OnSceneUnloading the name may belong to a newer record, which must stay.
  if (m_AdditiveSceneDic.valueOr(scene->mSceneName, nullptr) == scene) m_AdditiveSceneDic.remove(scene->mSceneName);
  // The state becomes None at once, so a second release of the same record unloads nothing.
  const bool isLoaded =
      std::exchange(scene->mLoadState, EAdditiveSceneLoadState::None) == EAdditiveSceneLoadState::LoadDone;
  const Ptr<SceneLoaderManager> loader = SceneLoaderManager::Instance();
  if (isLoaded && SceneLoaderManager::HasLoadedScene(scene->mSceneName) && !loader->IsLeaving(scene->mSceneName))
    loader->UnloadSceneAsync(scene->mSceneName);
}

void AdditiveSceneMgr::ReleaseAdditiveScene() {
  // They take frames to go. Where the same map is entered again, one of them would pass for its scene meanwhile.
  if (!m_openSceneStack.empty()) SetSetActiveScene(m_CurSceneName);
  for (const auto& [name, scene] : m_AdditiveSceneDic) {
    // The light is that of the scene that goes too.
    scene->m_hasPushedLight = false;
    ReleaseScene(scene);
  }
  // Records still loading stay in the dictionary in state Release, and OnLoadEnd removes them
  // later.
  m_openSceneStack.clear();
}

void AdditiveSceneMgr::OnSceneUnloading(const Ptr<Object>& sceneName, const Ptr<Object>&) {
  const auto scene = m_AdditiveSceneDic.valueOr(toText(sceneName), nullptr);
  if (!scene || scene->mLoadState == EAdditiveSceneLoadState::None) return;
  // With None set, a record still on the stack does not unload its scene a second time when it is
  // released.
  scene->mLoadState = EAdditiveSceneLoadState::None;
  m_AdditiveSceneDic.remove(scene->mSceneName);
}

// To be called while the base scene is active, as this is the name that ShowTop returns to.
void AdditiveSceneMgr::ResetCurScene() { m_CurSceneName = SceneSet::active()->name(); }

EAdditiveSceneLoadState AdditiveSceneMgr::GetAdditiveSceneLoadState(const std::string& sceneName) const {
  const auto* scene = m_AdditiveSceneDic.get(sceneName);
  return scene ? (*scene)->mLoadState : EAdditiveSceneLoadState::None;
}

void AdditiveSceneMgr::RefreshReallightState() {
  for (const auto& [name, scene] : m_AdditiveSceneDic) scene->SetCurRealTimeLightState();
}

void AdditiveSceneMgr::InnerShowAdditiveScene(AdditiveScene& scene) {
  scene.OnShow();
  SetSetActiveScene(scene.mSceneName);
}

void AdditiveSceneMgr::SetSetActiveScene(const std::string& sceneName) {
  SceneLoaderManager::SetActiveScene(sceneName);
}

}  // namespace brelm
