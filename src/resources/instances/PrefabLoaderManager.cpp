/*
 * Passes requests for templates and instances on to two objects that it owns: a cache of templates
 * and a pool of instances built on that cache. Instances are asked of the pool and parked there,
 * while loading, cancelling and destroying go straight to the cache. What it adds itself is the
 * number by which a request can be cancelled, the residency of preloaded templates and the order
 * in which things are torn down.
 */
#include "resources/instances/PrefabLoaderManager.h"

#include "engine/base/SharedLogic.h"
#include "resources/instances/GBInstanceComponent.h"
#include "resources/instances/ResourcesGBInstancePool.h"
#include "resources/merging/CMergeRessSys.h"

namespace brelm {
namespace {

// PrefabManager::Register files a request for an instance under that instance's own ID, so this
// number can be handed to CancelAsyncInstanceCallBack as it is. No instance gives 0.
uint32_t numberOf(const Ptr<InstanceObject>& instance) { return instance ? instance->m_instanceID : 0; }

}  // namespace

// The pool's constructor needs the cache. Members are initialised in the order of their
// declaration, so m_prefabManager must stay above m_resourcesGBInstancePool in the header.
PrefabLoaderManager::PrefabLoaderManager()
    : m_prefabManager(make<PrefabManager>()),
      m_resourcesGBInstancePool(make<ResourcesGBInstancePool>(m_prefabManager)) {}

PrefabManager& PrefabLoaderManager::Templates() const { return *m_prefabManager; }
ResourcesGBInstancePool& PrefabLoaderManager::Pool() const { return *m_resourcesGBInstancePool; }

// ---- Instances

Ptr<InstanceObject> PrefabLoaderManager::CreateInstance(const std::string& resourcePath, RessStorgeType storeType,
                                                        const Ptr<Transform>& parentTrans) {
  return Pool().CreateInstance(resourcePath, {.m_parentTrans = parentTrans, .m_storeType = storeType});
}

void PrefabLoaderManager::CreateInstance(const std::string& resourcePath,
                                         const InitializeInstanceCallback& initCallback, RessStorgeType storeType,
                                         const Ptr<Object>& param, const InitializeInstanceFailCallback& failCallBack,
                                         JobPriority priority, const Ptr<Transform>& parentTrans) {
  // The true in fifth place sets this apart from CreateInstanceAsync, which passes false. The
  // pool's result is dropped, so the caller meets the instance only in initCallback.
  Pool().CreateInstance(resourcePath, {initCallback, failCallBack, param, parentTrans, true, priority, storeType});
}

uint32_t PrefabLoaderManager::CreateInstanceAsync(const std::string& resourcePath,
                                                  const InitializeInstanceCallback& initCallback,
                                                  RessStorgeType storeType, const Ptr<Object>& param,
                                                  const InitializeInstanceFailCallback& failCallBack,
                                                  JobPriority priority, const Ptr<Transform>& parentTrans) {
  return numberOf(Pool().CreateInstance(resourcePath,
                                        {initCallback, failCallBack, param, parentTrans, false, priority, storeType}));
}

uint32_t PrefabLoaderManager::CreateMergeMonsterInstance(const InitializeInstanceCallback& initCallback,
                                                         RessStorgeType storeType, const Ptr<Object>& param,
                                                         EnumMergeType mergeType,
                                                         const InitializeInstanceFailCallback& failCallBack,
                                                         const List<std::string>& pathArray) {
  return numberOf(Pool().CreateInstance(
      CMergeRessSys::GetMergeMonsterKey(pathArray),
      {initCallback, failCallBack, param, nullptr, true, JobPriority::Normal, storeType, mergeType, pathArray}));
}

uint32_t PrefabLoaderManager::CreateMergeMonsterInstanceForMount(
    const InitializeInstanceCallback& initCallback, RessStorgeType storeType, const Ptr<Object>& param,
    EnumMergeType mergeType, const InitializeInstanceFailCallback& failCallBack, const List<std::string>& pathArray,
    const List<std::string>& materialArray, const std::string& key) {
  // The caller brings the key. PrefabManager keeps one template for each key, so other parts or
  // materials need another key.
  return numberOf(Pool().CreateInstance(key, {initCallback, failCallBack, param, nullptr, true, JobPriority::High,
                                              storeType, mergeType, pathArray, materialArray}));
}

void PrefabLoaderManager::CancelAsyncInstanceCallBack(uint32_t id) { Templates().CancelAsyncInstanceCallBack(id); }

void PrefabLoaderManager::PreWarmInstance(const std::string& resourcePath, int num, bool bSyncLoad,
                                          const InstanceAction& createInstanceCallBack,
                                          const PathAction& preWarmCompleteCallBack) {
  Pool().PreWarmInstance(resourcePath, num, bSyncLoad, createInstanceCallBack, preWarmCompleteCallBack);
}

void PrefabLoaderManager::SetAnimatorToUsingCache(const Ptr<SceneObject>& gb) { Pool().SetAnimatorToUsingCache(gb); }

// ---- Their end

void PrefabLoaderManager::RecycleInstance(const Ptr<InstanceObject>& instanceObject) {
  // A named object, so that it lasts until the function returns and covers all that the recycling
  // sets going.
  const SharedLogic::ForTheView onlySeen;
  // By a reference of its own: the caller's may be cleared by what switching the object off sets going.
  guard([&] { Pool().RecycleInstance(Ptr(instanceObject), false); });
}

void PrefabLoaderManager::RecycleInstances(const Ptr<SceneObject>& gb) {
  if (!gb) return;
  // Inactive children are included. The mark and its instance are checked anew in each round,
  // since recycling one may affect those still to come.
  for (const Ptr<GBInstanceComponent>& mark : gb->componentsInChildren<GBInstanceComponent>(true)) {
    const Ptr<InstanceObject> instance = mark ? mark->GetInstanceObj() : nullptr;
    if (!instance) continue;
    instance->Release();
    RecycleInstance(instance);
  }
}

void PrefabLoaderManager::DestroyInstance(const Ptr<InstanceObject>& instanceObject) {
  // The copy keeps the instance alive to the end of DestoryResource, which takes it off its
  // template's list, destroys its object and still writes to it afterwards.
  if (instanceObject) Templates().DestoryResource(Ptr(instanceObject));
}

void PrefabLoaderManager::DestroySingleInstance(const Ptr<InstanceObject>& instanceObject) {
  if (instanceObject) Templates().DestorySingleResource(Ptr(instanceObject));
}

// ---- Templates

Ptr<SceneObject> PrefabLoaderManager::LoadPrefab(const std::string& resourcePath, RessStorgeType storeType) {
  return Templates().LoadPrefab(resourcePath, storeType);
}

Ptr<SceneObject> PrefabLoaderManager::PreLoadPrefab(const std::string& resourcePath, RessStorgeType storeType) {
  // Claim, which LoadPrefab calls, sets the residency only of a template that is waiting to be
  // unloaded. One in normal use would keep its old residency, so it is set here first.
  if (const Ptr<InstanceResource> cached = Templates().GetInstanceResource(resourcePath))
    cached->SetStoreType(storeType);
  return LoadPrefab(resourcePath, storeType);
}

uint32_t PrefabLoaderManager::LoadPrefabAsync(const std::string& resourcePath,
                                              const ResourceLoadedSuccessCallbackWithParam& resourceLoadedCallback,
                                              const Ptr<Object>& callbackCustomParam,
                                              const ResourceLoadedFailCallbackWithParam& failCallBack,
                                              RessStorgeType storeType, JobPriority priority) {
  return Templates().LoadPrefabAsync(resourcePath, {resourceLoadedCallback, callbackCustomParam, failCallBack},
                                     storeType, priority);
}

void PrefabLoaderManager::PreLoadPrefabAsync(const std::string& resourcePath,
                                             const ResourceLoadedSuccessCallbackWithParam& resourceLoadedCallback,
                                             const Ptr<Object>& callbackCustomParam,
                                             const ResourceLoadedFailCallbackWithParam& failCallBack,
                                             RessStorgeType storeType, JobPriority priority) {
  // Set apart from the load for the same reason as in PreLoadPrefab. The number of the request is
  // dropped below, so the caller cannot cancel it.
  if (const Ptr<InstanceResource> cached = Templates().GetInstanceResource(resourcePath))
    cached->SetStoreType(storeType);
  LoadPrefabAsync(resourcePath, resourceLoadedCallback, callbackCustomParam, failCallBack, storeType, priority);
}

bool PrefabLoaderManager::PrefetchResource(const std::string& resourcePath, bool bSyncLoad, RessStorgeType storeType) {
  // Claim does more than look: it takes a cached template off the list of those to be unloaded. So
  // false can also mean that the template has just been kept from its end.
  if (resourcePath.empty() || Templates().Claim(resourcePath, storeType)) return false;
  if (bSyncLoad) {
    LoadPrefab(resourcePath, storeType);
  } else {
    LoadPrefabAsync(resourcePath, nullptr, nullptr, nullptr, storeType);
  }
  // True does not promise success. A synchronous load may have failed, and a second asynchronous
  // call made before the first has ended finds nothing cached, joins the load under way and
  // returns true as well.
  return true;
}

void PrefabLoaderManager::UnloadAsset(const std::string& resourcePath) { Templates().UnloadAsset(resourcePath); }

List<Ptr<InstanceObject>> PrefabLoaderManager::GetInstanceList(const std::string& resourcePath) const {
  const Ptr<InstanceResource> cached = Templates().GetInstanceResource(resourcePath);
  return cached ? cached->m_instanceObjList : List<Ptr<InstanceObject>>();
}

// ---- For those who merge templates

bool PrefabLoaderManager::CheckRessIsLoading(const std::string& resourcePath,
                                             const ResourceLoadedSuccessCallbackWithParam& resourceLoadedCallback,
                                             const Ptr<Object>& callbackCustomParam,
                                             const ResourceLoadedFailCallbackWithParam& failCallBack,
                                             RessStorgeType storeType, JobPriority priority) {
  uint32_t id = 0;
  // The request is filed whichever answer comes back. After false the caller must begin the merge
  // and report its end through HandleMergeDone or AssetAsyncLoadFailHandle, or the request stays
  // unanswered.
  return Templates().CheckRessIsLoading(resourcePath, {resourceLoadedCallback, callbackCustomParam, failCallBack},
                                        storeType, priority, id);
}

void PrefabLoaderManager::HandleMergeDone(const Ptr<SceneObject>& gb, const std::string& resourcePath,
                                          EnumMergeType mergeType) {
  Templates().HandleMergeDone(gb, resourcePath, mergeType);
}

void PrefabLoaderManager::AssetAsyncLoadFailHandle(EnumResoucesLoadError error, const std::string& resourcePath) {
  Templates().ResAsyncLoadedFailCallback(error, resourcePath);
}

// ---- Housekeeping

namespace {

void dropMerges() {
  if (const auto& merger = CMergeRessSys::InstanceIfExists()) merger->DropJobs();
}

}  // namespace

void PrefabLoaderManager::CancelLoadingRes() {
  Templates().CancelLoadingRes();
  dropMerges();
}
void PrefabLoaderManager::ClearNoUse() { Templates().ClearNoUse(); }
void PrefabLoaderManager::ClearPool() { Pool().Clear(); }

void PrefabLoaderManager::Clear() {
  // The order matters. Templates().Clear() unloads only templates whose list of instances is
  // empty, so the instances have to go first: the parked ones, then those that
  // DestoryAllNeverResource picks.
  Pool().Clear();
  Templates().DestoryAllNeverResource();
  Templates().Clear();
  dropMerges();
}

void PrefabLoaderManager::Dispose() {
  // A reference held until the function returns, so that the object outlives whatever lets go of
  // it on the way.
  const Ptr<PrefabLoaderManager> self = this;
  Clear();
  Pool().Dispose();
  TSingleton::Dispose();
}

}  // namespace brelm
