#pragma once
#include <array>

#include "core/systems/TCoreSystem.h"
#include "engine/data/Json.h"
#include "resources/ResourceTypes.h"

namespace engine {
class SceneObject;
class Transform;
}  // namespace engine

namespace brelm_resource {
struct ResMonsterModelResources;
}

namespace brelm {

class MergeBaseComponent;
class MonsterMergeComponent;
class MountMergeComponent;
enum class QualityLevel : int32_t;

/// What one part brings to a merge: for each texture of its material the file and the shader's name for it.
struct CMergeData {
  Ptr<SceneObject> m_gb;
  List<std::string> m_textureLs, m_shaderPPLs;
};

/// Makes one model of several parts while the game runs, so that it is drawn in one call: a soldier of body and weapon,
/// a horse of body, harness and mane. The result is a template like any other, kept under a key.
class CMergeRessSys : public TCoreSystem<CMergeRessSys> {
 public:
  // ---- Keys and paths

  static std::string GetMergeMonsterKey(const List<std::string>& pathArray);
  static std::string GetMergeMountKey(const std::string& mainSkinColor, const List<std::string>& parts);
  /// Of a monster that was merged before the game was shipped, without its suffix.
  static std::string GetMergedMonsterResPath(const std::string& modelPath, const std::string& skin, int weaponId);
  static std::string GetMergedMonsterResPath(const brelm_resource::ResMonsterModelResources& model, int weaponId);
  static std::string GetMergedMonsterResPathWithQualitySuffix(const std::string& modelPath, const std::string& skin,
                                                              int weaponId, QualityLevel level);

  // ---- Merging, for the pool of instances

  /// Tell whether a merge was begun; a request for a key that is being merged waits with the first.
  bool CreateMergeInstanceForMonster(const ResourceLoadedSuccessCallbackWithParam& callback, const Ptr<Object>& param,
                                     const std::string& ressPath, JobPriority priority,
                                     const List<std::string>& pathArray,
                                     const ResourceLoadedFailCallbackWithParam& fail = nullptr);
  bool CreateMergeInstanceForMount(const ResourceLoadedSuccessCallbackWithParam& callback, const Ptr<Object>& param,
                                   const std::string& ressPath, JobPriority priority,
                                   const List<std::string>& pathArray, const List<std::string>& materialArray,
                                   const ResourceLoadedFailCallbackWithParam& fail = nullptr);
  /// The template of the key goes: its atlases end, and so do its parts unless another needs them or the scene changes.
  void UnloadMergeRess(const std::string& key, const Ptr<SceneObject>& prefab, EnumMergeType mergeType,
                       bool changeScene);
  /// A merged template, or a merge that is under way, needs the part.
  static bool IsPartOfMerge(const std::string& path);
  /// Ends the merges that are under way, with whose requests a change of scenes has done away.
  void DropJobs();
  static void RemoveMergeRessTextureFromMaterial(const Ptr<SceneObject>& gb, EnumMergeType mergeType);
  void RemoveMergeRessTextureFromMaterial(const Ptr<InstanceObject>& instance, EnumMergeType mergeType);

  // ---- The coat of a mount: its texture stays as long as an instance wears it

  void AddMountPatternCount(const Ptr<InstanceObject>& instance, const std::string& path);
  void RemoveMountPatternCount(const Ptr<InstanceObject>& instance);

  // ---- For the merge components

  /// The textures of a model or, when a material is named, of that. What the list of textures lacks is logged.
  CMergeData GenerateCMergeData(const Ptr<SceneObject>& gb, const std::string& modelName,
                                const std::string& matName) const;
  struct TextureInfo {
    std::string textureName, property;
  };
  /// What a model's entry in that list says, or the material's.
  List<TextureInfo> GetTextureInfoData(const Json* textures, const std::string& matName) const;
  /// The address of a texture file: an update's if there is one.
  static std::string GetLoadTexturePath(const std::string& path);
  /// Merged templates lie below it.
  Ptr<Transform> GetRootTransform();

  void Init() override;
  void Release() override;

 private:
  /// Reads which textures models and materials have.
  void InitConfig();
  MergeBaseComponent& ComponentOf(EnumMergeType mergeType) const;
  /// Either may be missing.
  std::array<MergeBaseComponent*, 2> Components() const;

  Ptr<MonsterMergeComponent> m_monsterMergeComponent;
  Ptr<MountMergeComponent> m_mountMergeComponent;
  Ptr<SceneObject> m_root;
  Json m_textureInfoJson;
};

}  // namespace brelm
