/*
 * One entrance for creating, preloading and dropping instances of object templates;
 * PrefabLoaderManager does the work. A RessType and a name become a path through kRessFolders,
 * with a variant for the current language where one exists, and simpler callbacks are wrapped into
 * the form that the loader takes. The asynchronous calls return the number that the loader gives
 * them. CancelLoadingRes and Clear tell the preloading before the loaders drop anything, and the
 * windows afterwards.
 */
#include "resources/ResourceMgr.h"

#include "actors/SceneActor.h"
#include "actors/presentation/model/ActorTransformCacher.h"
#include "battle/display/SceneActorShowCtrlSys.h"
#include "core/text/LocationManager.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/animation/Animator.h"
#include "engine/base/SharedLogic.h"
#include "engine/scene/Transform.h"
#include "engine/ui/widgets/UiRoot.h"
#include "resources/ResourcePathConst.h"
#include "resources/instances/PrefabLoaderManager.h"
#include "resources/instances/PrefabRef.h"
#include "resources/loaders/AssetLoaderManager.h"
#include "resources/loaders/AudioLoaderManager.h"
#include "resources/loaders/MaterialLoadManager.h"
#include "resources/loaders/ResLoaderManager.h"
#include "resources/loaders/TextureLoaderManager.h"
#include "resources/preload/PreLoadSys.h"
#include "ui/BrelmWindowMgr.h"
#include "update/SmallPkgManager.h"
#include "view/audio/AudioSys.h"
#include "view/quality/QualitySys.h"

namespace brelm {
namespace {

struct RessFolder {
  RessType type;
  const char* folder;
  /// Its templates may have a variant for each language.
  bool isLocalised = false;
};

// A new type needs a row here, or GetAssetPathByType warns and makes up a folder from the type
// itself. Only rows marked true are looked up below "Local/".
constexpr RessFolder kRessFolders[] = {
    {RessType::RT_UIItem, ResourceMgr::UIItemPath, true},
    {RessType::RT_EffectPrefab, ResourceMgr::EffectPrefabPath},
    {RessType::RT_MonsterPrefab, ResourceMgr::MonsterPrefabPath},
    {RessType::RT_SkillItem, ResourceMgr::SkillItemPath, true},
    {RessType::RT_MapElement, ResourceMgr::MapElementPath},
    {RessType::RT_Weanpon, ResourceMgr::WeanponPath},
    {RessType::RT_WeaponAnimController, ResourceMgr::WeaponAnimControllerPath},
    {RessType::RT_MonsterAnimController, ResourceMgr::MonsterAnimControllerPath},
    {RessType::RT_Uifx, ResourceMgr::UifxPath, true},
    {RessType::RT_Mount, ResourceMgr::MountPath},
    {RessType::RT_Weaponfx, ResourceMgr::WeaponfxPath},
    {RessType::RT_UIView, ResourceMgr::UIViewPath, true},
    {RessType::RT_MapEditItem, ResourceMgr::MapEditItemPath},
    {RessType::RT_UiScene, ResourceMgr::UiScenePath},
    {RessType::RT_BuildingElement, ResourceMgr::BuildingElementPath},
    {RessType::RT_Timeline, ResourceMgr::TimelinePrefabPath},
    {RessType::RT_MonsterUIPrefab, ResourceMgr::MonsterUIPrefabPath},
    {RessType::RT_MountUIPrefab, ResourceMgr::MountUIPrefabPath},
    {RessType::RT_VerUpdateUIPrefab, ResourceMgr::VerUpdateUIPrefabPath},
};

// Goes through the rows in order and returns a pointer into the table, or nullptr for a type
// without a row; callers have to test it.
const RessFolder* folderOf(RessType type) {
  const auto found = std::ranges::find(kRessFolders, type, &RessFolder::type);
  return found == std::end(kRessFolders) ? nullptr : found;
}

const Ptr<PrefabLoaderManager>& prefabs() { return PrefabLoaderManager::Instance(); }

void tellPreloading() {
  // Only a system that exists already is told, so dropping loads does not bring one to life.
  if (const auto& preloading = PreLoadSys::InstanceIfExists()) preloading->OnLoadsDropped();
}

// After the drop, since they may ask anew at once.
void tellWindows() {
  if (const auto& windows = BrelmWindowMgr::InstanceIfExists()) windows->OnLoadsDropped();
}

// The wrapper holds its own copy of the callback, because it may run long after the caller has
// returned. An empty callback still gives a wrapper that can be called and does nothing.
InitializeInstanceCallback withObject(const ResourceMgr::ObjectParamCallback& callback) {
  return [callback](const Ptr<InstanceObject>& instance, const Ptr<Object>& param) {
    if (callback) callback(instance->m_GameObject, param);
  };
}

// As withObject, but the parameter that comes with the instance ends here.
InitializeInstanceCallback withObjectAlone(const ResourceMgr::ObjectCallback& callback) {
  return [callback](const Ptr<InstanceObject>& instance, const Ptr<Object>&) {
    if (callback) callback(instance->m_GameObject);
  };
}

InitializeInstanceFailCallback withErrorAlone(const ResourceMgr::ErrorCallback& callback) {
  // An empty callback stays empty here, unlike in the two wrappers above, so the loader gets null
  // and not a wrapper around nothing.
  if (!callback) return nullptr;
  return [callback](const std::string& error, const Ptr<Object>&) { callback(error); };
}

// Chooses the template of an effect for this actor. A variant counts only when it is named and its
// resource exists; otherwise resPath is taken. The variant is used as it comes, while resPath gets
// the suffix here, so callers must pass it without one.
std::string effectPathFor(SceneActor* actor, const std::string& resPath) {
  // Has to be a named local: it lasts until the function returns and so covers the check below.
  const SharedLogic::ForTheView onlySeen;
  const std::string variant = SceneActorShowCtrlSys::Instance()->CheckEnableAttackSkillEffect(actor, resPath);
  const bool isThere = !variant.empty() && ResLoaderManager::Instance()->ContaintsResources(variant);
  return isThere ? variant : resPath + ResourcePathConst::FILE_SUFFIX_PREFAB;
}

}  // namespace

// Before the scripts, which load from their first line on.
ResourceMgr::ResourceMgr() { SetExecuteOrder(SystemModuleType::Initializeable, -200); }

void ResourceMgr::Init() {
  // The small package has no test mode, so there is nothing to set up for one.
  static_cast<void>(SmallPkgManager::IsTestMode());
  ResLoaderManager::Instance()->Init();
  // Gives PrefabRef a way to the loader. A template that cannot be created gives nullptr.
  PrefabRef::objectInstantiateFunc() = [](const std::string& path) -> Ptr<SceneObject> {
    const Ptr<InstanceObject> instance = prefabs()->CreateInstance(path, RessStorgeType::RST_ChangeScene);
    if (!instance) return nullptr;
    // PrefabRef gets only the bare object back, so the mark has to be set here, while the instance
    // is at hand.
    instance->m_goesWithHost = true;
    return instance->m_GameObject;
  };
}

// ---- Paths

std::string ResourceMgr::GetAssetPathByType(RessType ressType) {
  // A type without a row is no failure: it is logged, and its printed form serves as the folder.
  if (const RessFolder* known = folderOf(ressType)) return known->folder;
  Log::warning(concat("[invalid ress type]", ressType));
  return concat(ressType);
}

bool ResourceMgr::CheckContainLocalPath(RessType rt, const std::string& rn, const std::string& suffix,
                                        std::string& localPrefabPath) {
  const RessFolder* known = folderOf(rt);
  // These cases need no lookup and leave localPrefabPath as it was. Past this point it is written
  // even when the result is false, so callers may use it only after true.
  if (LocationManager::CheckIsCHINESE() || !known || !known->isLocalised) return false;
  // For RT_UIItem and the name "Bag" this is UIItemPath, then "Local/", the name of the language,
  // "/Bag" and the suffix.
  localPrefabPath = concat(GetAssetPathByType(rt), "Local/",
                           LocationManager::NameOf(LocationManager::GetCurrentLanguage()), "/", rn, suffix);
  return ResLoaderManager::Instance()->ContaintsResources(localPrefabPath);
}

// The suffix is the last step for the plain path and the language variant alike, so both kinds
// come out complete.
std::string ResourceMgr::GetRessTypePath(RessType rt, const std::string& rn) {
  return GetRessTypePathWithoutSuffix(rt, rn) + ResourcePathConst::FILE_SUFFIX_PREFAB;
}

std::string ResourceMgr::GetRessTypePathWithoutSuffix(RessType rt, const std::string& rn) {
  const std::string suffix = ResourcePathConst::FILE_SUFFIX_PREFAB;
  std::string local;
  // The lookup needs the complete path, so the suffix goes on for it and is cut off again here.
  // The plain path is not checked for existence.
  return CheckContainLocalPath(rt, rn, suffix, local) ? local.substr(0, local.size() - suffix.size())
                                                      : GetAssetPathByType(rt) + rn;
}

// ---- Instances at once

Ptr<InstanceObject> ResourceMgr::CreateInstance(RessType ressType, const std::string& ressName,
                                                RessStorgeType storeType, const Ptr<Transform>& parentTrans) {
  // The name is turned into a path first, so a language variant takes the place of the plain
  // template without the caller noticing.
  return prefabs()->CreateInstance(GetRessTypePath(ressType, ressName), storeType, parentTrans);
}

Ptr<SceneObject> ResourceMgr::GetInstantiateAsset(RessType ressType, const std::string& ressName,
                                                  RessStorgeType storeType, const Ptr<Transform>& parentTrans,
                                                  const ObjectCallback& initCallBack) {
  const bool isForWindows = ressType == RessType::RT_UIView || ressType == RessType::RT_UIItem;
  // For views and items only RST_Always is kept. A caller that passes RST_ChangeScene gets
  // RST_Use.
  if (isForWindows && storeType != RessStorgeType::RST_Always) storeType = RessStorgeType::RST_Use;
  const Ptr<InstanceObject> instance = CreateInstance(ressType, ressName, storeType, parentTrans);
  if (!instance) {
    Log::error("get insObj is null. ressName: " + ressName);
    return nullptr;
  }
  // The caller gets the object without its InstanceObject; DestroyInstance finds that again
  // through InstanceObject::Of.
  const Ptr<SceneObject> gb = instance->m_GameObject;
  // Runs before the return, so the caller receives an object that is already set up.
  if (initCallBack) initCallBack(gb);
  return gb;
}

void ResourceMgr::CreateInstanceSync(const std::string& fullName, const InitializeInstanceCallback& initCallback,
                                     const Ptr<Object>& param, const InitializeInstanceFailCallback& failCallBack,
                                     RessStorgeType storeType) {
  // Both callbacks go to the loader as they are, and nothing is returned. The path must be
  // complete, since no folder, language or suffix is added.
  prefabs()->CreateInstance(fullName, initCallback, storeType, param, failCallBack);
}

void ResourceMgr::CreateInstanceSync(const std::string& fullName, const ObjectCallback& initCallback,
                                     RessStorgeType storeType, const ErrorCallback& initFailBack) {
  // The loader is asked without callbacks and the result is tested here, so the failure callback
  // gets a fixed text and not the cause. Either callback may be empty.
  const Ptr<InstanceObject> instance = prefabs()->CreateInstance(fullName, storeType);
  if (!instance) {
    if (initFailBack) initFailBack("Create Instance failed");
  } else if (initCallback) {
    initCallback(instance->m_GameObject);
  }
}

void ResourceMgr::CreateInstanceSyncInQualtiySet(SceneActor* actor, QualityType, const std::string& resPath,
                                                 const InitializeInstanceCallback& initCall, const Ptr<Object>& param,
                                                 RessStorgeType storeType,
                                                 const InitializeInstanceFailCallback& failCallBack) {
  // The actor and resPath alone decide which template is taken; the quality has no part in it.
  CreateInstanceSync(effectPathFor(actor, resPath), initCall, param, failCallBack, storeType);
}

// ---- Instances when they are ready

uint32_t ResourceMgr::CreateInstanceAsync(const std::string& fullName, const InitializeInstanceCallback& initCallback,
                                          const Ptr<Object>& param, const InitializeInstanceFailCallback& failCallBack,
                                          RessStorgeType storeType, const Ptr<Transform>& parentTrans) {
  // This form runs at normal priority. To choose another, use the overloads that take a
  // JobPriority, which in turn have no parent.
  return prefabs()->CreateInstanceAsync(fullName, initCallback, storeType, param, failCallBack, JobPriority::Normal,
                                        parentTrans);
}

uint32_t ResourceMgr::CreateInstanceAsync(RessType ressType, const std::string& ressName,
                                          const InitializeInstanceCallback& initCallback, const Ptr<Object>& param,
                                          const InitializeInstanceFailCallback& failCallBack, RessStorgeType storeType,
                                          const Ptr<Transform>& parentTrans) {
  // The path is settled now, so a change of language while the load is under way does not alter
  // what arrives.
  return CreateInstanceAsync(GetRessTypePath(ressType, ressName), initCallback, param, failCallBack, storeType,
                             parentTrans);
}

uint32_t ResourceMgr::CreateInstanceAsync(const std::string& fullName, const ObjectParamCallback& initCallback,
                                          RessStorgeType storeType, JobPriority jobPriority,
                                          const ErrorCallback& initFailBack, const Ptr<Object>& param) {
  // The parameter travels through the loader and comes back with the object on success. On failure
  // the wrapper passes only the error on.
  return prefabs()->CreateInstanceAsync(fullName, withObject(initCallback), storeType, param,
                                        withErrorAlone(initFailBack), jobPriority);
}

uint32_t ResourceMgr::CreateInstanceAsync(RessType ressType, const std::string& ressName,
                                          const ObjectParamCallback& initCallback, RessStorgeType storeType,
                                          JobPriority jobPriority, const ErrorCallback& initFailBack,
                                          const Ptr<Object>& param) {
  // The type of the callback selects the overload with the wrappers, which is the one above.
  return CreateInstanceAsync(GetRessTypePath(ressType, ressName), initCallback, storeType, jobPriority, initFailBack,
                             param);
}

uint32_t ResourceMgr::CreateInstanceAsyncInQualtiySet(SceneActor* actor, QualityType, const std::string& resPath,
                                                      const InitializeInstanceCallback& initCall,
                                                      const Ptr<Object>& param, RessStorgeType storeType,
                                                      const InitializeInstanceFailCallback& failCallBack) {
  // The variant is chosen at the time of the request and not when the instance arrives.
  return CreateInstanceAsync(effectPathFor(actor, resPath), initCall, param, failCallBack, storeType);
}

uint32_t ResourceMgr::CreateMergeInstanceAsync(const InitializeInstanceCallback& initCallback, const Ptr<Object>& param,
                                               const InitializeInstanceFailCallback& failCallBack,
                                               EnumMergeType mergeType, RessStorgeType storeType,
                                               const List<std::string>& pathArray) {
  // A merged model has a list of paths instead of one. They are handed on as they are, without a
  // look for language variants.
  return prefabs()->CreateMergeMonsterInstance(initCallback, storeType, param, mergeType, failCallBack, pathArray);
}

uint32_t ResourceMgr::CreateMergeInstanceAsync(const ObjectCallback& initCallback, EnumMergeType mergeType,
                                               RessStorgeType storeType, JobPriority, const ErrorCallback& initFailBack,
                                               const List<std::string>& pathArray) {
  // The parameter is null because a callback that takes only the object has no place for it.
  return CreateMergeInstanceAsync(withObjectAlone(initCallback), nullptr, withErrorAlone(initFailBack), mergeType,
                                  storeType, pathArray);
}

// ---- Models for windows

uint32_t ResourceMgr::CreateUIModelInstanceAsync(const std::string& path, const ObjectCallback& initCallback,
                                                 RessStorgeType ressType) {
  // Path and callback are captured by value, since the instance arrives after this method has
  // returned. The model is made ready before the caller's callback runs, so the callback can rely
  // on it.
  const auto arrived = [path, initCallback](const Ptr<InstanceObject>& instance, const Ptr<Object>&) {
    instance->SetAnimatorCullingModeToAlways();
    ResetUIModel(instance->m_GameObject, QualitySys::IsUIQualityModel(path));
    if (initCallback) initCallback(instance->m_GameObject);
  };
  // The failure callback is null, so a caller waiting for its callback hears nothing when the load
  // fails.
  return prefabs()->CreateInstanceAsync(path, arrived, ressType, nullptr, nullptr, JobPriority::UI_High);
}

uint32_t ResourceMgr::CreateUIModelMergeInstanceAsync(const ObjectCallback& initCallback, RessStorgeType ressType,
                                                      EnumMergeType mergeType, const List<std::string>& pathArray) {
  const auto arrived = [pathArray, initCallback](const Ptr<SceneObject>& gb) {
    // One path that is not a UI quality model is enough to switch the nodes on, because
    // ResetUIModel does nothing for the others. An empty list leaves the object as it is.
    for (const std::string& path : pathArray) ResetUIModel(gb, QualitySys::IsUIQualityModel(path));
    if (initCallback) initCallback(gb);
  };
  return CreateMergeInstanceAsync(arrived, mergeType, ressType, JobPriority::UI_High, nullptr, pathArray);
}

// Switches on the mesh and root nodes of a model that was not made in UI quality. One that was, or
// a null object, is left alone.
void ResourceMgr::ResetUIModel(const Ptr<SceneObject>& gb, bool isUIModel) {
  if (isUIModel || !gb) return;
  // The cached nodes are taken where the model has a cacher, which saves the search by name below.
  if (const Ptr<ActorTransformCacher> nodes = gb->componentInChildren<ActorTransformCacher>()) {
    BrelmTools::SetActive(nodes->CachedMeshRendererTrans(), true);
    BrelmTools::SetActive(nodes->Root_node, true);
    return;
  }
  // Without a cacher the two nodes are looked up by name, so these strings must match the names in
  // the models.
  for (const char* name : {"MeshRenderer", "Root_node"})
    BrelmTools::SetActive(ActorTransformCacher::GetTrans(gb->transform(), name), true);
}

// ---- Templates ahead of their use

void ResourceMgr::PreloadResourceAsync(RessType ressType, const std::string& ressName) {
  // The null stands for the callback: nobody is told when the template is there.
  prefabs()->PreLoadPrefabAsync(GetRessTypePath(ressType, ressName), nullptr);
}

// Takes a complete path, unlike PreloadResourceAsync, so the folder, the language variant and the
// suffix must be in it already. The loader's answer is returned unchanged.
bool ResourceMgr::PrefetchResource(const std::string& resourcePrefabPath, bool bSyncLoad, RessStorgeType storeType) {
  return prefabs()->PrefetchResource(resourcePrefabPath, bSyncLoad, storeType);
}

// ---- The end of instances

void ResourceMgr::DestroyInstance(const Ptr<InstanceObject>& instanceObject) {
  // Null is passed over, so callers need not test what they hold.
  if (instanceObject) prefabs()->RecycleInstance(instanceObject);
}
// A null from InstanceObject::Of ends in the test of the overload above.
void ResourceMgr::DestroyInstance(const Ptr<SceneObject>& gb) { DestroyInstance(InstanceObject::Of(gb)); }
void ResourceMgr::RecycleInstances(const Ptr<SceneObject>& gb) {
  if (gb) prefabs()->RecycleInstances(gb);
}
void ResourceMgr::DestoryResource(const Ptr<SceneObject>& gb) {
  // The names cross over: DestroyInstance above reaches RecycleInstance of the loader, while this
  // method reaches its DestroyInstance.
  if (gb) prefabs()->DestroyInstance(gb);
}

// ---- Housekeeping

void ResourceMgr::ClearNoUse() { prefabs()->ClearNoUse(); }

// Takes in the textures and assets too, which Clear does not touch.
void ResourceMgr::CancelLoadingRes() {
  tellPreloading();
  MaterialLoadManager::Instance()->CancelLoadingRes();
  prefabs()->CancelLoadingRes();
  AudioLoaderManager::Instance()->CancelLoadingRes();
  // The loader of audio is always asked, but AudioSys only if it exists.
  if (const auto& audio = AudioSys::InstanceIfExists()) audio->CancelLoadingRes();
  TextureLoaderManager::Instance()->CancelLoadingRes();
  AssetLoaderManager::Instance()->CancelLoadingRes();
  tellWindows();
}

void ResourceMgr::Clear() {
  tellPreloading();
  guard([] {
    // Their controllers and clips are about to go.
    for (const Ptr<Animator>& animator : SceneObject::findComponents<Animator>()) {
      // Animators with a UiRoot above them keep running. The others must be switched off before
      // the calls to Clear below.
      if (!animator->object()->componentInParents<UiRoot>()) animator->setEnabled(false);
    }
    MaterialLoadManager::Instance()->Clear();
    prefabs()->Clear();
    if (const auto& audio = AudioSys::InstanceIfExists()) audio->Clear();
  });
  tellWindows();
}

}  // namespace brelm
