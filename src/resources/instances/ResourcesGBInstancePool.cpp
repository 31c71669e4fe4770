#include "resources/instances/ResourcesGBInstancePool.h"

#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "resources/bundles/CoroutineJobQueue.h"
#include "resources/instances/GBInstanceComponent.h"
#include "resources/merging/CMergeRessSys.h"

namespace brelm {
namespace {

using InstanceState = InstanceObject::State;

Ptr<SceneObject> makeFarRoot(const std::string& name) {
  const Ptr<SceneObject> root = SceneObject::create(name);
  root->transform()->setPosition({-100000, -100000, -100000});
  SceneSet::keep(root);
  return root;
}

Ptr<InstanceObject> newInstance(const std::string& path) {
  const auto instance = make<InstanceObject>();
  instance->m_ResourcePrefabPath = path;
  return instance;
}

/// The model and the weapons that it has in its hands, also while it is parked. One that was given back by itself may
/// serve somebody else by now.
List<Ptr<InstanceObject>> withWeapons(const Ptr<InstanceObject>& model) {
  List<Ptr<InstanceObject>> all{model};
  for (const auto hand : {InstanceObjectParamsID::LeftWeapon, InstanceObjectParamsID::RightWeapon}) {
    const Ptr<SceneObject> weapon = model->GetPart(hand);
    if (weapon && weapon->transform()->isChildOf(model->m_GameObject->transform())) all.add(InstanceObject::Of(weapon));
  }
  return all;
}

/// What a placeholder of the tree has brought goes back as well. Any other instance, an effect or a victim, is somebody
/// else's, who looks after it. Copies of one are not.
void letInstancesGo(const Ptr<Transform>& node) {
  if (const Ptr<InstanceObject> instance = InstanceObject::Of(node->object()))
    return instance->m_goesWithHost ? instance->Recycle() : node->setParent(nullptr);
  for (const Ptr<Transform>& child : node->children()) letInstancesGo(child);
}

void tellFailure(const std::string& path, const InstanceInitParam& request) {
  if (request.m_FailCallBack) request.m_FailCallBack(path, request.m_Param);
}

}  // namespace

ResourcesGBInstancePool::ResourcesGBInstancePool(const Ptr<PrefabManager>& prefabManager)
    : m_prefabManager(prefabManager),
      m_CachedRootGameObj(makeFarRoot("Recycled Resources")),
      m_animatorUsingRoot(makeFarRoot("anim_using_root")) {
  m_animatorUsingRoot->setActive(false);
  m_InstanceObjectPool.Initialize({
      .m_MaxCachedObjects = m_nMaxCachedInstance,
      .m_ObjectMaxCacheTime = kParkTime,
      .m_PreWarmObjectMaxCacheTime = kPreWarmedParkTime,
      .m_CreateObjectCallback = [this](const auto& path,
                                       const auto& request) { return CreateInstanceCallback(path, request); },
      .m_DestroyObjectCallback = [this](const auto& instance) { DestroyInstanceCallback(instance); },
      .m_ReuseObjectCallback = [this](const auto& instance,
                                      const auto& request) { ReuseInstanceCallback(instance, request); },
      .m_RecycleObjectCallback = [this](const auto& instance) { RecycleInstanceCallback(instance); },
      .m_checkObjectValidCallBack = [this](const auto& instance) { return MakeLikeNew(instance); },
      .m_preWarmObjectCallback = [this](const auto&... what) { PreWarmInstanceCallback(what...); },
  });
  // Not a timer of the game: a logout drops those.
  m_CachedRootGameObj->addComponent<EmptyComponent>()->startRoutine(ExecuteCheckUnuseInstance());
}

Routine ResourcesGBInstancePool::ExecuteCheckUnuseInstance() {
  for (;;) {
    co_yield realSeconds(m_fResourceCheckInterval);
    guard([&] { m_InstanceObjectPool.DestroyObjectsByTime(); });
  }
}

void ResourcesGBInstancePool::Dispose() {
  m_InstanceObjectPool.Release();
  destroyNow(std::exchange(m_CachedRootGameObj, nullptr));
  destroyNow(std::exchange(m_animatorUsingRoot, nullptr));
  m_prefabManager->Dispose();
}

// ---- New instances

Ptr<InstanceObject> ResourcesGBInstancePool::CreateInstanceCallback(const std::string& path,
                                                                    const InstanceInitParam& request) {
  const Ptr<InstanceObject> instance = newInstance(path);
  const bool isCached = m_prefabManager->Claim(path, request.m_storeType) != nullptr;
  if (!request.m_bSyncLoad || (!isCached && request.m_mergeType != EnumMergeType::EMT_NONE)) {
    WaitForTemplate(instance, request, isCached);
    return instance;
  }
  if (!isCached) m_prefabManager->LoadPrefab(path, request.m_storeType);
  return InstantiateObject(instance, request) ? instance : nullptr;
}

void ResourcesGBInstancePool::WaitForTemplate(const Ptr<InstanceObject>& instance, const InstanceInitParam& request,
                                              bool isCached) {
  instance->m_instanceID = AsyncLoadBaseCallBack::GenerateUniqueInstanceID();
  const auto waiting = make<ResourceLoadedParam>();
  waiting->m_InstanceObject = instance;
  waiting->m_InitParam = request;

  // The cache keeps `waiting` as long as these, and forgets all who wait before this pool goes.
  const ResourceLoadedParam* const kept = waiting.raw();
  const auto arrived = [this, kept](const Ptr<Object>&, const std::string&, const Ptr<Object>&) {
    if (kept->m_InstanceObject->m_eState == InstanceState::OnResourceLoading)
      InstantiateObject(kept->m_InstanceObject, kept->m_InitParam);
  };
  const auto failed = [kept](EnumResoucesLoadError, const std::string& path, const Ptr<Object>&) {
    tellFailure(path, kept->m_InitParam);
  };

  const std::string& path = instance->m_ResourcePrefabPath;
  if (isCached) {
    m_prefabManager->AddCallBackToInstanceResList(path, {arrived, waiting, failed}, request.m_priority);
  } else if (request.m_mergeType == EnumMergeType::EMT_NONE) {
    m_prefabManager->LoadPrefabAsync(path, {arrived, waiting, failed}, request.m_storeType, request.m_priority);
  } else if (request.m_mergeType == EnumMergeType::EMT_Mount) {
    CMergeRessSys::Instance()->CreateMergeInstanceForMount(arrived, waiting, path, request.m_priority,
                                                           request.m_mergePathLs, request.materialPathArray, failed);
  } else {
    CMergeRessSys::Instance()->CreateMergeInstanceForMonster(arrived, waiting, path, request.m_priority,
                                                             request.m_mergePathLs, failed);
  }
}

bool ResourcesGBInstancePool::InstantiateObject(const Ptr<InstanceObject>& instance, const InstanceInitParam& request) {
  if (!InstantiateObjectHandle(instance, request.m_storeType)) {
    tellFailure(instance->m_ResourcePrefabPath, request);
    return false;
  }
  HandOver(instance, request);
  return true;
}

bool ResourcesGBInstancePool::InstantiateObjectHandle(const Ptr<InstanceObject>& instance, RessStorgeType storeType) {
  // Claimed once more: its last instance may have gone while this one waited for its turn.
  const Ptr<InstanceResource> resource = m_prefabManager->Claim(instance->m_ResourcePrefabPath, storeType);
  if (!resource || !resource->m_Prefab) return false;
  auto copy = std::make_unique<TreeCopy>(*resource->m_Prefab);
  instance->m_GameObject = copy->object();
  instance->m_GameObject->addComponent<GBInstanceComponent>()->Init(instance, std::move(copy));
  instance->m_eState = InstanceState::Instantiated;
  instance->m_GameObject->wake();
  resource->m_instanceObjList.add(instance);
  resource->SetStoreType(storeType);
  return true;
}

void ResourcesGBInstancePool::HandOver(const Ptr<InstanceObject>& instance, const InstanceInitParam& request) {
  instance->SetGoParent(request.m_parentTrans);
  if (request.m_InitCallback) {
    request.m_InitCallback(instance, request.m_Param);
  } else if (!request.m_bSyncLoad) {
    RecycleInstance(instance, false);
  }
}

// ---- Parked ones

bool ResourcesGBInstancePool::MakeLikeNew(const Ptr<InstanceObject>& instance) {
  if (!instance->m_GameObject) return false;
  for (const Ptr<InstanceObject>& one : withWeapons(instance)) {
    if (!GBInstanceComponent::Of(*one).Copy().renew()) {
      m_prefabManager->DestoryResource(instance);
      return false;
    }
    if (one != instance) one->m_GameObject->setActive(true);
  }
  if (instance->GetPart(InstanceObjectParamsID::MonsterAnim)) instance->FindController();
  return true;
}

void ResourcesGBInstancePool::ReuseInstanceCallback(const Ptr<InstanceObject>& instance,
                                                    const InstanceInitParam& request) {
  instance->m_eState = InstanceState::Instantiated;
  instance->m_GameObject->transform()->setParent(nullptr, /*keepWorldPlace=*/false);
  instance->m_GameObject->wake();
  HandOver(instance, request);
}

void ResourcesGBInstancePool::RecycleInstance(const Ptr<InstanceObject>& instanceObject, bool isPreWarm) {
  if (!instanceObject) return;
  // One that is asleep is being destroyed with its scene.
  if (!instanceObject->m_GameObject || instanceObject->m_GameObject->isAsleep()) {
    instanceObject->m_eState = InstanceState::Destroyed;
  } else if (instanceObject->m_eState == InstanceState::Instantiated) {
    // One that was destroyed inside another has its object until the frame ends.
    m_InstanceObjectPool.UnloadObject(instanceObject->m_ResourcePrefabPath, instanceObject, isPreWarm);
  }
}

void ResourcesGBInstancePool::RecycleInstanceCallback(const Ptr<InstanceObject>& instance) {
  instance->m_eState = InstanceState::Recycled;
  // Timers and callbacks that hold it are not for its next user.
  instance->endLife();
  instance->m_GameObject->endLife();
  instance->ForgetUser();
  const List<Ptr<InstanceObject>> lent = withWeapons(instance);
  List<Ptr<SceneObject>> added;
  for (const Ptr<InstanceObject>& one : lent) {
    for (const Ptr<SceneObject>& other : GBInstanceComponent::Of(*one).Copy().tidy()) {
      if (lent.contains(InstanceObject::Of(other))) continue;
      letInstancesGo(other->transform());
      if (other->transform()->isChildOf(one->m_GameObject->transform())) added.add(other);
    }
  }
  instance->m_GameObject->setActive(false);
  for (const Ptr<InstanceObject>& one : lent) {
    const GBInstanceComponent& mark = GBInstanceComponent::Of(*one);
    mark.Copy().rest(mark);
  }
  for (const Ptr<SceneObject>& node : added) destroyNow(node);
  Transform& place = *instance->m_GameObject->transform();
  place.setParent(m_CachedRootGameObj->transform());
  place.setLocalPosition({});
  place.setLocalRotation({});
}

void ResourcesGBInstancePool::DestroyInstanceCallback(const Ptr<InstanceObject>& instance) {
  // Somebody has taken it into use without asking.
  const Ptr<SceneObject>& gb = instance->m_GameObject;
  if (gb && m_CachedRootGameObj && gb->transform()->parent() != m_CachedRootGameObj->transform()) return;
  m_prefabManager->DestoryResource(instance);
}

void ResourcesGBInstancePool::UnloadAllObjectByList(const List<std::string>& deleteResourceList) {
  for (const std::string& path : deleteResourceList) m_InstanceObjectPool.UnLoadAllObject(path);
}

void ResourcesGBInstancePool::SetAnimatorToUsingCache(const Ptr<SceneObject>& gb) {
  if (!gb) return;
  gb->transform()->setParent(m_animatorUsingRoot->transform());
  gb->transform()->setLocalPosition({});
}

// ---- Ahead of their use

void ResourcesGBInstancePool::PreWarmInstance(const std::string& resourcePath, int num, bool bSyncLoad,
                                              const InstanceAction& createInstanceCallBack,
                                              const PathAction& preWarmCompleteCallBack) {
  m_InstanceObjectPool.PreWarmObject(resourcePath, std::min(num, m_preWarmMaxNum), bSyncLoad, createInstanceCallBack,
                                     preWarmCompleteCallBack);
}

void ResourcesGBInstancePool::PreWarmInstanceCallback(const std::string& path, int num, bool bSyncLoad,
                                                      const InstanceAction& each, const PathAction& done) {
  const auto finish = [=, this](const auto&...) {
    guard([&] { PreWarmInstanceHandle(path, num, each); });
    if (done) done(path);
  };
  if (bSyncLoad) {
    m_prefabManager->LoadPrefab(path, RessStorgeType::RST_ChangeScene);
    finish();
  } else {
    m_prefabManager->LoadPrefabAsync(path, {finish, nullptr, finish}, RessStorgeType::RST_ChangeScene,
                                     JobPriority::Normal);
  }
}

void ResourcesGBInstancePool::PreWarmInstanceHandle(const std::string& path, int num,
                                                    const InstanceAction& createInstanceCallBack) {
  for (int made = 0; made < num; ++made) {
    const Ptr<InstanceObject> instance = newInstance(path);
    if (!InstantiateObjectHandle(instance, RessStorgeType::RST_ChangeScene)) return;
    if (createInstanceCallBack) createInstanceCallBack(instance);
    RecycleInstance(instance, true);
  }
}

}  // namespace brelm
