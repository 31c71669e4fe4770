#pragma once
#include "resources/models/ModelCtrlLoader.h"

namespace brelm {

/// For effects that take part in a fight. Many have no animator.
class EffectModelLoader : public ModelCtrlLoader {
 public:
  using ModelCtrlLoader::ModelCtrlLoader;

  Ptr<SceneActorPrefabInfo> GetSceneActorPrefabInfo(uint32_t id, const Ptr<Object>& param, bool needCheckQualtiySet,
                                                    bool isHero) override;
  Ptr<SceneActorPrefabInfo> GetEffectActorPrefabInfo(uint32_t id, const Ptr<Object>& param) {
    return GetSceneActorPrefabInfo(id, param, true, false);
  }

 private:
  Param CreateActorInstanceCallbackParam() override;
  bool TakesCtrl(InstanceObject& model) const override;
};

}  // namespace brelm
