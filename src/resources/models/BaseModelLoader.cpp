/*
 * Loads an actor's model in steps and hands the finished instance to the callbacks that the actor
 * has set. StartLoadModel looks up the template and sends for the main instance; the answer is
 * checked, perhaps parked until its turn in a queue or until a low model has come, and ends in
 * InvokeInitializeInstanceCallBack. A change in place reuses the instance that is already shown.
 * The steps share a generation number, the id of the request under way and one parking place, so
 * an answer counts only while its generation is current. NotifyUnInst has to run before
 * NotifyDestory, since only the former cancels loads and ends the generation.
 */
#include "resources/models/BaseModelLoader.h"

#include "actors/GameActorMgr.h"
#include "actors/GameActorMgrHelper.h"
#include "actors/SceneActor.h"
#include "actors/creation/CreateActorParam.h"
#include "actors/presentation/model/ActorInstanceCallbackParam.h"
#include "actors/presentation/model/ActorLodController.h"
#include "core/time/LockStep.h"
#include "engine/base/SharedLogic.h"
#include "engine/scene/Transform.h"
#include "resources/ResourceMgr.h"
#include "resources/instances/PrefabLoaderManager.h"

namespace brelm {

// ---- Tools

void BaseModelLoader::Request(const std::string& path, RessStorgeType storeType, bool isSync,
                              const InstanceAction& arrived) {
  // A synchronous request answers before this returns and skips the generation check, as nothing
  // can have changed in between.
  const Ptr<PrefabLoaderManager> prefabs = PrefabLoaderManager::Instance();
  if (isSync) return arrived(prefabs->CreateInstance(path, storeType));
  // The lambda holds a counted reference to the loader, so the loader outlives the wait, and it
  // remembers the generation in which the request was made.
  const auto answer = [self = Ptr(this), generation = m_loaderUniqueID, arrived](const Ptr<InstanceObject>& instance) {
    if (!self->IsSameLoaderUniqueID(generation) || self->m_LoadingPrefabID == 0)
      return ResourceMgr::DestroyInstance(instance);
    // Cleared before the step runs, because the step may send a request of its own whose id must
    // stay noted.
    self->m_currentAsyncLoaderID = 0;
    arrived(instance);
  };
  // Success and failure both end in the same check, so a failure from an older generation never
  // reaches `arrived`.
  Await(prefabs->CreateInstanceAsync(
      path, [answer](const Ptr<InstanceObject>& instance, const Ptr<Object>&) { answer(instance); }, storeType, nullptr,
      [answer](const std::string&, const Ptr<Object>&) { answer(nullptr); }));
}

// Later requests have higher numbers.
void BaseModelLoader::Await(uint32_t requestId) {
  // If request 7 answers inside its call and that step sends request 8, 8 is noted first; the 7
  // that then returns gives max(8, 7) = 8, and the request still running can be cancelled.
  m_currentAsyncLoaderID = std::max(m_currentAsyncLoaderID, requestId);
}

// The id is zeroed as it is read, so a second call in a row finds 0 and does nothing.
void BaseModelLoader::CancelCurrentAsyncLoader() {
  if (const uint32_t id = std::exchange(m_currentAsyncLoaderID, 0))
    PrefabLoaderManager::Instance()->CancelAsyncInstanceCallBack(id);
}

// Swaps the new pair in first and then recycles what was there, unless it is the same instance
// again or the one that the actor is showing. Parking nothing empties the place.
void BaseModelLoader::Park(const Ptr<InstanceObject>& instance, const Param& param) {
  // Whatever is parked counts as not queued until the caller says otherwise, so the flag must be
  // set after this call.
  m_waitsForTurn = false;
  const Ptr<InstanceObject> left = std::exchange(m_parked, {instance, param}).instance;
  // During a change of the model it is the actor's own that is parked.
  if (left && left != instance && left != m_actor->m_ActorInstance) left->Recycle();
}

// Hides by distance, not by layer: the instance stays active but stands far from the scene until
// something places it.
void BaseModelLoader::SetInstanceLayerToHideActor(const Ptr<InstanceObject>& instance) {
  instance->m_GameObject->transform()->setPosition({-100000, -100000, -100000});
}

// A lookup that found nothing leaves `m_lastPrefab` empty, so the same question is looked up again
// and a miss is never cached.
bool BaseModelLoader::IsAskedAgain(uint32_t id, bool needCheckQualtiySet) {
  if (m_lastPrefab && m_lastID == id && m_lastQualtiySet == needCheckQualtiySet) return true;
  m_lastID = id;
  m_lastQualtiySet = needCheckQualtiySet;
  return false;
}

// ---- The main model

Ptr<SceneActorPrefabInfo> BaseModelLoader::GetCurrentSceneActorPrefabInfoInQualtiySet() {
  return GetSceneActorPrefabInfo(m_CurrentPrefabID, m_data, true, false);
}

// Starting from generation 4, this makes 5 the current one and stamps the load with 5; an answer
// that still carries 4 is then refused. Setting `m_LoadingPrefabID` matters as much, because
// answers are also refused while it is 0.
BaseModelLoader::Param BaseModelLoader::CreateActorInstanceCallbackParam() {
  const auto param = make<ActorInstanceCallbackParam>();
  param->m_ActorSerialID = m_actor->m_SerialID;
  param->m_ActorRootGameObj = m_parentRoot;
  param->m_loaderUniqueID = ++m_loaderUniqueID;
  m_LoadingPrefabID = m_CurrentPrefabID;
  return param;
}

// The generation advances even when no template is found, so earlier loads become stale in either
// case. Without `m_data` the template stays unset.
BaseModelLoader::Param BaseModelLoader::GetActorInstanceCallbackParam() {
  const Param param = CreateActorInstanceCallbackParam();
  if (m_data) param->m_prefabInfo = GetSceneActorPrefabInfo(m_data->m_PrefabID, m_data, true, m_isHero);
  return param;
}

// The parent and the hero flag are stored first because the parameter and the template lookup read
// them. When there is no template, an error is logged and neither callback runs.
void BaseModelLoader::StartLoadModel(bool isDynamic, const Ptr<SceneObject>& parentRoot, bool isHero) {
  const SharedLogic::ForTheView onlySeen;
  m_parentRoot = parentRoot;
  m_isHero = isHero;
  const Param param = GetActorInstanceCallbackParam();
  if (!param->m_prefabInfo) return Log::error(concat("[ModelLoader] the tables name no model for ", m_CurrentPrefabID));
  param->m_createInstanceEndCallBack = m_createInstanceEndCallBack;
  LoadModelHandle(isDynamic, param);
}

// Only the success handler depends on `isDynamic`; a failure takes the same way for both kinds of
// load.
void BaseModelLoader::LoadModelHandle(bool isDynamic, const Param& actorParam) {
  const auto arrived =
      isDynamic ? &BaseModelLoader::OnLoadMainModelCompleteFrameHandle : &BaseModelLoader::OnAsyncLoadMainModelComplete;
  Await(ResourceMgr::CreateInstanceAsync(actorParam->m_prefabInfo->m_ResourcePath, bind(this, arrived), actorParam,
                                         bind(this, &BaseModelLoader::OnLoadMainModelFail)));
}

// Gatekeeper for the answers to a main load. A refused instance is recycled here, so callers that
// get null must not touch it; an accepted one is moved out of sight until it is set up.
BaseModelLoader::Param BaseModelLoader::AcceptMainModel(const Ptr<InstanceObject>& instance, const Ptr<Object>& param) {
  const Param load = as<ActorInstanceCallbackParam>(param);
  if (!load || !IsSameLoaderUniqueID(load->m_loaderUniqueID) || m_LoadingPrefabID == 0) {
    instance->Recycle();
    return nullptr;
  }
  m_currentAsyncLoaderID = 0;
  SetInstanceLayerToHideActor(instance);
  return load;
}

void BaseModelLoader::OnAsyncLoadMainModelComplete(const Ptr<InstanceObject>& instance, const Ptr<Object>& param) {
  if (const Param load = AcceptMainModel(instance, param))
    ExecuteInitializeMainInstanceCompleteHandle(instance, load, false);
}

void BaseModelLoader::OnSyncLoadMainModelComplete(const Ptr<InstanceObject>& instance, const Ptr<Object>& param) {
  if (const Param load = AcceptMainModel(instance, param))
    ExecuteInitializeMainInstanceCompleteHandle(instance, load, true);
}

// In lockstep the model is shown as soon as it arrives. Otherwise it is parked, and the registry
// later calls InitializeMainInstanceCompleteHandle with the serial id and generation given here.
void BaseModelLoader::OnLoadMainModelCompleteFrameHandle(const Ptr<InstanceObject>& instance,
                                                         const Ptr<Object>& param) {
  if (LockStep::IsOn()) return OnAsyncLoadMainModelComplete(instance, param);
  const Param load = AcceptMainModel(instance, param);
  if (!load) return;
  Park(instance, load);
  // Set after Park, which clears it, and before the registry is told, so that the entry finds
  // everything ready.
  m_waitsForTurn = true;
  GameActorMgrHelper::Instance()->DynamicLoadModelCompleteHandle(load->m_ActorSerialID, load->m_loaderUniqueID);
}

// Takes the flag down as it succeeds, so a second entry with the same generation returns false. A
// wrong generation leaves the flag and the parked instance as they are.
bool BaseModelLoader::InitializeMainInstanceCompleteHandle(int loaderUniqueID, bool isSync) {
  // Another actor that had this serial id may have left an entry in the queue whose generation happens to fit.
  if (!IsSameLoaderUniqueID(loaderUniqueID) || !std::exchange(m_waitsForTurn, false)) return false;
  const Parked parked = TakeParked();
  if (parked.instance) ExecuteInitializeMainInstanceCompleteHandle(parked.instance, parked.param, isSync);
  return true;
}

// A failure from an older generation is dropped silently, since a newer load or none at all is now
// expected.
void BaseModelLoader::OnLoadMainModelFail(const std::string& resourcePath, const Ptr<Object>& param) {
  const Param load = as<ActorInstanceCallbackParam>(param);
  if (!load || !IsSameLoaderUniqueID(load->m_loaderUniqueID)) return;
  m_currentAsyncLoaderID = 0;
  if (m_initializeInstanceFailCallback) m_initializeInstanceFailCallback(resourcePath, param);
}

void BaseModelLoader::ExecuteInitializeMainInstanceCompleteHandle(const Ptr<InstanceObject>& instance,
                                                                  const Param& param, bool isSync) {
  InitalizeModelCompleteHandle(instance, param, isSync);
}

// Decides whether the model can be shown now or must wait for its low model. The main instance is
// parked before the low one is requested, because that answer may come inside the call and looks
// for it there.
void BaseModelLoader::InitalizeModelCompleteHandle(const Ptr<InstanceObject>& instance, const Param& param,
                                                   bool isSync) {
  if (!m_actor->CheckEnableLowModelShadow()) return InvokeInitializeInstanceCallBack(instance, param, nullptr);
  Park(instance, param);
  // When the actor starts no low load, the chain is finished at once without one; otherwise the
  // parked instance would wait for an answer that never comes.
  if (!m_actor->StartLoadLodModel(isSync)) LodModelLoadCompleteHandle(nullptr);
}

// The end of the main chain. Ornaments are started after the callback because they hang on nodes
// of the model; without a callback they are not started either.
void BaseModelLoader::InvokeInitializeInstanceCallBack(const Ptr<InstanceObject>& instance, const Param& param,
                                                       const Ptr<InstanceObject>& lowInstance) {
  if (ActorLodController::IsEnableCSM()) CreateModelRendererList(instance, lowInstance);
  if (!m_initializeInstanceCallback) return;
  m_initializeInstanceCallback(instance, param);
  StartLoadAllAppearance();
}

// ---- The other level of detail

void BaseModelLoader::StartLoadLodModel(const std::string& resourcePath, bool isNormal, bool isSync,
                                        bool isBeforeInst) {
  // Only an asynchronous switch replaces the request under way. The low model of a first load is a
  // further step of the same chain and cancels nothing.
  if (!isSync && !isBeforeInst) CancelCurrentAsyncLoader();
  const LodLoaderParam param{isBeforeInst, isNormal, m_loaderUniqueID};
  Request(resourcePath, RessStorgeType::RST_Never, isSync, [this, param, isSync](const Ptr<InstanceObject>& instance) {
    if (instance) {
      OnLodModelCreateComplete(instance, param, isSync);
    } else if (param.m_isLoadLowModelBeforeInst) {
      // A first load goes on without its low model. A failed switch does nothing, so the actor is
      // not told of any change.
      LodModelLoadCompleteHandle(nullptr);
    }
  });
}

void BaseModelLoader::OnLodModelCreateComplete(const Ptr<InstanceObject>& instance, const LodLoaderParam& param, bool) {
  LodModelCreateCompleteHandle(instance, param);
}

void BaseModelLoader::LodModelCreateCompleteHandle(const Ptr<InstanceObject>& instance, const LodLoaderParam& param) {
  param.m_isLoadLowModelBeforeInst ? LodModelLoadCompleteHandle(instance)
                                   : m_actor->NotifyLodChange(instance, param.m_isNormal);
}

// Joins the low model, which may be null, with the parked main instance and finishes the load. If
// nothing is parked, the main model has gone meanwhile and the low one is given up too.
void BaseModelLoader::LodModelLoadCompleteHandle(const Ptr<InstanceObject>& lodInstance) {
  const Parked parked = TakeParked();
  if (!parked.instance) {
    ResourceMgr::DestroyInstance(lodInstance);
    return ClearLod();
  }
  m_actor->SetLodLowModel(lodInstance);
  InvokeInitializeInstanceCallBack(parked.instance, parked.param, lodInstance);
}

void BaseModelLoader::ClearLodLoader() {
  CancelCurrentAsyncLoader();
  ClearLod();
}

// ---- A change of the model in place

bool BaseModelLoader::ChangeCtrlAndWeapon(const ActorAction& createInstanceCB, bool isHero,
                                          const Ptr<ActorLodController>& lodController) {
  // The loader's data must already be the new one. False is returned before the actor's data is
  // taken over, so the actor can still be made anew from an untouched state.
  m_isHero = isHero;
  // The new data may lead to another template under the same id, so the remembered answer is
  // dropped to force a fresh lookup.
  m_lastPrefab = nullptr;
  const Param param = CreateActorInstanceCallbackParam();
  param->m_prefabInfo = GetCurrentSceneActorPrefabInfoInQualtiySet();
  const auto takeOverData = [&] { GameActorMgr::Instance()->ActorChangeCtrlAndWeapon(m_actor, m_data); };
  if (!param->m_prefabInfo) {
    takeOverData();
    return true;
  }

  const Ptr<InstanceObject> instance = m_actor->m_ActorInstance;
  if (!instance) return false;
  const bool hasLod = m_actor->CheckNeedLodModel();
  // With levels of detail the actor may be showing the low model, whose path would never match, so
  // the path of the normal model is compared instead.
  if ((hasLod ? lodController->NormalResPath() : instance->m_ResourcePrefabPath) != param->m_prefabInfo->m_ResourcePath)
    return false;

  takeOverData();
  param->m_createInstanceCallBack = createInstanceCB;
  Ptr<InstanceObject> lowInstance;
  if (hasLod) {
    // Switching is held back while the parts are exchanged; ChangeCtrlAndWeaponCompleteHandle
    // releases it at the end of the chain.
    lodController->StopAndPauseLodChange();
    m_lodController = lodController;
    if (lodController->CheckEnableLowModelShadow() && lodController->IsNormalModel())
      lowInstance = lodController->GetLowQualityInstanceObject();
  }
  OnChangeModelComplete(instance, param, lowInstance);
  return true;
}

// The base has no parts to exchange and goes straight to the end; the instances are passed for
// derived loaders.
void BaseModelLoader::OnChangeModelComplete(const Ptr<InstanceObject>&, const Param& param,
                                            const Ptr<InstanceObject>&) {
  ChangeCtrlAndWeaponCompleteHandle(param);
}

void BaseModelLoader::ChangeCtrlAndWeaponCompleteHandle(const Param& param) {
  if (param->m_createInstanceCallBack) {
    param->m_createInstanceCallBack(m_actor);
    if (ActorLodController::IsEnableCSM()) CreateModelRendererList(m_actor->GetLowQualityModel());
  }
  // Runs even without a callback, since the pause would otherwise last.
  if (m_lodController) m_lodController->ResetPauseLodChange();
}

// ---- Before it is needed, and after

bool BaseModelLoader::PrefetchResource(bool& isGotoNextFrame) {
  // With current model 301 and loading id 0 the actor lacks its model; once 301 has been sent for,
  // both are equal and nothing is prefetched.
  const bool lacksModel = m_CurrentPrefabID != m_LoadingPrefabID;
  if (m_hadPrefetch || !lacksModel) return lacksModel;
  const Ptr<SceneActorPrefabInfo> info = GetCurrentSceneActorPrefabInfoInQualtiySet();
  // `m_hadPrefetch` is still false here, so a later call tries the lookup again.
  if (!info) return false;
  m_hadPrefetch = true;
  // The flag is only ever raised, so the caller has to clear it beforehand.
  if (PrefetchResourceHandle(info->m_ResourcePath)) isGotoNextFrame = true;
  return true;
}

bool BaseModelLoader::PrefetchResourceHandle(const std::string& resPath) {
  return ResourceMgr::PrefetchResource(resPath, false, RessStorgeType::RST_Never);
}

// Drops the model and everything still on its way. Parking nothing recycles a waiting instance,
// and the new generation at the end makes late answers stale. The prefetch mark stays until
// NotifyDestory.
void BaseModelLoader::NotifyUnInst() {
  ClearAllAppearance();
  CancelCurrentAsyncLoader();
  Park(nullptr, nullptr);
  ClearLod();
  m_LoadingPrefabID = 0;
  rendererList.clear();
  m_bodyRenderers.clear();
  m_mountRenderer = nullptr;
  m_lodController = nullptr;
  ++m_loaderUniqueID;
}

// Resets what the actor had set, so that nothing of it is kept alive. It cancels no request, which
// is why NotifyUnInst comes first.
void BaseModelLoader::NotifyDestory() {
  m_lastPrefab = nullptr;
  m_hadPrefetch = false;
  m_data = nullptr;
  m_parentRoot = nullptr;
  m_CurrentPrefabID = 0;
  m_isHero = false;
  m_createInstanceEndCallBack = nullptr;
  m_initializeInstanceCallback = nullptr;
  m_initializeInstanceFailCallback = nullptr;
}

}  // namespace brelm
