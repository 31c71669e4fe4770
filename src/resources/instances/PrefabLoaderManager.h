#pragma once
#include "core/systems/TSingleton.h"
#include "resources/ResourceTypes.h"
#include "resources/instances/InstanceObject.h"

namespace brelm {

class PrefabManager;
class ResourcesGBInstancePool;

/// Loads object templates and lends out instances of them: the one door to the cache of templates and the pool of
/// instances. A template is a sleeping scene object.
///
/// A request that is answered later has a number by which it can be cancelled; 0 says that its callback has run
/// already. A path that the database does not know fails inside the call. Requests that are cancelled or cleared hear
/// nothing.
class PrefabLoaderManager : public TSingleton<PrefabLoaderManager> {
 public:
  PrefabLoaderManager();

  // ---- Instances

  /// None when the template cannot be loaded.
  Ptr<InstanceObject> CreateInstance(const std::string& resourcePath,
                                     RessStorgeType storeType = RessStorgeType::RST_Never,
                                     const Ptr<Transform>& parentTrans = nullptr);
  void CreateInstance(const std::string& resourcePath, const InitializeInstanceCallback& initCallback,
                      RessStorgeType storeType = RessStorgeType::RST_Never, const Ptr<Object>& param = nullptr,
                      const InitializeInstanceFailCallback& failCallBack = nullptr,
                      JobPriority priority = JobPriority::Normal, const Ptr<Transform>& parentTrans = nullptr);
  /// Without a callback it only fills the pool.
  uint32_t CreateInstanceAsync(const std::string& resourcePath, const InitializeInstanceCallback& initCallback,
                               RessStorgeType storeType = RessStorgeType::RST_Never, const Ptr<Object>& param = nullptr,
                               const InitializeInstanceFailCallback& failCallBack = nullptr,
                               JobPriority priority = JobPriority::Normal, const Ptr<Transform>& parentTrans = nullptr);
  uint32_t CreateMergeMonsterInstance(const InitializeInstanceCallback& initCallback, RessStorgeType storeType,
                                      const Ptr<Object>& param, EnumMergeType mergeType,
                                      const InitializeInstanceFailCallback& failCallBack,
                                      const List<std::string>& pathArray);
  uint32_t CreateMergeMonsterInstanceForMount(const InitializeInstanceCallback& initCallback, RessStorgeType storeType,
                                              const Ptr<Object>& param, EnumMergeType mergeType,
                                              const InitializeInstanceFailCallback& failCallBack,
                                              const List<std::string>& pathArray,
                                              const List<std::string>& materialArray, const std::string& key);
  /// The template is loaded all the same. 0 does nothing.
  void CancelAsyncInstanceCallBack(uint32_t id);
  /// Sees to it that so many instances, 120 at most, wait in the pool.
  void PreWarmInstance(const std::string& resourcePath, int num, bool bSyncLoad,
                       const InstanceAction& createInstanceCallBack = nullptr,
                       const PathAction& preWarmCompleteCallBack = nullptr);

  // ---- Their end. What is none, or no instance, is passed over.

  void RecycleInstance(const Ptr<InstanceObject>& instanceObject);
  void RecycleInstance(const Ptr<SceneObject>& gb) { RecycleInstance(InstanceObject::Of(gb)); }
  /// Every instance in the tree goes back by itself, without its parts.
  void RecycleInstances(const Ptr<SceneObject>& gb);
  /// With every instance inside it.
  void DestroyInstance(const Ptr<InstanceObject>& instanceObject);
  void DestroyInstance(const Ptr<SceneObject>& gb) { DestroyInstance(InstanceObject::Of(gb)); }
  void DestroySingleInstance(const Ptr<InstanceObject>& instanceObject);
  void DestroySingleInstance(const Ptr<SceneObject>& gb) { DestroySingleInstance(InstanceObject::Of(gb)); }

  // ---- Templates. Preloading also raises the residency of one that is there already.

  Ptr<SceneObject> LoadPrefab(const std::string& resourcePath, RessStorgeType storeType = RessStorgeType::RST_Never);
  Ptr<SceneObject> PreLoadPrefab(const std::string& resourcePath, RessStorgeType storeType = RessStorgeType::RST_Never);
  /// The callback's resource is a SceneObject.
  uint32_t LoadPrefabAsync(const std::string& resourcePath,
                           const ResourceLoadedSuccessCallbackWithParam& resourceLoadedCallback,
                           const Ptr<Object>& callbackCustomParam = nullptr,
                           const ResourceLoadedFailCallbackWithParam& failCallBack = nullptr,
                           RessStorgeType storeType = RessStorgeType::RST_Never,
                           JobPriority priority = JobPriority::Normal);
  void PreLoadPrefabAsync(const std::string& resourcePath,
                          const ResourceLoadedSuccessCallbackWithParam& resourceLoadedCallback,
                          const Ptr<Object>& callbackCustomParam = nullptr,
                          const ResourceLoadedFailCallbackWithParam& failCallBack = nullptr,
                          RessStorgeType storeType = RessStorgeType::RST_Never,
                          JobPriority priority = JobPriority::Normal);
  /// Tells whether a load was started.
  bool PrefetchResource(const std::string& resourcePath, bool bSyncLoad, RessStorgeType storeType);
  /// Only a template without instances goes.
  void UnloadAsset(const std::string& resourcePath);

  /// Parked ones included.
  int GetInstanceNum(const std::string& resourcePath) const { return GetInstanceList(resourcePath).count(); }
  List<Ptr<InstanceObject>> GetInstanceList(const std::string& resourcePath) const;
  /// Puts the holder of a controller where nothing is active.
  void SetAnimatorToUsingCache(const Ptr<SceneObject>& gb);

  // ---- For those who merge templates

  /// True when a merge of that key is under way and the request has joined it; otherwise the caller is to begin one.
  bool CheckRessIsLoading(const std::string& resourcePath,
                          const ResourceLoadedSuccessCallbackWithParam& resourceLoadedCallback,
                          const Ptr<Object>& callbackCustomParam,
                          const ResourceLoadedFailCallbackWithParam& failCallBack, RessStorgeType storeType,
                          JobPriority priority);
  void HandleMergeDone(const Ptr<SceneObject>& gb, const std::string& resourcePath, EnumMergeType mergeType);
  void AssetAsyncLoadFailHandle(EnumResoucesLoadError error, const std::string& resourcePath);

  // ---- Housekeeping

  void CancelLoadingRes();
  /// Unloads the templates that wait for their end.
  void ClearNoUse();
  /// Destroys all parked instances.
  void ClearPool();
  /// The scene changes: see RessStorgeType for what stays.
  void Clear();
  void Dispose() override;

  PrefabManager& Templates() const;
  ResourcesGBInstancePool& Pool() const;

 private:
  Ptr<PrefabManager> m_prefabManager;
  Ptr<ResourcesGBInstancePool> m_resourcesGBInstancePool;
};

}  // namespace brelm
