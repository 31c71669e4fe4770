/*
 * Loads mount models and keeps the data of the hero's fight mount. Each load has an entry in
 * m_LoadingDic under its loaderID: GetModel requests the model, OnModelLoaded delivers it or asks
 * for the pattern texture, and OnPatternLoaded paints and delivers it. Whichever end comes first,
 * be it success, failure or StopLoadMount, takes the entry out with TakeLoad. Callbacks that come
 * later find no entry and leave the caller alone, so a load ends only once.
 */
#include "actors/equipment/MountSystem.h"

#include "actors/GameActorMgr.h"
#include "actors/components/ActorComponentEvents.h"
#include "actors/kinds/CardActor.h"
#include "actors/presentation/ActorMountComponent.h"
#include "actors/presentation/model/ActorTransformCacher.h"
#include "combat/skills/plays/SpecialPlays.h"
#include "core/settings/LayerConstants.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/render/shapes/SkinnedRenderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/Texture.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "lua/CacheLuaVariable.h"
#include "lua/calls/CardCalls.h"
#include "resources/ResourceMgr.h"
#include "resources/instances/InstanceObject.h"
#include "resources/instances/PrefabLoaderManager.h"
#include "resources/loaders/AsyncLoaderBaseMgr.h"
#include "resources/loaders/TextureLoaderManager.h"
#include "resources/merging/CMergeRessSys.h"
#include "view/quality/QualitySys.h"
#include "view/shaders/ShaderKeywords.h"

namespace brelm {
namespace {

constexpr std::string_view kMountSkins = "Assets/Morva/Resources/Prefab/skin/mount/";

void deliverMount(const Ptr<InstanceObject>& instance, const MountSystem::SuccessCallback& onSuccess) {
  // With no one to take the model over, it is destroyed here; otherwise it passes to the callback.
  if (!onSuccess) return ResourceMgr::DestroyInstance(instance);
  BrelmTools::SetLayer(instance->m_GameObject, LayerConstants::Player(), true);
  onSuccess(instance->m_GameObject);
}

}  // namespace

// ---- The fight mount

void MountSystem::SetFightMountData(int id, int excelID, int speciesID, const List<int>& geneList, int suitGene) {
  constexpr int kNone = -1;
  m_fightMount = {id, excelID, speciesID, geneList, suitGene};
  SceneActor* hero = GameActorMgr::Instance()->GetHero();
  // The data is stored in any case. Only a hero who is riding at the moment has to change mounts
  // at once.
  if (!hero || !hero->mountComponent || !hero->mountComponent->IsMounting()) return;
  if (geneList.empty()) {
    RideSwitchPlay::RideSwitch(hero, kNone, {}, kNone, 0, true);
  } else {
    RideSwitchPlay::RideSwitch(hero, id, geneList, kNone, suitGene, false);
  }
}

void MountSystem::SwitchFightMountModel() {
  SceneActor* hero = GameActorMgr::Instance()->GetHero();
  if (!hero || m_fightMount.id <= 0) return;
  ActorRideMountEvent ride;
  ride.m_playEffect = false;
  ride.m_mountID = m_fightMount.id;
  hero->RideMountHandle(ride);
}

int MountSystem::GetFightMountRidingTime() {
  constexpr int kRidingTimeAttribute = 202;
  // 0 means not asked yet. The value lies in m_fightMount, which is replaced as a whole when the
  // mount data is set, so another mount asks Lua again.
  if (m_fightMount.ridingTime == 0) m_fightMount.ridingTime = CSCallLua::GetMountAttrValue(kRidingTimeAttribute);
  return m_fightMount.ridingTime;
}

uint32_t MountSystem::GetFightMountModel(const SuccessCallback& onSuccess, const FailCallback& onFailure) {
  // The data is fetched afresh for the hero's present card. Without a hero or a card, what was
  // stored last is used.
  if (const CardActor* hero = GameActorMgr::Instance()->GetHeroPlayer(); hero && hero->m_cardID != 0) {
    const auto mount = CSCallLua::GetFightMountData(hero->m_cardID);
    m_fightMount = {mount.mountID, mount.excelID, mount.speciesID, mount.geneList.value_or(List<int>()),
                    mount.suitGene};
  }
  if (m_fightMount.id == 0) {
    if (onFailure) onFailure();
    return 0;
  }
  const bool isInCity = CacheLuaVariable::GetMapTypeState(MapKind::MAINCITY);
  // The suit gene alone is enough, because GetGeneExcelData replaces a single gene of the suit
  // type by the suit's parts.
  return GetMountModelByGeneList(m_fightMount.suitGene != 0 ? List<int>{m_fightMount.suitGene} : m_fightMount.geneList,
                                 onSuccess, isInCity ? RessType::RT_MountUIPrefab : RessType::RT_Mount,
                                 RessStorgeType::RST_ChangeScene, onFailure);
}

// ---- Models

uint32_t MountSystem::GetMountModelByGeneList(const List<int>& geneList, const SuccessCallback& onSuccess,
                                              RessType ressType, RessStorgeType storgeType,
                                              const FailCallback& onFailure) {
  return GetModel(GetGeneExcelData(geneList), onSuccess, ressType, storgeType, onFailure);
}

uint32_t MountSystem::GetModel(const MountLook& look, const SuccessCallback& onSuccess, RessType ressType,
                               RessStorgeType storgeType, const FailCallback& onFailure) {
  // Further down the first path and the first material are read, so a look without either ends
  // here. The failure callback runs before the return, and 0 tells that there is nothing to stop.
  if (look.models.empty() || look.materials.empty()) {
    Log::error("No mount is loaded: its genes name no model");
    if (onFailure) onFailure();
    return 0;
  }
  List<std::string> paths;
  for (const std::string& model : look.models) {
    paths.add(QualitySys::ModifyResourceWithoutSuffixPathByQualitySet(
        QualityType::PlayerQuality, ResourceMgr::GetRessTypePathWithoutSuffix(ressType, model), true));
  }

  const uint32_t loaderID = AsyncLoadBaseCallBack::GenerateUniqueInstanceID();
  // The entry must exist before the request goes out. If the loader answered at once,
  // OnModelLoaded would otherwise find no entry and destroy the model.
  m_LoadingDic[loaderID] = {look, onSuccess, onFailure, 0, nullptr};
  const auto onLoaded = weakly(this, [this, loaderID](const Ptr<InstanceObject>& instance, const Ptr<Object>&) {
    OnModelLoaded(loaderID, instance);
  });
  const auto onFailed = weakly(this, [this, loaderID](const std::string& path, const Ptr<Object>&) {
    // A load that was stopped has already lost its entry, so its caller hears of no failure.
    const auto failed = TakeLoad(loaderID);
    if (!failed) return;
    Log::error(concat("The mount ", path, " cannot be loaded"));
    if (failed->m_failCallBack) failed->m_failCallBack();
  });

  PrefabLoaderManager& loader = *PrefabLoaderManager::Instance();
  uint32_t request = 0;
  if (paths.count() == 1) {
    // A model that is ready-made is quickly loaded again. Only merged ones stay as long as the caller asks.
    request =
        loader.CreateInstanceAsync(paths[0], onLoaded, RessStorgeType::RST_Never, nullptr, onFailed, JobPriority::High);
  } else {
    List<std::string> materials;
    for (const std::string& material : look.materials) materials.add(concat(kMountSkins, material, ".mat"));
    // The merge key is made from the first material and the names of the models. The pattern is
    // not part of it; it is put on the finished instance later.
    request = loader.CreateMergeMonsterInstanceForMount(
        onLoaded, storgeType, nullptr, EnumMergeType::EMT_Mount, onFailed, paths, materials,
        CMergeRessSys::GetMergeMountKey(look.materials[0], look.models));
  }
  // Looked up again, because the load may have ended during the request and taken its entry with
  // it. The caller's callback has then already run, and it gets 0 since nothing is left to stop.
  MountAsyncLoadData* load = m_LoadingDic.get(loaderID);
  if (load) load->m_instanceLoaderID = request;
  return load ? loaderID : 0;
}

// Moves the entry out and removes it before the caller runs any callback. A callback may therefore
// start or stop other loads without disturbing this one. Pointers into the dictionary for this ID
// are dead afterwards.
std::optional<MountSystem::MountAsyncLoadData> MountSystem::TakeLoad(uint32_t loaderID) {
  MountAsyncLoadData* pending = m_LoadingDic.get(loaderID);
  if (!pending) return std::nullopt;
  MountAsyncLoadData load = std::move(*pending);
  m_LoadingDic.remove(loaderID);
  return load;
}

void MountSystem::OnModelLoaded(uint32_t loaderID, const Ptr<InstanceObject>& instance) {
  MountAsyncLoadData* load = m_LoadingDic.get(loaderID);
  // The load was stopped in the meantime and no one waits for the instance.
  if (!load) return ResourceMgr::DestroyInstance(instance);
  const bool isMerged = load->look.models.count() > 1;
  // Only merged models get a pattern. A ready-made one, or a look that names no pattern, is
  // finished at this point.
  if (!isMerged || load->look.patternName.empty()) {
    // The counterpart of AddMountPatternCount in OnPatternLoaded, for a merged model that is
    // delivered plain.
    if (isMerged) CMergeRessSys::Instance()->RemoveMountPatternCount(instance);
    return deliverMount(instance, TakeLoad(loaderID)->m_successCallBack);
  }

  // From now on the entry has an instance, by which StopLoadMount sees that the model is there and
  // only the pattern is still awaited.
  load->m_instanceObj = instance;
  LoadMountTexture(concat(kMountSkins, "texture/", load->look.patternName, ".tga"), loaderID);
}

void MountSystem::LoadMountTexture(const std::string& path, uint32_t loaderID) {
  const auto onPattern = [this, loaderID, path](const Ptr<Object>& texture, const std::string&, const Ptr<Object>&) {
    OnPatternLoaded(loaderID, texture, path);
  };
  // A plain coat is better than a rider who waits for ever.
  const auto onNoPattern = [this, loaderID, path](EnumResoucesLoadError, const std::string&, const Ptr<Object>&) {
    const auto plain = TakeLoad(loaderID);
    // The model can have gone while its texture was loading, and then there is nothing to deliver.
    if (!plain || !plain->m_instanceObj->m_GameObject) return;
    Log::error(concat("The mount's pattern ", path, " cannot be loaded"));
    CMergeRessSys::Instance()->RemoveMountPatternCount(plain->m_instanceObj);
    deliverMount(plain->m_instanceObj, plain->m_successCallBack);
  };
  TextureLoaderManager::Instance()->LoadResourceAsync(path, weakly(this, onPattern), nullptr, weakly(this, onNoPattern),
                                                      JobPriority::UI_High);
}

void MountSystem::OnPatternLoaded(uint32_t loaderID, const Ptr<Object>& texture, const std::string& path) {
  constexpr const char* PatternShaderName = "_AddDiffuse";
  const auto load = TakeLoad(loaderID);
  if (!load) return;
  // Goes from the instance to the material of its body; a missing link anywhere on the way leaves
  // coat null. In that case the failure callback is called and the instance destroyed. With a coat
  // but no success callback, the instance is destroyed as well, but no failure is reported.
  const Ptr<SceneObject> model = load->m_instanceObj ? load->m_instanceObj->m_GameObject : nullptr;
  const Ptr<Transform> body = model ? ActorTransformCacher::GetTrans(model->transform(), "MeshRenderer") : nullptr;
  const Ptr<SkinnedRenderer> renderer = body ? body->object()->component<SkinnedRenderer>() : nullptr;
  const Ptr<Material> coat = renderer ? renderer->material() : nullptr;
  if (model && !coat) Log::error(concat("The mount ", model->name(), " has no body for its pattern"));
  if (!coat && load->m_failCallBack) load->m_failCallBack();
  if (!coat || !load->m_successCallBack) return ResourceMgr::DestroyInstance(load->m_instanceObj);

  CMergeRessSys::Instance()->AddMountPatternCount(load->m_instanceObj, path);
  // The keyword, the texture and its tiling and offset are set before the callback, so the
  // receiver gets the finished coat.
  coat->enableKeyword(ShaderKeywords::MountVenis_On);
  coat->setTexture(PatternShaderName, as<Texture>(texture));
  coat->setTextureScale(PatternShaderName, load->look.patternTiling);
  coat->setTextureOffset(PatternShaderName, load->look.patternOffset);
  load->m_successCallBack(model);
}

// Once the entry is out, neither callback of this load will run. An ID that is unknown or already
// finished does nothing, so callers needn't check first.
void MountSystem::StopLoadMount(uint32_t loaderID, bool isUI) {
  const auto load = TakeLoad(loaderID);
  if (!load) return;
  // No instance yet means that the model itself is still loading and its request has to be
  // cancelled.
  if (!load->m_instanceObj)
    return PrefabLoaderManager::Instance()->CancelAsyncInstanceCallBack(load->m_instanceLoaderID);
  // The texture request is not cancelled; its callback finds no entry and returns. The model is
  // already here and has to be given back, in the way that suits where it was shown.
  isUI ? ResourceMgr::RecycleInstances(load->m_instanceObj->m_GameObject)
       : ResourceMgr::DestroyInstance(load->m_instanceObj);
}

// Forgets the pending loads without calling anyone. A model that still arrives finds no entry, and
// OnModelLoaded destroys it.
void MountSystem::Release() { m_LoadingDic.clear(); }

}  // namespace brelm
