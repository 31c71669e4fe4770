/*
 * Builds the keys and paths that merged models go by, looks up which textures a model or material
 * brings, and passes each request on to the component for monsters or the one for mounts. Init has
 * to run first, since it makes both components and reads the texture list that GenerateCMergeData
 * searches. The components come back here for that data, for the addresses of texture files and
 * for the root of the templates. When a result goes, its textures are taken off the material
 * before the component destroys the atlases.
 */
#include "resources/merging/CMergeRessSys.h"

#include "core/files/JsonMgr.h"
#include "core/tools/BrelmTools/Format.h"
#include "engine/assets/NameHash.h"
#include "engine/render/shapes/Renderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/Texture.h"
#include "engine/scene/Transform.h"
#include "resources/PathUtils.h"
#include "resources/ResourcePathConst.h"
#include "resources/bundles/StringHash.h"
#include "resources/instances/InstanceObject.h"
#include "resources/merging/MergeBaseComponent.h"
#include "schema/tables/monsters.h"
#include "view/quality/QualitySys.h"
#include "view/shaders/ShaderKeywords.h"

namespace brelm {
namespace {

/// Lends its textures to a model that the list does not know.
constexpr char kFallbackModel[] = "monster_xb_daoqiangbing_01_D";

}  // namespace

void CMergeRessSys::Init() {
  m_monsterMergeComponent = make<MonsterMergeComponent>();
  m_mountMergeComponent = make<MountMergeComponent>();
  InitConfig();
}

void CMergeRessSys::InitConfig() { m_textureInfoJson = JsonMgr::FindResourceJson("mergeTexture.json"); }

// The components stay: the cache of templates, which ends after this, still gives its merged ones back.
void CMergeRessSys::Release() {
  // The member is emptied along with the destruction, so a later GetRootTransform makes a new root
  // instead of handing out the dead one.
  destroyNow(std::exchange(m_root, nullptr));
  m_textureInfoJson = nullptr;
}

// Both pointers are null until Init has run, so callers check each one before use.
std::array<MergeBaseComponent*, 2> CMergeRessSys::Components() const {
  return {m_monsterMergeComponent.raw(), m_mountMergeComponent.raw()};
}

void CMergeRessSys::DropJobs() {
  for (MergeBaseComponent* component : Components()) {
    if (component) component->DropJobs();
  }
}

// Asks without creating the system: when there is none, nothing can be part of a merge and the
// answer is false.
bool CMergeRessSys::IsPartOfMerge(const std::string& path) {
  const Ptr<CMergeRessSys>& merger = InstanceIfExists();
  return merger && std::ranges::any_of(merger->Components(), [&](const MergeBaseComponent* component) {
           return component && component->Needs(path);
         });
}

// Every type but EMT_Mount leads to the monster component. Both are dereferenced unchecked, so
// this may only be called after Init.
MergeBaseComponent& CMergeRessSys::ComponentOf(EnumMergeType mergeType) const {
  return mergeType == EnumMergeType::EMT_Mount ? static_cast<MergeBaseComponent&>(*m_mountMergeComponent)
                                               : *m_monsterMergeComponent;
}

// The root is made on first need, and again on the first need after Release.
Ptr<Transform> CMergeRessSys::GetRootTransform() {
  if (!m_root) m_root = SceneObject::createAsleep("Merged Resources");
  return m_root->transform();
}

// ---- Keys and paths

std::string CMergeRessSys::GetMergeMonsterKey(const List<std::string>& pathArray) {
  // The names are joined in the order given, so the same parts in another order make another key.
  std::vector<std::string> names;
  for (const std::string& path : pathArray) names.push_back(BrelmTools::GetFieldName(path));
  return joinText(names, "_");
}

std::string CMergeRessSys::GetMergeMountKey(const std::string& mainSkinColor, const List<std::string>& parts) {
  // The colour and the parts are joined with underscores and then hashed: "red" with the parts "a"
  // and "b" gives "Mount_" and the hash of "red_a_b". Order counts here too.
  std::string text = mainSkinColor;
  for (const std::string& part : parts) text += "_" + part;
  return concat("Mount_", StringHash(text));
}

std::string CMergeRessSys::GetMergedMonsterResPath(const std::string& modelPath, const std::string& skin,
                                                   int weaponId) {
  // Skin and weapon share one hash: skin "s" and weapon 12 are hashed as "s_12". The sign is
  // dropped when the name is put together, so that no minus gets into the path.
  const int64_t look = nameHash(concat(skin, "_", weaponId));
  return concat(ResourcePathConst::MERGED_ENEMY_MONSTER_PATH,
                replaceText(modelPath, ResourcePathConst::MERGE_MESH_PATH, ""), "_", std::abs(look));
}

std::string CMergeRessSys::GetMergedMonsterResPath(const ResMonsterModelResources& model, int weaponId) {
  return GetMergedMonsterResPath(model.modelPath.str(), model.skin.str(), weaponId);
}

std::string CMergeRessSys::GetMergedMonsterResPathWithQualitySuffix(const std::string& modelPath,
                                                                    const std::string& skin, int weaponId,
                                                                    QualityLevel level) {
  return concat(GetMergedMonsterResPath(modelPath, skin, weaponId), QualitySys::GetQualitySuffix(level),
                ResourcePathConst::FILE_SUFFIX_PREFAB);
}

std::string CMergeRessSys::GetLoadTexturePath(const std::string& path) {
  return PathUtils::GetHotUpdateStreamingAssetsResPath(PathUtils::MergeTextureFolder + path);
}

// ---- Merging

bool CMergeRessSys::CreateMergeInstanceForMonster(const ResourceLoadedSuccessCallbackWithParam& callback,
                                                  const Ptr<Object>& param, const std::string& ressPath,
                                                  JobPriority priority, const List<std::string>& pathArray,
                                                  const ResourceLoadedFailCallbackWithParam& fail) {
  return m_monsterMergeComponent->CreateMergeInstance({callback, param, fail}, ressPath, priority, pathArray);
}

bool CMergeRessSys::CreateMergeInstanceForMount(const ResourceLoadedSuccessCallbackWithParam& callback,
                                                const Ptr<Object>& param, const std::string& ressPath,
                                                JobPriority priority, const List<std::string>& pathArray,
                                                const List<std::string>& materialArray,
                                                const ResourceLoadedFailCallbackWithParam& fail) {
  return m_mountMergeComponent->CreateMergeInstance({callback, param, fail}, ressPath, priority, pathArray,
                                                    materialArray);
}

CMergeData CMergeRessSys::GenerateCMergeData(const Ptr<SceneObject>& gb, const std::string& modelName,
                                             const std::string& matName) const {
  // Points into the list itself, so it is used up within this call and not kept.
  const Json* textures = m_textureInfoJson.find(modelName);
  if (!textures) {
    Log::error("===> 严查: NO SUCH KEY:" + modelName);
    // The fallback may be absent as well. Then the pointer stays null, and without a material's
    // entry the part ends up with no textures.
    textures = m_textureInfoJson.find(kFallbackModel);
  }
  CMergeData data{gb};
  // Both lists grow together, so the file at an index belongs to the shader property at the same
  // index. BeginMerge relies on this when it fills its slots.
  for (const auto& [textureName, property] : GetTextureInfoData(textures, matName)) {
    data.m_textureLs.add(textureName);
    data.m_shaderPPLs.add(property);
  }
  return data;
}

List<CMergeRessSys::TextureInfo> CMergeRessSys::GetTextureInfoData(const Json* textures,
                                                                   const std::string& matName) const {
  // A material's entry replaces the model's altogether; the two are not mixed. When the material
  // is not in the list, the error is logged and the model's own textures serve.
  if (!matName.empty()) {
    const Json* ofMaterial = m_textureInfoJson.find(matName);
    if (!ofMaterial) Log::error("===> 严查: NO SUCH MAT KEY = " + matName);
    if (ofMaterial) textures = ofMaterial;
  }
  List<TextureInfo> infos;
  if (!textures || !textures->isList()) return infos;
  for (const Json& texture : textures->items())
    infos.add({JsonMgr::GetStrValue(texture, "textureName"), JsonMgr::GetStrValue(texture, "property")});
  return infos;
}

// ---- Letting go

void CMergeRessSys::UnloadMergeRess(const std::string& key, const Ptr<SceneObject>& prefab, EnumMergeType mergeType,
                                    bool changeScene) {
  // The order matters: UnloadMergeRes destroys the atlases, and the material must no longer point
  // at them by then.
  RemoveMergeRessTextureFromMaterial(prefab, mergeType);
  ComponentOf(mergeType).UnloadMergeRes(key, changeScene);
}

void CMergeRessSys::RemoveMergeRessTextureFromMaterial(const Ptr<SceneObject>& gb, EnumMergeType mergeType) {
  // A model without this node, or without a renderer on it, is passed over silently.
  const Ptr<Transform> node = gb ? gb->transform()->find("MeshRenderer") : nullptr;
  const Ptr<Renderer> renderer = node ? node->object()->component<Renderer>() : nullptr;
  // Its own: the shared one still serves the other instances.
  const Ptr<Material> material = renderer ? renderer->material() : nullptr;
  if (!material) return;
  if (mergeType == EnumMergeType::EMT_Monster) {
    // A property that a merge fills but that is not named here would keep pointing at a destroyed
    // atlas, so these names must keep step with the texture list.
    for (const char* property : {"_MainTex", "_NormMap"}) material->setTexture(property, nullptr);
  } else if (mergeType == EnumMergeType::EMT_Mount) {
    for (const char* property : {"_MainTex1", "_AddDiffuse", "_MaskTex11"}) material->setTexture(property, nullptr);
    material->disableKeyword(ShaderKeywords::MountVenis_On);
  }
}

void CMergeRessSys::RemoveMergeRessTextureFromMaterial(const Ptr<InstanceObject>& instance, EnumMergeType mergeType) {
  // The textures leave the material first and the coat's count goes after, since giving back the
  // last count unloads the coat.
  RemoveMergeRessTextureFromMaterial(instance->m_GameObject, mergeType);
  if (mergeType == EnumMergeType::EMT_Mount) RemoveMountPatternCount(instance);
}

// ---- Coats

void CMergeRessSys::AddMountPatternCount(const Ptr<InstanceObject>& instance, const std::string& path) {
  // An instance holds one count for the coat it wears, so putting the same coat on again must not
  // add a second.
  if (path == instance->m_mountPattern) return;
  m_mountMergeComponent->AddOrgResReferenceCount(path);
  // The instance takes the new path in the same step in which the old one is given back. If two
  // mounts wear a coat, its count is 2; when one changes, 1 is left and the texture stays, and
  // when the other changes too, it is unloaded.
  m_mountMergeComponent->SubOrgResReferenceCount(std::exchange(instance->m_mountPattern, path), false);
}

void CMergeRessSys::RemoveMountPatternCount(const Ptr<InstanceObject>& instance) {
  // The instance forgets its coat at once, so a second call does not give back the same count
  // twice.
  m_mountMergeComponent->SubOrgResReferenceCount(std::exchange(instance->m_mountPattern, ""), false);
}

}  // namespace brelm
