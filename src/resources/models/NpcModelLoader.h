#pragma once
#include "resources/models/ModelWeaponLoader.h"

namespace brelm_resource {
struct ResMonsterModelResources;
}

namespace brelm {

/// For monsters and NPCs. Foot soldiers come merged: body, weapon and skin are one mesh.
class NpcModelLoader : public ModelWeaponLoader {
 public:
  using ModelWeaponLoader::ModelWeaponLoader;

  /// As the id of a model: there is no monster, and the row of a scene's NPC names the model.
  static constexpr uint32_t kSceneDataModel = INT32_MAX;
  /// None when a row is missing.
  static Ptr<brelm_resource::ResMonsterModelResources> GetModelRow(uint32_t monsterId);
  /// The plain template without its suffix; empty when a row is missing. `param` is the SceneTableData, or a
  /// CreateMonsterParam that has it.
  static std::string GetSourcePath(uint32_t id, const Ptr<Object>& param);

  Ptr<SceneActorPrefabInfo> GetSceneActorPrefabInfo(uint32_t id, const Ptr<Object>& param, bool needCheckQualtiySet,
                                                    bool isHero) override;
  Ptr<SceneActorPrefabInfo> GetNpcActorPrefabInfo(uint32_t id, const Ptr<Object>& param) {
    return GetSceneActorPrefabInfo(id, param, true, false);
  }
  Ptr<SceneActorPrefabInfo> GetCurrentSceneActorPrefabInfoInQualtiySet() override;
  /// It is of the common sort, and the device only middling.
  bool NeedDemoteQualityLevel() const;

 private:
  Param CreateActorInstanceCallbackParam() override;
  void LoadModelHandle(bool isDynamic, const Param& actorParam) override;
  bool PrefetchResourceHandle(const std::string& resPath) override;
  List<std::string> GetMergeParts(const std::string& modelPath) const;
  void PrefetchUnarmedCtrl(const MonsterData& monster);
};

}  // namespace brelm
