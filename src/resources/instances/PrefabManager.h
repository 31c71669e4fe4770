#pragma once
#include <deque>
#include <optional>
#include <unordered_map>

#include "resources/ByPath.h"
#include "resources/instances/InstanceResource.h"
#include "resources/loaders/AsyncLoaderBaseMgr.h"

namespace brelm {

/// The cache of object templates. It knows the instances of each, and unloads it some time after the last of them or
/// when the scene changes, as its residency says.
///
/// Those who wait for a template are not called when it arrives: copying is dear, so they are served frame by frame
/// within a budget of time, the urgent ones first. Each has a number, and who is struck off is never called.
class PrefabManager : public AsyncLoaderBaseMgr {
 public:
  // ---- Loading

  Ptr<InstanceResource> GetInstanceResource(const std::string& ressPath) const {
    return m_MapResources.valueOr(ressPath, nullptr);
  }
  /// One that waits for its end is saved, and raised to that residency.
  void CheckAndRemoveInstanceResourceFromInDestoryList(const Ptr<InstanceResource>& resource, RessStorgeType storeType);
  /// Both in one, for who is going to use the template.
  Ptr<InstanceResource> Claim(const std::string& ressPath, RessStorgeType storeType);
  int GetResourceCount() const { return m_MapResources.count(); }

  /// None when it cannot be loaded, or is no template.
  Ptr<SceneObject> LoadPrefab(const std::string& resourcePath, RessStorgeType storeType);
  /// The number of the request; 0 when the template was there and the callback has run.
  uint32_t LoadPrefabAsync(const std::string& resourcePath, const AsyncLoadBaseCallBack& request,
                           RessStorgeType storeType, JobPriority priority);
  /// Lets a request for a cached template wait for its turn.
  void AddCallBackToInstanceResList(const std::string& resPath, const AsyncLoadBaseCallBack& request,
                                    JobPriority priority);
  void CancelAsyncInstanceCallBack(uint32_t id) { m_AsyncLoadBaseCallBackDic.erase(id); }

  /// Enters the request. True when the path was on its way already; otherwise the caller is to send for it.
  bool CheckRessIsLoading(const std::string& resourcePath, const AsyncLoadBaseCallBack& request,
                          RessStorgeType storeType, JobPriority priority, uint32_t& loadUniqueId);
  void ResAsyncLoadedSuccessCallback(const Ptr<Object>& resource, const std::string& resourcePath) override;
  /// A template has arrived, from its bundle or from a merge. One that nobody waits for any more goes again in time.
  void HandleMergeDone(const Ptr<SceneObject>& gb, const std::string& resourcePath, EnumMergeType mergeType);

  // ---- The end of instances

  /// Its object with every instance inside.
  void DestoryResource(const Ptr<InstanceObject>& instanceObject);
  bool DestoryInstanceObjects(const Ptr<SceneObject>& gb);
  /// Its parts are left alone.
  void DestorySingleResource(const Ptr<InstanceObject>& instanceObject);

  // ---- The end of templates

  /// Unless it has instances.
  void UnloadAsset(const std::string& resourcePath);
  /// Those that wait for their end go now; those who wait for their turn are forgotten.
  void ClearNoUse();
  /// Destroys the instances that do not outlive a scene.
  void DestoryAllNeverResource();
  /// The scene changes: nobody is called any more, and all that has no instances goes, unless it stays for ever.
  void Clear() override;
  void Dispose();

 private:
  static constexpr int64_t m_destoryDelayTime = 30'000;
  /// Frames between two looks at what waits for its end.
  static constexpr int m_maxCount = 600;
  /// Seconds.
  static constexpr double INSTANCE_RES_MAX_COST_PER_FRAME = 0.005;

  /// The requests for one path, while it loads and while they wait for their turn.
  struct AsyncLoadPrefabParam : AsyncLoadResParam {
    RessStorgeType m_storeType = RessStorgeType::RST_Never;
    std::deque<uint32_t> m_callBack;
  };
  using Queue = std::deque<Ptr<AsyncLoadPrefabParam>>;

  Ptr<InstanceResource> AddResourceToCache(const Ptr<SceneObject>& prefab, const std::string& path,
                                           RessStorgeType storeType, EnumMergeType mergeType);
  uint32_t Register(const AsyncLoadBaseCallBack& request);
  std::optional<AsyncLoadBaseCallBack> TakeRequest(uint32_t id);
  void HandleOnResourceLoadFail(AsyncLoadResParam& load, EnumResoucesLoadError error) override;
  void HandleOnResourceLoaded(const Ptr<AsyncLoadPrefabParam>& load);
  /// Tells whether the queue is empty.
  bool InstanceResTimerHandle(Queue& queue, double deadline);

  void RemoveInstanceObjectCount(const Ptr<InstanceObject>& instanceObject);
  void AddToDestoryList(const Ptr<InstanceResource>& resource);
  void RemoveFromDestoryList(const Ptr<InstanceResource>& resource);
  void RemoveAndUnloadInstanceResource(Ptr<InstanceResource> resource, bool changeScene);

  void StartTimer();
  void StopTimer();
  void UpdateHandle();

  ByPath<Ptr<InstanceResource>> m_MapResources;
  std::unordered_map<uint32_t, AsyncLoadBaseCallBack> m_AsyncLoadBaseCallBackDic;
  Queue m_PriorityInstanceResList, m_InstanceResList;
  /// The entries of both queues by path.
  ByPath<Ptr<AsyncLoadPrefabParam>> m_queued;
  List<Ptr<InstanceResource>> m_destoryList;
  bool m_isStartTimer = false;
  int m_frameCount = 0;
};

}  // namespace brelm
