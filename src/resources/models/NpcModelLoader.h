#pragma once
#include "resources/models/ModelWeaponLoader.h"

namespace brelm {

/// For monsters and NPCs. Foot soldiers come merged: body, weapon and skin are one mesh.
class NpcModelLoader : public ModelWeaponLoader {
 public:
  using ModelWeaponLoader::ModelWeaponLoader;

  /// As the id of a model: there is no monster, and `param`, the row of a scene's object, names it.
  static constexpr uint32_t kSceneDataModel = INT32_MAX;
  /// The plain template of a monster or of such a row, without its suffix. Empty when a row is missing.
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
