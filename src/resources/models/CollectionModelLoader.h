#pragma once
#include "resources/models/BaseModelLoader.h"

namespace brelm {

class CollectionData;

/// For what grows and is gathered: it has a model for each stage of its growth, and one for when it is ripe.
class CollectionModelLoader : public BaseModelLoader {
 public:
  using BaseModelLoader::BaseModelLoader;

  /// From a CreateCollectionParam.
  Ptr<SceneActorPrefabInfo> GetSceneActorPrefabInfo(uint32_t id, const Ptr<Object>& param, bool needCheckQualtiySet,
                                                    bool isHero) override;
  Ptr<SceneActorPrefabInfo> GetCollectionActorPrefabInfo(uint32_t id, const Ptr<Object>& param) {
    return GetSceneActorPrefabInfo(id, param, true, false);
  }
  Ptr<SceneActorPrefabInfo> GetCurrentSceneActorPrefabInfo() { return GetCurrentSceneActorPrefabInfoInQualtiySet(); }

  /// It has grown into another stage than the one whose template was asked for last.
  bool CheckNeedChangeModel(const Ptr<CollectionData>& collection) const {
    return CaculateResourcePath(collection) != m_lastPath;
  }
  static std::string CaculateResourcePath(const Ptr<CollectionData>& collection);

 private:
  Param CreateActorInstanceCallbackParam() override;

  std::string m_lastPath;
};

}  // namespace brelm
