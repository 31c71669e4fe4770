#pragma once
#include "resources/models/BaseModelLoader.h"

namespace brelm {

/// For what falls to the ground: the plain model of a monster, without controller or weapons.
class DropModelLoader : public BaseModelLoader {
 public:
  using BaseModelLoader::BaseModelLoader;

  /// Asked as NpcModelLoader is.
  Ptr<SceneActorPrefabInfo> GetSceneActorPrefabInfo(uint32_t id, const Ptr<Object>& param, bool needCheckQualtiySet,
                                                    bool isHero) override;
  Ptr<SceneActorPrefabInfo> GetNpcActorPrefabInfo(uint32_t id, const Ptr<Object>& param) {
    return GetSceneActorPrefabInfo(id, param, true, false);
  }
  Ptr<SceneActorPrefabInfo> GetCurrentSceneActorPrefabInfoInQualtiySet() override;

 private:
  Param CreateActorInstanceCallbackParam() override;
};

}  // namespace brelm
