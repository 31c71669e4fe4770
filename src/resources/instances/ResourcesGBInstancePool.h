#pragma once
#include "engine/scene/Routine.h"
#include "resources/instances/InstanceRequest.h"
#include "resources/instances/KeyObjectPool.h"
#include "resources/instances/PrefabManager.h"

namespace brelm {

/// Makes instances, and parks those that come back far outside the scene, for the next who asks for the same template.
/// He finds them like new, but for the weapons and the controller that a model keeps.
class ResourcesGBInstancePool : public Object {
 public:
  explicit ResourcesGBInstancePool(const Ptr<PrefabManager>& prefabManager);

  /// A parked instance is ready inside the call, also for a request that could wait. One that has to wait is given
  /// without its object, and with a number. None when a request that cannot wait fails.
  Ptr<InstanceObject> CreateInstance(const std::string& resourcePath, const InstanceInitParam& request) {
    return m_InstanceObjectPool.LoadObject(resourcePath, request);
  }
  /// One that still waits for its template is never made.
  void RecycleInstance(const Ptr<InstanceObject>& instanceObject, bool isPreWarm);
  void PreWarmInstance(const std::string& resourcePath, int num, bool bSyncLoad,
                       const InstanceAction& createInstanceCallBack, const PathAction& preWarmCompleteCallBack);
  void SetAnimatorToUsingCache(const Ptr<SceneObject>& gb);

  /// The number of templates that have parked instances, and that of those of one.
  int GetCachedInstanceCount() const { return m_InstanceObjectPool.GetObjectCount(); }
  int CaculateNoUseInstanceCount(const std::string& resourcePath) const {
    return m_InstanceObjectPool.CaculateObjectCount(resourcePath);
  }

  // Parked instances are destroyed: those of some templates, or all.
  void UnloadAllObjectByList(const List<std::string>& deleteResourceList);
  void Clear() { m_InstanceObjectPool.Clear(); }
  void Dispose();

 private:
  static constexpr int m_nMaxCachedInstance = 1000, m_preWarmMaxNum = 120;
  // In seconds.
  static constexpr float kParkTime = 30, kPreWarmedParkTime = 150, m_fResourceCheckInterval = 20;

  Ptr<InstanceObject> CreateInstanceCallback(const std::string& path, const InstanceInitParam& request);
  bool MakeLikeNew(const Ptr<InstanceObject>& instance);
  void ReuseInstanceCallback(const Ptr<InstanceObject>& instance, const InstanceInitParam& request);
  void RecycleInstanceCallback(const Ptr<InstanceObject>& instance);
  void DestroyInstanceCallback(const Ptr<InstanceObject>& instance);

  void PreWarmInstanceCallback(const std::string& path, int num, bool bSyncLoad, const InstanceAction& each,
                               const PathAction& done);
  void WaitForTemplate(const Ptr<InstanceObject>& instance, const InstanceInitParam& request, bool isCached);
  bool InstantiateObject(const Ptr<InstanceObject>& instance, const InstanceInitParam& request);
  bool InstantiateObjectHandle(const Ptr<InstanceObject>& instance, RessStorgeType storeType);
  void HandOver(const Ptr<InstanceObject>& instance, const InstanceInitParam& request);
  void PreWarmInstanceHandle(const std::string& path, int num, const InstanceAction& createInstanceCallBack);
  Routine ExecuteCheckUnuseInstance();

  KeyObjectPool<std::string, Ptr<InstanceObject>, InstanceInitParam> m_InstanceObjectPool;
  Ptr<PrefabManager> m_prefabManager;
  Ptr<SceneObject> m_CachedRootGameObj;
  /// Inactive.
  Ptr<SceneObject> m_animatorUsingRoot;
};

}  // namespace brelm
