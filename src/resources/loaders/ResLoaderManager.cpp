#include "resources/loaders/ResLoaderManager.h"

#include "engine/assets/AssetPath.h"
#include "resources/ResourcePathConst.h"
#include "resources/bundles/AssetBundleManager.h"
#include "resources/bundles/AsyncLoadTask.h"
#include "resources/bundles/CoroutineJobQueue.h"
#include "resources/instances/PrefabLoaderManager.h"
#include "resources/loaders/AssetLoaderManager.h"
#include "resources/loaders/AudioLoaderManager.h"
#include "resources/loaders/IResourceLoadProxy.h"
#include "resources/loaders/MaterialLoadManager.h"
#include "resources/loaders/TextureLoaderManager.h"
#include "resources/textures/TextureManager.h"
#include "tools/ResoureceRecord.h"
#include "view/audio/AudioSys.h"

namespace brelm {
namespace {

EnumResoucesLoadError errorOf(LoadAssetBundleResultType result, const Ptr<Object>& resource) {
  using enum EnumResoucesLoadError;
  switch (result) {
    // A load at once that found nothing leaves an asset without an object behind.
    case LoadAssetBundleResultType::Success:
      return resource ? E_Success : E_ResourcesMiss;
    case LoadAssetBundleResultType::Failed_Bundle:
      return E_ResourcesPathError;
    case LoadAssetBundleResultType::Failed_Asset:
      return E_ResourcesMiss;
    case LoadAssetBundleResultType::AssetKey_invalid:
      return E_PathError;
  }
  return E_CommonError;
}

void RecordScene(const std::string& name) { ResoureceRecord::Record(name + ResourcePathConst::FILE_SUFFIX_SCENE); }

SceneSet::Mode modeOf(bool isSingle) { return isSingle ? SceneSet::Mode::Single : SceneSet::Mode::Additive; }

// Cleaning up brings nothing to life.
template <class... Service>
void clearAll() {
  ((Service::InstanceIfExists() ? Ptr(Service::InstanceIfExists())->Clear() : void()), ...);
}
template <class... Service>
void disposeAll() {
  ((Service::InstanceIfExists() ? Ptr(Service::InstanceIfExists())->Dispose() : void()), ...);
}

}  // namespace

/// One path on its way, and all who have asked for it.
struct ResLoaderManager::CheckResourceLoadingStatusParam : Object {
  struct Waiter {
    std::string path;
    ResourceLoadedSuccessCallback success;
    ResourceLoadedFailCallback fail;
    const Object* owner;
    /// Has cancelled too late.
    bool hasLeft = false;
  };

  bool IsWanted() const { return !std::ranges::all_of(waiters, &Waiter::hasLeft); }

  std::string m_ResourceLoadPath;
  List<Waiter> waiters;
};

ResLoaderManager::ResLoaderManager() : m_resLoadProxy(make<DefaultResourceLoadProxy>()) { Init(); }
ResLoaderManager::~ResLoaderManager() = default;

void ResLoaderManager::Init() {
  AssetBundleManager::Instance()->Init();
  CoroutineJobQueue::Instance()->StartJobCoroutine();
}

// ---- Assets

bool ResLoaderManager::ContaintsResources(const std::string& fileName) const {
  return AssetBundleManager::Instance()->ContainsAsset(lowerText(fileName));
}

bool ResLoaderManager::CheckPathIsLegal(const std::string& resourcePath) const {
  return !AssetPath::extension(resourcePath).empty() && ContaintsResources(resourcePath);
}

bool ResLoaderManager::CheckIsThere(const std::string& resourcePath) const {
  if (CheckPathIsLegal(resourcePath)) return true;
  Log::warning(concat("There is no asset \"", resourcePath, "\""));
  return false;
}

bool ResLoaderManager::CheckRessIsLoading(const std::string& resourcePath) const {
  return m_LoadingResources.contains(lowerText(resourcePath));
}

Ptr<Object> ResLoaderManager::LoadResource(const std::string& resourcePath) {
  if (!CheckIsThere(resourcePath)) return nullptr;
  const Ptr<BundledAsset> asset = AssetBundleManager::Instance()->LoadAsset(resourcePath);
  return asset ? asset->obj : nullptr;
}

void ResLoaderManager::LoadResourceAsync(const std::string& resourcePath, const ResourceLoadedSuccessCallback& success,
                                         const ResourceLoadedFailCallback& fail, JobPriority priority,
                                         const Object* owner) {
  if (!CheckIsThere(resourcePath)) {
    if (fail) fail(EnumResoucesLoadError::E_PathError, resourcePath);
    return;
  }
  const std::string key = lowerText(resourcePath);
  const auto [place, isNew] = m_LoadingResources.try_emplace(key);
  if (isNew) place->second = make<CheckResourceLoadingStatusParam>();
  const Ptr<CheckResourceLoadingStatusParam> load = place->second;
  load->waiters.add({resourcePath, success, fail, owner});
  if (!isNew) return;

  load->m_ResourceLoadPath = key;
  const auto loaded = [self = Ptr<ResLoaderManager>(this), load](const Ptr<BundledAsset>& asset,
                                                                 LoadAssetBundleResultType result) {
    const Ptr<Object> resource = asset ? asset->obj : nullptr;
    self->Answer(load, resource, errorOf(result, resource));
  };
  if (const Ptr<AsyncLoadTask> task = AssetBundleManager::Instance()->LoadAssetAsync(key, loaded))
    CoroutineJobQueue::Instance()->PushAssetBundleJob(key, task, priority);
}

void ResLoaderManager::Answer(const Ptr<CheckResourceLoadingStatusParam>& load, const Ptr<Object>& resource,
                              EnumResoucesLoadError error) {
  const auto found = m_LoadingResources.find(load->m_ResourceLoadPath);
  if (found == m_LoadingResources.end() || found->second != load) return;
  m_LoadingResources.erase(found);

  // Who has left would unload the asset under the others' hands.
  const bool isWanted = load->IsWanted();
  for (const auto& waiter : load->waiters) {
    if (waiter.hasLeft && isWanted) continue;
    guard([&] {
      if (error != EnumResoucesLoadError::E_Success) {
        if (waiter.fail) waiter.fail(error, waiter.path);
      } else if (waiter.success) {
        waiter.success(resource, waiter.path);
      }
    });
  }
}

bool ResLoaderManager::CancelLoadingJob(const std::string& resourcePath, const Object* owner) {
  const std::string key = lowerText(resourcePath);
  const auto found = m_LoadingResources.find(key);
  if (found == m_LoadingResources.end()) return false;
  for (auto& waiter : found->second->waiters) waiter.hasLeft |= !owner || waiter.owner == owner;
  if (found->second->IsWanted() || !CoroutineJobQueue::Instance()->CancelJob(key)) return false;
  m_LoadingResources.erase(found);
  return true;
}

void ResLoaderManager::UnloadAssetBundleAsset(const std::string& resourcePath) {
  if (const auto& bundles = AssetBundleManager::InstanceIfExists()) bundles->UnloadAsset(resourcePath);
}

// ---- Scenes

bool ResLoaderManager::LoadScene(const std::string& sceneName, bool isSingle) {
  RecordScene(sceneName);
  AssetBundleManager::Instance()->LoadScene(sceneName);
  return m_resLoadProxy->LoadScene(sceneName, modeOf(isSingle));
}

bool ResLoaderManager::LoadSceneAsync(const std::string& sceneName, const Delegate<void()>& loadSceneAsyncHandle) {
  RecordScene(sceneName);
  return AssetBundleManager::Instance()->LoadSceneAsync(sceneName, loadSceneAsyncHandle);
}

void ResLoaderManager::PushSceneAsyncLoadToCoroutine(const SceneJobCallback& callback, const std::string& sceneName,
                                                     bool isSingle, const Delegate<void(float)>& loadingProgess) {
  const auto open = [self = Ptr(this), sceneName, isSingle] {
    return self->LoadSceneRessAsyncHandle(sceneName, isSingle);
  };
  CoroutineJobQueue::Instance()->PushSceneJob(callback, open, loadingProgess);
}

// Static, and it starts the queue: to close a scene is no reason to read the database.
void ResLoaderManager::PushSceneAsyncUnloadToCoroutine(const SceneJobCallback& callback,
                                                       const Delegate<Ptr<Request>()>& unloadSceneAsyncHandle) {
  const Ptr<CoroutineJobQueue> jobs = CoroutineJobQueue::Instance();
  jobs->StartJobCoroutine();
  jobs->PushSceneJob(callback, unloadSceneAsyncHandle);
}

Ptr<Request> ResLoaderManager::LoadSceneRessAsyncHandle(const std::string& sceneName, bool isSingle) {
  return m_resLoadProxy->LoadSceneAsync(sceneName, modeOf(isSingle));
}

// ---- Housekeeping

void ResLoaderManager::RestartClear() {
  CoroutineJobQueue::Instance()->ClearAllJobs();
  clearAll<TextureManager, MaterialLoadManager, AudioSys, PrefabLoaderManager, AssetLoaderManager>();
  m_LoadingResources.clear();
}

void ResLoaderManager::Dispose() {
  disposeAll<TextureLoaderManager, MaterialLoadManager, AudioLoaderManager, PrefabLoaderManager, AssetLoaderManager,
             AssetBundleManager>();
  m_LoadingResources.clear();
  TSingleton::Dispose();
}

}  // namespace brelm
