#include "resources/loaders/SceneLoaderManager.h"

#include "core/events/EventSys.h"
#include "engine/scene/Scene.h"
#include "resources/ResourcePathConst.h"
#include "resources/bundles/CoroutineJobQueue.h"
#include "resources/loaders/ResLoaderManager.h"

namespace brelm {
namespace {

Routine inNextFrame(Delegate<void()> work) {
  co_yield nextFrame;
  work();
}

/// A restart opens its first scene while there is no bus.
void announce(EEventType event, const std::string& sceneName) {
  if (EventSys::InstanceIfExists()) EventSys::AddEventNow(event, box(sceneName));
}

}  // namespace

bool SceneLoaderManager::HasLoadedScene(const std::string& sceneName) {
  const Ptr<Scene> scene = SceneSet::find(sceneName);
  return scene && scene->isOpen();
}

void SceneLoaderManager::SetActiveScene(const std::string& sceneName) {
  if (const Ptr<Scene> scene = SceneSet::find(sceneName)) SceneSet::setActive(scene);
}

// ---- Loading

bool SceneLoaderManager::Accept(const std::string& sceneName) {
  if (m_loadedScene.contains(sceneName) || !m_loadingScene.add(sceneName)) return false;
  announce(EEventType::BeginCreateScene, sceneName);
  return true;
}

void SceneLoaderManager::LoadScene(const std::string& sceneName, const SceneLoadingCallback& callback, bool isSingle,
                                   bool needSetActive) {
  if (!Accept(sceneName)) return;
  const CheckSceneLoadingStatusParam load{sceneName, callback, isSingle, needSetActive};
  ResLoaderManager::Instance()->LoadScene(sceneName, isSingle) ? CompleteInNextFrame(load) : Fail(load);
}

void SceneLoaderManager::LoadSceneAsync(const std::string& sceneName, const SceneLoadingCallback& callback,
                                        bool isSingle, bool needSetActive) {
  if (!Accept(sceneName)) return;
  const CheckSceneLoadingStatusParam load{sceneName, callback, isSingle, needSetActive};
  if (!ResLoaderManager::Instance()->LoadSceneAsync(sceneName,
                                                    [self = Ptr(this), load] { self->LoadSceneAsyncHandle(load); }))
    Fail(load);
}

void SceneLoaderManager::LoadSceneAsyncHandle(const CheckSceneLoadingStatusParam& load) {
  const auto opened = [self = Ptr(this), load](const Ptr<Request>& operation) {
    const bool isOpen = operation && HasLoadedScene(load.m_SceneName);
    isOpen ? self->CompleteInNextFrame(load) : self->Fail(load);
  };
  const auto report = [load](float progress) {
    if (load.m_SceneLoadingCallback) load.m_SceneLoadingCallback(load.m_SceneName, "", progress, false);
  };
  ResLoaderManager::Instance()->PushSceneAsyncLoadToCoroutine(opened, load.m_SceneName, load.m_isSingle, report);
}

// Not with a timer: those stand still during a restart, and a logout drops them.
void SceneLoaderManager::CompleteInNextFrame(const CheckSceneLoadingStatusParam& load) {
  CoroutineJobQueue::Instance()->StartCoroutine(
      inNextFrame([self = Ptr(this), load] { self->LoadSceneComplete(load); }));
}

void SceneLoaderManager::LoadSceneComplete(const CheckSceneLoadingStatusParam& load) {
  m_loadedScene.add(load.m_SceneName);
  m_loadingScene.remove(load.m_SceneName);
  if (load.m_needSetActive) SetActiveScene(load.m_SceneName);
  if (load.m_SceneLoadingCallback) load.m_SceneLoadingCallback(load.m_SceneName, "", 1, true);
}

void SceneLoaderManager::Fail(const CheckSceneLoadingStatusParam& load) {
  const std::string error = concat("the scene \"", load.m_SceneName, "\" cannot be loaded");
  Log::error(error);
  m_loadingScene.remove(load.m_SceneName);
  ResLoaderManager::UnloadAssetBundleAsset(load.m_SceneName + ResourcePathConst::FILE_SUFFIX_SCENE);
  if (load.m_SceneLoadingCallback) load.m_SceneLoadingCallback(load.m_SceneName, error, 0, false);
}

// ---- Unloading

void SceneLoaderManager::UnloadSceneAsync(const std::string& sceneName, const Delegate<void()>& cb) {
  m_leaving.add(sceneName);
  announce(EEventType::ReleaseAdditiveScene, sceneName);
  const auto closed = [self = Ptr(this), sceneName, cb](const Ptr<Request>&) {
    self->HandleUnloadSceneDone(sceneName, cb);
  };
  const auto close = [sceneName] {
    return HasLoadedScene(sceneName) ? SceneSet::close(SceneSet::find(sceneName)) : nullptr;
  };
  ResLoaderManager::PushSceneAsyncUnloadToCoroutine(closed, close);
}

void SceneLoaderManager::HandleUnloadSceneDone(const std::string& sceneName, const Delegate<void()>& doneCallBack) {
  m_leaving.remove(sceneName);
  if (!m_loadedScene.remove(sceneName)) m_loadingScene.remove(sceneName);
  ResLoaderManager::UnloadAssetBundleAsset(sceneName + ResourcePathConst::FILE_SUFFIX_SCENE);
  if (doneCallBack) doneCallBack();
}

}  // namespace brelm
