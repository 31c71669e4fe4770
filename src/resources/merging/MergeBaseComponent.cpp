/*
 * Carries a merge from its request to the start of the texture loading, and takes jobs and results
 * down again. CreateMergeInstance loads all parts at once; OnPartAnswered counts the answers and,
 * after the last, goes on to the main material if there is one, and then to BeginMerge, which
 * sorts the textures into slots and starts the coroutine. A job counts as alive while it is in
 * m_jobs, and late answers for one that has left the list are ignored. Each path a job has
 * received is counted in m_orgResReference; the count is given back when the job fails or is
 * dropped, or when its result is unloaded.
 */
#include "resources/merging/MergeBaseComponent.h"

#include "core/tools/BrelmTools/Format.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/Texture.h"
#include "resources/ResourcePathConst.h"
#include "resources/bundles/CoroutineJobQueue.h"
#include "resources/instances/PrefabLoaderManager.h"
#include "resources/loaders/MaterialLoadManager.h"
#include "resources/loaders/TextureLoaderManager.h"
#include "view/quality/QualitySys.h"

namespace brelm {
namespace {

// The array for the answers gets its full size here, because parts arrive in any order and each is
// written to its own index.
Ptr<MergeOrgResBaseData> newJob(const std::string& key, const List<std::string>& pathArray) {
  const auto job = make<MergeOrgResBaseData>();
  job->key = key;
  job->pathArray = pathArray;
  job->modelGBArray.resize(pathArray.size());
  return job;
}

// The line lists the textures of all parts, not just of the odd one, so that they can be compared.
// BeginMerge calls this once for each surplus texture: a part with four textures for two slots is
// logged twice.
void logSurplusTexture(const MergeOrgResBaseData& job, const List<CMergeData>& parts, int odd) {
  std::string line = concat(parts[odd].m_gb->name(), "材质图片数量异常    combineIndex = ", odd, "     ");
  for (int idx = 0; idx < parts.count(); ++idx) {
    const List<std::string>& names = parts[idx].m_textureLs;
    line += concat(idx, " :  ", parts[idx].m_gb->name(), "    m_textureLs.Count = ", names.count(), "    ");
    for (int i = 0; i < names.count(); ++i) line += concat(" ", i, " = ", names[i], "    ");
  }
  Log::error(concat(line, "    monsterMaterial = ", job.m_mainMaterial ? job.m_mainMaterial->name() : " null"));
}

}  // namespace

// ---- The two kinds

bool MonsterMergeComponent::CreateMergeInstance(const AsyncLoadBaseCallBack& request, const std::string& ressPath,
                                                JobPriority priority, const List<std::string>& pathArray) {
  return MergeBaseComponent::CreateMergeInstance(request, newJob(ressPath, pathArray), RessStorgeType::RST_ChangeScene,
                                                 priority);
}

std::span<const MergeBaseComponent::Region> MonsterMergeComponent::Layout() const {
  constexpr int G_MONSTER_TEXTURE_BODY_HEIGHT = 384, G_MONSTER_TEXTURE_WEAPON_HEIGHT = 128;
  // The regions stand in the order of the parts and fill the atlas: 384 rows for the body and 128
  // above them for the weapon make 512. Being static, the array outlives the call, as the span
  // needs.
  static constexpr Region kBodyAndWeapon[] = {
      {0, 0, kAtlasSize, G_MONSTER_TEXTURE_BODY_HEIGHT},
      {0, G_MONSTER_TEXTURE_BODY_HEIGHT, kAtlasSize, G_MONSTER_TEXTURE_WEAPON_HEIGHT},
  };
  return kBodyAndWeapon;
}

bool MountMergeComponent::CreateMergeInstance(const AsyncLoadBaseCallBack& request, const std::string& ressPath,
                                              JobPriority priority, const List<std::string>& pathArray,
                                              const List<std::string>& materialArray) {
  // These refusals come before the request is registered, so neither of its callbacks is called;
  // the caller has only the returned false.
  if (pathArray.empty()) return false;
  if (materialArray.count() != pathArray.count()) {
    Log::error("坐骑模型路径和材质路径数量不匹配!     " + ressPath);
    return false;
  }
  const Ptr<Job> job = newJob(ressPath, pathArray);
  // The merged mount has one material, so only the first path is loaded. The others matter just
  // for the comparison of the counts above.
  job->mainMaterialPath = materialArray[0];
  return MergeBaseComponent::CreateMergeInstance(request, job, RessStorgeType::RST_Never, priority);
}

std::span<const MergeBaseComponent::Region> MountMergeComponent::Layout() const {
  constexpr int G_MOUNT_TEXTURE_BODY_HEIGHT = 168;
  constexpr int G_MOUNT_TEXTURE_EQUIP_WIDTH = 256, G_MOUNT_TEXTURE_EQUIP_HEIGHT = 224;
  constexpr int G_MOUNT_TEXTURE_MANE_WIDTH = 256, G_MOUNT_TEXTURE_MANE_HEIGHT = 120;
  // The rows add up to the whole atlas: 168 for the body, 224 for the harness and 120 for the mane
  // make 512, with the mane starting at 392. All sizes and offsets are even, so they can be halved
  // for the small atlas without a gap.
  constexpr int kHarnessRow = G_MOUNT_TEXTURE_BODY_HEIGHT, kManeRow = kHarnessRow + G_MOUNT_TEXTURE_EQUIP_HEIGHT;
  static constexpr Region kBodyHarnessAndMane[] = {
      {0, 0, kAtlasSize, G_MOUNT_TEXTURE_BODY_HEIGHT},
      {0, kHarnessRow, G_MOUNT_TEXTURE_EQUIP_WIDTH, G_MOUNT_TEXTURE_EQUIP_HEIGHT},
      {G_MOUNT_TEXTURE_EQUIP_WIDTH, kHarnessRow, G_MOUNT_TEXTURE_EQUIP_WIDTH, G_MOUNT_TEXTURE_EQUIP_HEIGHT},
      {0, kManeRow, G_MOUNT_TEXTURE_MANE_WIDTH, G_MOUNT_TEXTURE_MANE_HEIGHT},
      {G_MOUNT_TEXTURE_MANE_WIDTH, kManeRow, G_MOUNT_TEXTURE_MANE_WIDTH, G_MOUNT_TEXTURE_MANE_HEIGHT},
  };
  return kBodyHarnessAndMane;
}

bool MountMergeComponent::GetIsHighQualityState(const Job&) const {
  return QualitySys::GetQualityLevelByType(QualityType::PlayerQuality) != QualityLevel::Low;
}

// ---- Loading the parts

bool MergeBaseComponent::CreateMergeInstance(const AsyncLoadBaseCallBack& request, const Ptr<Job>& job,
                                             RessStorgeType storeType, JobPriority priority) {
  if (job->pathArray.empty()) return false;
  const Ptr<PrefabLoaderManager> prefabs = PrefabLoaderManager::Instance();
  // This also notes the callbacks under the key. They are answered from there when the merge is
  // done or has failed, which is why the job itself does not keep them.
  if (prefabs->CheckRessIsLoading(job->key, request.m_ResourceLoadedCallback, request.m_CallbackCustomParam,
                                  request.m_ResourceLoadedFailCallbak, storeType, priority))
    return false;

  // The job must be listed before the first load starts: an answer that came within the load call
  // would otherwise be taken for one of a dropped job.
  m_jobs.add(job);
  for (int i = 0; i < job->pathArray.count(); ++i) {
    const auto arrived = [self = Ptr(this), job, i](const Ptr<Object>& part, const std::string&, const Ptr<Object>&) {
      self->OnPartAnswered(job, i, part);
    };
    // A failure counts as an answer too, with no part. Without it the job would wait for its last
    // part for ever.
    const auto failed = [arrived](EnumResoucesLoadError, const std::string& path, const Ptr<Object>&) {
      arrived(nullptr, path, nullptr);
    };
    const std::string& path = job->pathArray[i];
    // For a monster, a path in this folder is a skin's material and not a model, so it needs the
    // other loader.
    if (MergeType() == EnumMergeType::EMT_Monster && path.starts_with(ResourcePathConst::MONSTER_TEXTURE_PATH)) {
      MaterialLoadManager::Instance()->LoadMaterialAsync(path, arrived, nullptr, failed, priority);
    } else {
      prefabs->LoadPrefabAsync(path, arrived, nullptr, failed, RessStorgeType::RST_Never, priority);
    }
  }
  return true;
}

// Count and record go together. A path that occurs twice in a job is counted twice and listed
// twice, and so is given back twice.
void MergeBaseComponent::Hold(Job& job, const std::string& path) {
  AddOrgResReferenceCount(path);
  job.heldPaths.add(path);
}

void MergeBaseComponent::OnPartAnswered(const Ptr<Job>& job, int index, const Ptr<Object>& part) {
  if (!IsUnderWay(job)) return;
  if (part) Hold(*job, job->pathArray[index]);
  job->modelGBArray[index] = part;
  if (++job->loadDoneNum < job->pathArray.count()) return;
  // Fewer held paths than answers means that a part failed: with five answers and four held paths
  // the material is not even asked for. BeginMerge then finds the gap and ends the job as failed.
  if (job->mainMaterialPath.empty() || job->heldPaths.count() < job->loadDoneNum) return BeginMerge(job);

  const auto arrived = [self = Ptr(this), job](const Ptr<Object>& material, const std::string&, const Ptr<Object>&) {
    self->OnMainMaterialAnswered(job, material);
  };
  const auto failed = [self = Ptr(this), job](EnumResoucesLoadError, const std::string&, const Ptr<Object>&) {
    if (self->IsUnderWay(job)) self->MergeFailHandle(*job);
  };
  MaterialLoadManager::Instance()->LoadMaterialAsync(job->mainMaterialPath, arrived, nullptr, failed);
}

void MergeBaseComponent::OnMainMaterialAnswered(const Ptr<Job>& job, const Ptr<Object>& material) {
  if (!IsUnderWay(job)) return;
  // The reference is taken before the type is checked, so that MergeFailHandle also gives back an
  // object that turns out to be no material.
  Hold(*job, job->mainMaterialPath);
  job->m_mainMaterial = as<Material>(material);
  job->m_mainMaterial ? BeginMerge(job) : MergeFailHandle(*job);
}

// ---- What each part brings

/// Empty when a part is missing.
List<CMergeData> MergeBaseComponent::InitMergeData(Job& job) {
  // A material in the first place is the skin. It becomes the main material, and the models start
  // at index 1.
  const Ptr<Material> skin = as<Material>(job.modelGBArray[0]);
  if (skin) job.m_mainMaterial = skin;
  // The material names the textures of the body.
  std::string matName = BrelmTools::GetFieldName(skin ? job.pathArray[0] : job.mainMaterialPath);

  List<CMergeData> parts;
  for (int i = skin ? 1 : 0; i < job.pathArray.count(); ++i) {
    const Ptr<SceneObject> part = as<SceneObject>(job.modelGBArray[i]);
    if (!part) return {};
    // The exchange hands the material's name to the first model only; the later ones are looked up
    // by their own names. For a skin, a body and a weapon, the body gets the skin's textures and
    // the weapon its own.
    parts.add(CMergeRessSys::Instance()->GenerateCMergeData(part, BrelmTools::GetFieldName(job.pathArray[i]),
                                                            std::exchange(matName, "")));
  }
  return parts;
}

void MergeBaseComponent::BeginMerge(const Ptr<Job>& job) {
  const List<CMergeData> parts = InitMergeData(*job);
  if (parts.empty() || parts[0].m_shaderPPLs.empty()) return MergeFailHandle(*job);
  // The first part decides which properties the merged material gets. The other parts are matched
  // by position and not by name: their second texture goes to the second slot, whatever property
  // they give for it. What goes beyond the slots is logged and left out.
  for (const std::string& property : parts[0].m_shaderPPLs) job->slots.add({property});
  for (int k = 0; k < parts.count(); ++k) {
    for (int j = 0; j < parts[k].m_textureLs.count(); ++j)
      j < job->slots.count() ? job->slots[j].pathls.add(parts[k].m_textureLs[j]) : logSurplusTexture(*job, parts, k);
    job->gbLs.add(parts[k].m_gb);
  }
  CoroutineJobQueue::Instance()->StartCoroutine(BeginLoadTextureCoroutine(this, job));
}

// ---- The end of a job, and of a result

void MergeBaseComponent::DropJobs() {
  // The list is emptied first, so each job already counts as dropped while its paths are given
  // back. A coroutine that still runs notices this after its next file and destroys its atlases.
  for (const Ptr<Job>& job : std::exchange(m_jobs, {})) {
    for (const std::string& path : std::exchange(job->heldPaths, {})) SubOrgResReferenceCount(path, true);
  }
}

// The caller must hold the job itself, since the list may have had the only other pointer to it.
// The held paths are emptied as they are given back, so they cannot be given back again.
void MergeBaseComponent::MergeFailHandle(Job& job, const List<Ptr<Texture>>& atlases) {
  m_jobs.remove(&job);
  PrefabLoaderManager::Instance()->AssetAsyncLoadFailHandle(EnumResoucesLoadError::E_ResourcesMiss, job.key);
  for (const std::string& path : std::exchange(job.heldPaths, {})) SubOrgResReferenceCount(path, false);
  for (const Ptr<Texture>& atlas : atlases) destroy(atlas);
}

void MergeBaseComponent::UnloadMergeRes(const std::string& key, bool changeScene) {
  const Ptr<Result> result = m_results.valueOr(key, nullptr);
  if (!result) return;
  m_results.remove(key);
  for (const std::string& path : result->paths) SubOrgResReferenceCount(path, changeScene);
  // The emptied list is also a signal: a compression that finishes later sees it in CompressLater
  // and throws its texture away.
  for (const Ptr<Texture>& atlas : std::exchange(result->atlases, {})) destroy(atlas);
}

void MergeBaseComponent::SubOrgResReferenceCount(const std::string& path, bool changeScene) {
  int* count = m_orgResReference.get(path);
  // A path that was never counted is ignored. With a count of 2 the first call leaves 1 and the
  // part stays; the second goes on to unload it.
  if (!count || --*count > 0) return;
  // The entry goes before the loader is called, so that Needs already denies the path when it is
  // unloaded.
  m_orgResReference.remove(path);
  if (changeScene) return;
  if (path.ends_with(ResourcePathConst::FILE_SUFFIX_PREFAB)) {
    PrefabLoaderManager::Instance()->UnloadAsset(path);
  } else if (path.ends_with(ResourcePathConst::FILE_SUFFIX_MAT)) {
    MaterialLoadManager::Instance()->UnloadAsset(path);
  } else {
    // Whatever has neither suffix is taken for a texture, such as the coat of a mount.
    TextureLoaderManager::Instance()->UnloadAsset(path);
  }
}

}  // namespace brelm
