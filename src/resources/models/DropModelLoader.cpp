/*
 * Loads the models of dropped things by borrowing the path lookup of NpcModelLoader while keeping
 * the plain loading chain of BaseModelLoader. No controller or weapon step follows the model, and
 * its quality is not lowered for the monster's rank.
 */
#include "resources/models/DropModelLoader.h"

#include "actors/creation/ActorBuilders.h"
#include "actors/creation/CreateActorParam.h"
#include "actors/presentation/model/ActorInstanceCallbackParam.h"
#include "resources/models/NpcModelLoader.h"
#include "resources/models/SceneActorPrefabInfoMgr.h"
#include "view/quality/QualitySys.h"

namespace brelm {

Ptr<SceneActorPrefabInfo> DropModelLoader::GetSceneActorPrefabInfo(uint32_t id, const Ptr<Object>& param,
                                                                   bool needCheckQualtiySet, bool) {
  if (IsAskedAgain(id, needCheckQualtiySet)) return m_lastPrefab;
  return m_lastPrefab = SceneActorPrefabInfoMgr::Instance()->GetSceneActorPrefabInfo(
             NpcModelLoader::GetSourcePath(id, param), QualityType::PlayerQuality, needCheckQualtiySet, true, false);
}

Ptr<SceneActorPrefabInfo> DropModelLoader::GetCurrentSceneActorPrefabInfoInQualtiySet() {
  // Without a CreateMonsterParam there is nothing from which to ask for the template again, so the
  // caller must accept null.
  return as<CreateMonsterParam>(m_data) ? BaseModelLoader::GetCurrentSceneActorPrefabInfoInQualtiySet() : nullptr;
}

BaseModelLoader::Param DropModelLoader::CreateActorInstanceCallbackParam() {
  const Param param = BaseModelLoader::CreateActorInstanceCallbackParam();
  // The creation data is read without a check, so it has to be set before a load begins.
  param->m_isShow = m_data->m_isShow;
  param->m_ActorBuilder = NPCBuilder::GetInstance();
  return param;
}

}  // namespace brelm
