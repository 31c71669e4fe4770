/*
 * Works out which model something gatherable shows at the present moment and fetches the template
 * for it. The path comes from the table row and the time left until it is ripe, so the same id can
 * lead to different templates as time passes. Therefore the last path is kept beside the last
 * template, and both must match before the template is given out again. CheckNeedChangeModel
 * compares against that same stored path.
 */
#include "resources/models/CollectionModelLoader.h"

#include "actors/creation/ActorBuilders.h"
#include "actors/creation/CreateActorParam.h"
#include "actors/data/CollectionData.h"
#include "actors/kinds/CollectionActor.h"
#include "actors/presentation/model/ActorInstanceCallbackParam.h"
#include "core/time/TimerSys.h"
#include "resources/ResourcePathConst.h"
#include "resources/models/SceneActorPrefabInfoMgr.h"
#include "schema/tables/items.h"
#include "view/quality/QualitySys.h"

namespace brelm {

std::string CollectionModelLoader::CaculateResourcePath(const Ptr<CollectionData>& collection) {
  if (!collection || !collection->m_collectionTable) return "";
  const ResCollectionItem& row = *collection->m_collectionTable;
  // Zero or less means that the moment of ripeness has come. That case, and a row without growth
  // models, gives the ripe model.
  const int remaining = collection->m_gatherTime - TimerSys::Instance()->GetCurrentDateTime();
  const int stages = row.growModel.count();
  if (remaining < 1 || stages == 0) return ResourcePathConst::ENEMY_MONSTER_PATH + row.canCollectModel.str();

  // With time 100, remaining 30 and 4 stages, grown is 0.7 and the stage is 2. More time left than
  // the whole growth would give a negative share, so it is raised to 0.
  const float grown =
      row.time > 0 ? std::max(static_cast<float>(row.time - remaining) / static_cast<float>(row.time), 0.0f) : 1;
  // A row without a growth time has grown = 1, which would index one past the end; the minimum
  // keeps it at the last stage.
  const int stage = std::min(static_cast<int>(grown * static_cast<float>(stages)), stages - 1);
  return concat(ResourcePathConst::ENEMY_MONSTER_PATH, std::string_view(row.growModel[stage]));
}

Ptr<SceneActorPrefabInfo> CollectionModelLoader::GetSceneActorPrefabInfo(uint32_t id, const Ptr<Object>& param,
                                                                         bool needCheckQualtiySet, bool) {
  const Ptr<CreateCollectionParam> created = as<CreateCollectionParam>(param);
  auto& actor = dynamic_cast<CollectionActor&>(*m_actor);
  const std::string path =
      CaculateResourcePath(actor.RefreshCollecttionData(static_cast<int>(id), created && created->m_isPvp));
  // The new path is stored before the early return, so CheckNeedChangeModel compares with the
  // latest request whichever way this ends.
  const bool isSameStage = std::exchange(m_lastPath, path) == path;
  if (IsAskedAgain(id, needCheckQualtiySet) && isSameStage) return m_lastPrefab;
  return m_lastPrefab = SceneActorPrefabInfoMgr::Instance()->GetSceneActorPrefabInfo(path, QualityType::PlayerQuality,
                                                                                     needCheckQualtiySet, false, false);
}

BaseModelLoader::Param CollectionModelLoader::CreateActorInstanceCallbackParam() {
  const Param param = BaseModelLoader::CreateActorInstanceCallbackParam();
  param->m_ActorBuilder = CollectionBuilder::GetInstance();
  return param;
}

}  // namespace brelm
