/*
 * Keeps templates by path, loads those that are missing and unloads those that have lost their
 * last instance. A waiting request lies in m_AsyncLoadBaseCallBackDic under its number, and loads
 * carry only such numbers. A load that ends well joins one of two queues, which UpdateHandle works
 * off within a time limit for each frame. A template without instances can be put on m_destoryList
 * with a due time, and Claim fetches it back if it is wanted before it is unloaded. UpdateHandle
 * unregisters itself once the queues and that list are empty.
 */
#include "resources/instances/PrefabManager.h"

#include "core/systems/SystemManager.h"
#include "core/time/TimerSys.h"
#include "engine/assets/Template.h"
#include "engine/scene/Clock.h"
#include "resources/instances/GBInstanceComponent.h"
#include "resources/instances/InstanceRequest.h"
#include "resources/loaders/ResLoaderManager.h"
#include "resources/merging/CMergeRessSys.h"

namespace brelm {
namespace {

Ptr<SceneObject> prefabOf(const Ptr<Object>& resource) {
  const Ptr<Template> loaded = as<Template>(resource);
  return loaded ? loaded->object() : nullptr;
}

// Chooses between the two queues: High, for one, is urgent, while Normal and NoCancel wait in the
// ordinary one.
bool isUrgent(JobPriority priority) { return priority != JobPriority::Normal && priority != JobPriority::NoCancel; }

int64_t serverMilliseconds() {
  const Ptr<TimerSys>& timers = TimerSys::InstanceIfExists();
  return timers ? timers->GetCurrentDateMTimes() : Clock::unixMilliseconds();
}

}  // namespace

// ---- Loading

Ptr<InstanceResource> PrefabManager::Claim(const std::string& ressPath, RessStorgeType storeType) {
  const Ptr<InstanceResource> resource = GetInstanceResource(ressPath);
  if (resource) CheckAndRemoveInstanceResourceFromInDestoryList(resource, storeType);
  return resource;
}

void PrefabManager::CheckAndRemoveInstanceResourceFromInDestoryList(const Ptr<InstanceResource>& resource,
                                                                    RessStorgeType storeType) {
  // 0 means that the template is not waiting for its end. Its residency is then left alone,
  // whatever storeType says.
  if (resource->m_destoryTime == 0) return;
  RemoveFromDestoryList(resource);
  resource->SetStoreType(storeType);
}

Ptr<InstanceResource> PrefabManager::AddResourceToCache(const Ptr<SceneObject>& prefab, const std::string& path,
                                                        RessStorgeType storeType, EnumMergeType mergeType) {
  // The first to arrive stays: for a cached path, prefab and storeType are ignored. None comes
  // back only when nothing is cached and prefab is none, which HandleMergeDone takes as a failure.
  if (const Ptr<InstanceResource> cached = GetInstanceResource(path); cached || !prefab) return cached;
  const auto resource = make<InstanceResource>();
  resource->m_resPath = path;
  resource->m_Prefab = prefab;
  resource->m_stoyeType = storeType;
  resource->m_mergeType = mergeType;
  return m_MapResources[path] = resource;
}

Ptr<SceneObject> PrefabManager::LoadPrefab(const std::string& resourcePath, RessStorgeType storeType) {
  if (const Ptr<InstanceResource> cached = Claim(resourcePath, storeType)) return cached->m_Prefab;
  // A failed load leaves no entry, so the next call tries again. If an asynchronous load of the
  // same path ends later, AddResourceToCache keeps the template cached here.
  const Ptr<SceneObject> prefab = prefabOf(ResLoaderManager::Instance()->LoadResource(resourcePath));
  AddResourceToCache(prefab, resourcePath, storeType, EnumMergeType::EMT_NONE);
  return prefab;
}

uint32_t PrefabManager::LoadPrefabAsync(const std::string& resourcePath, const AsyncLoadBaseCallBack& request,
                                        RessStorgeType storeType, JobPriority priority) {
  uint32_t id = 0;
  if (const Ptr<InstanceResource> cached = Claim(resourcePath, storeType)) {
    // The callback runs inside the call and id stays 0. In the other branch the request is filed
    // before BeginLoad, so that a load which fails at once still finds it.
    request.ExecuteLoadSuccessCallback(cached->m_Prefab, resourcePath);
  } else if (!CheckRessIsLoading(resourcePath, request, storeType, priority, id)) {
    BeginLoad(resourcePath, priority);
  }
  return id;
}

bool PrefabManager::CheckRessIsLoading(const std::string& resourcePath, const AsyncLoadBaseCallBack& request,
                                       RessStorgeType storeType, JobPriority priority, uint32_t& loadUniqueId) {
  auto load = as<AsyncLoadPrefabParam>(m_LoadingRes.valueOr(resourcePath, nullptr));
  const bool wasLoading = load != nullptr;
  // Only the first request makes the load and sets its priority. Two requests for one path get
  // false, then true: the work is begun once, and both numbers end up in m_callBack.
  if (!wasLoading) {
    m_LoadingRes[resourcePath] = load = make<AsyncLoadPrefabParam>();
    load->m_ResourcePath = resourcePath;
    load->priority = priority;
  }
  if (InstanceResource::IsHigherStoreType(load->m_storeType, storeType)) load->m_storeType = storeType;
  loadUniqueId = Register(request);
  load->m_callBack.push_back(loadUniqueId);
  return wasLoading;
}

uint32_t PrefabManager::Register(const AsyncLoadBaseCallBack& request) {
  const auto forInstance = as<ResourceLoadedParam>(request.m_CallbackCustomParam);
  // Both kinds of request share one map, so a number used twice would replace the older request.
  const uint32_t id =
      forInstance ? forInstance->m_InstanceObject->m_instanceID : AsyncLoadBaseCallBack::GenerateUniqueInstanceID();
  m_AsyncLoadBaseCallBackDic[id] = request;
  return id;
}

std::optional<AsyncLoadBaseCallBack> PrefabManager::TakeRequest(uint32_t id) {
  // Taken out before it is run, so that it is answered once at most, even if its callback leads
  // back here. None means that it was cancelled or already taken.
  auto found = m_AsyncLoadBaseCallBackDic.extract(id);
  if (!found) return std::nullopt;
  return std::move(found.mapped());
}

void PrefabManager::ResAsyncLoadedSuccessCallback(const Ptr<Object>& resource, const std::string& resourcePath) {
  HandleMergeDone(prefabOf(resource), resourcePath, EnumMergeType::EMT_NONE);
}

void PrefabManager::HandleMergeDone(const Ptr<SceneObject>& gb, const std::string& resourcePath,
                                    EnumMergeType mergeType) {
  const auto load = as<AsyncLoadPrefabParam>(TakeLoad(resourcePath));
  if (!load) {
    // With no load on record nobody waits for this template. It is cached all the same, but its
    // time to be unloaded begins to run at once.
    if (gb && !GetInstanceResource(resourcePath))
      AddToDestoryList(AddResourceToCache(gb, resourcePath, RessStorgeType::RST_Never, mergeType));
  } else if (AddResourceToCache(gb, resourcePath, load->m_storeType, mergeType)) {
    HandleOnResourceLoaded(load);
  } else {
    // Reached only when gb is none and nothing is cached. If LoadPrefab has cached the path in the
    // meantime, the requests succeed even without gb.
    HandleOnResourceLoadFail(*load, EnumResoucesLoadError::E_ResourcesMiss);
  }
}

void PrefabManager::HandleOnResourceLoadFail(AsyncLoadResParam& load, EnumResoucesLoadError error) {
  for (const uint32_t id : static_cast<AsyncLoadPrefabParam&>(load).m_callBack) {
    if (const auto request = TakeRequest(id)) request->ExecuteLoadFailCallback(error, load.m_ResourcePath);
  }
}

// ---- Waiting for one's turn

void PrefabManager::AddCallBackToInstanceResList(const std::string& resPath, const AsyncLoadBaseCallBack& request,
                                                 JobPriority priority) {
  // Dresses a single request as a load that has ended, so that it waits in the same queues under
  // the same time limit.
  const auto load = make<AsyncLoadPrefabParam>();
  load->m_ResourcePath = resPath;
  load->priority = priority;
  load->m_callBack.push_back(Register(request));
  HandleOnResourceLoaded(load);
}

void PrefabManager::HandleOnResourceLoaded(const Ptr<AsyncLoadPrefabParam>& load) {
  StartTimer();
  if (m_queued.add(load->m_ResourcePath, load))
    return (isUrgent(load->priority) ? m_PriorityInstanceResList : m_InstanceResList).push_back(load);

  const Ptr<AsyncLoadPrefabParam> queued = m_queued.at(load->m_ResourcePath);
  // The path is queued already, so its entry takes over the numbers: 7 and 8 waiting and 9
  // arriving make 7, 8, 9.
  queued->m_callBack.insert(queued->m_callBack.end(), load->m_callBack.begin(), load->m_callBack.end());
  if (isUrgent(load->priority) && !isUrgent(queued->priority)) {
    queued->priority = load->priority;
    // An entry stands in one queue only, so it leaves the ordinary one before it joins the urgent
    // one.
    std::erase(m_InstanceResList, queued);
    m_PriorityInstanceResList.push_back(queued);
  }
}

// One request at a time, and the queue is asked anew for each: a callback may add to it, move from it or clear it.
bool PrefabManager::InstanceResTimerHandle(Queue& queue, double deadline) {
  while (!queue.empty()) {
    const Ptr<AsyncLoadPrefabParam> load = queue.front();
    if (load->m_callBack.empty()) {
      // The entry leaves m_queued and its queue together. If it stayed in m_queued, later requests
      // would be added to an entry that no queue serves.
      m_queued.remove(load->m_ResourcePath);
      queue.pop_front();
      continue;
    }
    const auto request = TakeRequest(load->m_callBack.front());
    load->m_callBack.pop_front();
    if (!request) continue;
    if (const Ptr<InstanceResource> resource = GetInstanceResource(load->m_ResourcePath))
      request->ExecuteLoadSuccessCallback(resource->m_Prefab, load->m_ResourcePath);
    // Asked only after a request was taken, so even one that overruns the limit does not block the
    // queue for good. Cancelled ones are skipped without a look at the clock.
    if (Clock::realTime() >= deadline) return false;
  }
  return true;
}

void PrefabManager::StartTimer() {
  if (!std::exchange(m_isStartTimer, true))
    SystemManager::Instance()->RegisterUpdate(bind(this, &PrefabManager::UpdateHandle));
}

void PrefabManager::StopTimer() {
  if (std::exchange(m_isStartTimer, false))
    SystemManager::Instance()->UnRegisterUpdate(bind(this, &PrefabManager::UpdateHandle));
}

void PrefabManager::UpdateHandle() {
  const double deadline = Clock::realTime() + INSTANCE_RES_MAX_COST_PER_FRAME;
  // Both queues share one deadline, and the ordinary one has its turn only when the urgent one has
  // run empty in time.
  if (InstanceResTimerHandle(m_PriorityInstanceResList, deadline)) InstanceResTimerHandle(m_InstanceResList, deadline);

  if (++m_frameCount % m_maxCount == 0 && !m_destoryList.empty()) {
    m_frameCount = 0;
    const int64_t now = serverMilliseconds();
    // A copy, because unloading takes entries off m_destoryList.
    const List<Ptr<InstanceResource>> waiting = m_destoryList;
    for (auto one = waiting.rbegin(); one != waiting.rend(); ++one) {
      // Read afresh in each round: 0 says that the template has left the list since the copy was
      // made.
      const int64_t due = (*one)->m_destoryTime;
      if (due != 0 && due <= now) guard([&] { RemoveAndUnloadInstanceResource(*one, false); });
    }
  }
  if (m_queued.empty() && m_destoryList.empty()) StopTimer();
}

// ---- The end of instances

void PrefabManager::RemoveInstanceObjectCount(const Ptr<InstanceObject>& instanceObject) {
  instanceObject->m_eState = InstanceObject::State::Destroyed;
  const Ptr<InstanceResource> resource = GetInstanceResource(instanceObject->m_ResourcePrefabPath);
  // DestoryResource can come here twice for one instance. The second time it is no longer in the
  // list, so the merger is not told again and no delay is started.
  if (!resource || !resource->m_instanceObjList.remove(instanceObject)) return;
  if (const auto& merger = CMergeRessSys::InstanceIfExists();
      merger && resource->m_mergeType != EnumMergeType::EMT_NONE)
    merger->RemoveMergeRessTextureFromMaterial(instanceObject, resource->m_mergeType);
  // Of two instances, the first to go leaves one in the list and nothing happens; the second
  // empties it and starts the delay, if the residency allows.
  if (resource->m_instanceObjList.empty() && resource->CheckCanDestoryByStoreType()) AddToDestoryList(resource);
}

void PrefabManager::DestorySingleResource(const Ptr<InstanceObject>& instanceObject) {
  RemoveInstanceObjectCount(instanceObject);
  // m_GameObject is cleared before the object is destroyed, so that what this sets going no longer
  // finds it there.
  destroy(std::exchange(instanceObject->m_GameObject, nullptr));
}

bool PrefabManager::DestoryInstanceObjects(const Ptr<SceneObject>& gb) {
  if (!gb) return false;
  // The instances inside are counted off while the tree still stands, since they are found by
  // their marks.
  for (const Ptr<GBInstanceComponent>& mark : gb->componentsInChildren<GBInstanceComponent>(true)) {
    const Ptr<InstanceObject> instance = mark->GetInstanceObj();
    if (!instance) continue;
    instance->Destroy();
    RemoveInstanceObjectCount(instance);
  }
  destroy(gb);
  return true;
}

void PrefabManager::DestoryResource(const Ptr<InstanceObject>& instanceObject) {
  // An object that others have destroyed, with its scene for instance, has left its parts behind.
  if (!DestoryInstanceObjects(instanceObject->m_GameObject)) instanceObject->Destroy();
  // Needed when the object was gone or bore no mark of this instance.
  RemoveInstanceObjectCount(instanceObject);
  instanceObject->m_GameObject = nullptr;
}

void PrefabManager::DestoryAllNeverResource() {
  for (const auto& [path, resource] : m_MapResources) {
    if (!resource->InstanceResourceCanClear()) continue;
    // Walks a copy, since DestoryResource takes the instance off this very list.
    for (const Ptr<InstanceObject>& instance : List(resource->m_instanceObjList)) DestoryResource(instance);
  }
  // What went with its scene would keep its template for good.
  for (const auto& [path, resource] : m_MapResources) {
    for (const Ptr<InstanceObject>& instance : List(resource->m_instanceObjList)) {
      if (!instance->m_GameObject) DestoryResource(instance);
    }
  }
}

// ---- The end of templates

void PrefabManager::AddToDestoryList(const Ptr<InstanceResource>& resource) {
  // What was merged of it lets it go in the end.
  if (resource->m_destoryTime != 0 || CMergeRessSys::IsPartOfMerge(resource->m_resPath)) return;
  // With a present time of 1000000 and a delay of 5000 it would be due at 1005000. A time other
  // than 0 also marks the template as listed, so a second call does not put off its end.
  resource->m_destoryTime = serverMilliseconds() + m_destoryDelayTime;
  m_destoryList.add(resource);
  StartTimer();
}

void PrefabManager::RemoveFromDestoryList(const Ptr<InstanceResource>& resource) {
  if (std::exchange(resource->m_destoryTime, 0) != 0) m_destoryList.remove(resource);
}

// Taken by value, because ClearNoUse passes an element of m_destoryList, which the first step
// removes from that list.
void PrefabManager::RemoveAndUnloadInstanceResource(Ptr<InstanceResource> resource, bool changeScene) {
  RemoveFromDestoryList(resource);
  m_MapResources.remove(resource->m_resPath);
  resource->UnLoad(changeScene);
  if (resource->m_mergeType == EnumMergeType::EMT_NONE) ResLoaderManager::UnloadAssetBundleAsset(resource->m_resPath);
}

void PrefabManager::UnloadAsset(const std::string& resourcePath) {
  const Ptr<InstanceResource> resource = GetInstanceResource(resourcePath);
  if (resource && resource->m_instanceObjList.empty() && !CMergeRessSys::IsPartOfMerge(resourcePath))
    RemoveAndUnloadInstanceResource(resource, false);
}

void PrefabManager::ClearNoUse() {
  // The queues below must be emptied along with m_queued, as both hold the same entries. The last
  // loop ends because each call takes an entry off m_destoryList.
  for (const auto& [path, load] : std::exchange(m_queued, {})) {
    for (const uint32_t id : load->m_callBack) CancelAsyncInstanceCallBack(id);
  }
  m_PriorityInstanceResList.clear();
  m_InstanceResList.clear();
  while (!m_destoryList.empty()) RemoveAndUnloadInstanceResource(m_destoryList.back(), false);
}

void PrefabManager::Clear() {
  AsyncLoaderBaseMgr::Clear();
  // The map is moved out before its requests are destroyed, so that whatever their end sets going
  // finds it empty.
  std::exchange(m_AsyncLoadBaseCallBackDic, {}).clear();
  ClearNoUse();
  for (const auto& [path, resource] : m_MapResources) {
    // A template that still has instances stays, whatever its residency.
    if (resource->m_stoyeType != RessStorgeType::RST_Always && resource->m_instanceObjList.empty())
      RemoveAndUnloadInstanceResource(resource, true);
  }
}

void PrefabManager::Dispose() {
  // Neither residency nor remaining instances hold a template back here, unlike in Clear.
  for (const auto& [path, resource] : m_MapResources) RemoveAndUnloadInstanceResource(resource, true);
  StopTimer();
}

}  // namespace brelm
