#include "actors/creation/ActorCreators.h"
#include "actors/creation/CreationSteps.h"
#include "actors/kinds/CollectionActor.h"
#include "schema/tables/items.h"
#include "tables/TableLoader.h"

namespace brelm {

CollectionActor* CollectionCreator::CreateCollection(const Ptr<CreateCollectionParam>& param, bool refreshDisplay) {
  GameActorMgrHelper& helper = *GameActorMgrHelper::Instance();
  if (BaseSceneActor* known = helper.Reinitialize(ActorType::Collection, param))
    return static_cast<CollectionActor*>(known);

  auto* collection = static_cast<CollectionActor*>(helper.FetchFromPool(ActorType::Collection, *param));
  collection->m_uniqueID = param->m_SerialID;
  if (!helper.OnCreate(collection, param)) return nullptr;
  const bool streamsIn = !refreshDisplay && param->m_AsyncLoading && helper.EnableStreamLoading;
  return streamsIn ? collection : showAtOnce(collection);
}

CollectionActor* CollectionCreator::CreateBattleFieldCollection(int collectionID, int seq, const Vector3& position) {
  const auto param = make<CreateCollectionParam>();
  param->m_PrefabID = static_cast<uint32_t>(collectionID);
  param->m_SerialID = seq;
  param->m_name = "testCollection";
  param->m_pointType = PointType::CollectionPoint;
  param->m_position = position;
  param->m_rotation = {0, 0, 1};
  param->m_AsyncLoading = param->m_isPvp = true;
  const auto row = TableLoader::Instance()->GetEntry<ResCollectionItemList>(collectionID);
  if (row && row->modelScale > 0) param->m_scale = Vector3::one * (static_cast<float>(row->modelScale) * 0.001f);
  return CreateCollection(param, false);
}

CollectionActor* GameActorMgrHelper::CreateCollection(const Ptr<CreateCollectionParam>& param, bool refreshDisplay) {
  return CollectionCreator::CreateCollection(param, refreshDisplay);
}

CollectionActor* GameActorMgrHelper::CreateBattleFieldCollection(int monsterId, int seq, const Vector3& position) {
  return CollectionCreator::CreateBattleFieldCollection(monsterId, seq, position);
}

}  // namespace brelm
