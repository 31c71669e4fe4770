/*
 * Finds an effect's model through the monster tables, but under the effect folder, and builds the
 * actor with EffectBuilder. It inherits the controller step of ModelCtrlLoader and passes through
 * it empty-handed when the model has no animator.
 */
#include "resources/models/EffectModelLoader.h"

#include "actors/creation/ActorBuilders.h"
#include "actors/presentation/model/ActorInstanceCallbackParam.h"
#include "resources/ResourcePathConst.h"
#include "resources/models/NpcModelLoader.h"
#include "resources/models/SceneActorPrefabInfoMgr.h"
#include "schema/tables/monsters.h"
#include "view/quality/QualitySys.h"

namespace brelm {

Ptr<SceneActorPrefabInfo> EffectModelLoader::GetSceneActorPrefabInfo(uint32_t id, const Ptr<Object>&,
                                                                     bool needCheckQualtiySet, bool) {
  if (IsAskedAgain(id, needCheckQualtiySet)) return m_lastPrefab;
  const Ptr<ResMonsterModelResources> model = NpcModelLoader::GetModelRow(id);
  // An id without a monster or model row gives an empty path, which is still handed on and
  // remembered.
  const std::string path = model ? ResourcePathConst::ENEMY_EFFET_PATH + model->modelPath.str() : "";
  return m_lastPrefab = SceneActorPrefabInfoMgr::Instance()->GetSceneActorPrefabInfo(path, QualityType::PlayerQuality,
                                                                                     needCheckQualtiySet, false, false);
}

BaseModelLoader::Param EffectModelLoader::CreateActorInstanceCallbackParam() {
  const Param param = ModelCtrlLoader::CreateActorInstanceCallbackParam();
  param->m_ActorBuilder = EffectBuilder::GetInstance();
  return param;
}

// A false answer makes the controller path empty, so the chain goes on at once without a request.
bool EffectModelLoader::TakesCtrl(InstanceObject& model) const { return model.GetAnimator() != nullptr; }

}  // namespace brelm
