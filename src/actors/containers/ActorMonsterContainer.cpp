#include "actors/containers/ActorMonsterContainer.h"

#include "actors/GameActorMgr.h"
#include "actors/SceneActor.h"
#include "actors/data/MonsterData.h"
#include "map/MapTools.h"
#include "schema/enums/PointType.h"

namespace brelm {

// ---- Serial ids

int ActorMonsterContainer::GetSerailID(int monsterId) {
  // A hero who was kept from the last scene may have one.
  do {
    --m_serialID;
  } while (GameActorMgr::Instance()->GetActorByID(m_serialID));
  KeepSerialID(monsterId, m_serialID);
  return m_serialID;
}

void ActorMonsterContainer::KeepSerialID(int monsterId, int64_t serialID) {
  if (monsterId <= 0 || serialID >= 0 || serialID < INT32_MIN) return;
  List<int>& ids = m_mosnterSerialDic[monsterId];
  const auto place = std::ranges::lower_bound(ids, serialID, std::greater());
  if (place == ids.end() || *place != serialID) ids.insert(place, static_cast<int>(serialID));
}

void ActorMonsterContainer::RemoveSerialByID(int monsterId, int64_t serialID) {
  if (List<int>* ids = m_mosnterSerialDic.get(monsterId)) std::erase(*ids, serialID);
}

void ActorMonsterContainer::ClearSerialIDList() {
  for (auto& [monsterId, ids] : m_mosnterSerialDic) ids.clear();
}

// ---- By monster id

void ActorMonsterContainer::AddMonsterActor(SceneActor* actor) {
  const Ptr<MonsterData>& data = actor->GetMonsterData();
  if (!data || GetIndexBySerialID(m_monsterActors[data->m_ID], actor) >= 0) return;
  InsertActorToMonsterActors(data->m_ID, actor);
  if (data->m_type == MonsterTypeEnum::Building) InsertActorToList(m_monsterBuildActors, actor);
}

void ActorMonsterContainer::RemoveMonsterActor(SceneActor* actor) {
  m_monsterBuildActors.remove(actor);
  if (const Ptr<MonsterData>& data = actor->GetMonsterData()) {
    RemoveSerialByID(data->m_ID, actor->m_SerialID);
    RemoveActorFromMonsterActors(data->m_ID, actor);
  }
}

void ActorMonsterContainer::InsertActorToMonsterActors(int monsterId, SceneActor* actor) {
  InsertActorToList(m_monsterActors[monsterId], actor);
}

void ActorMonsterContainer::RemoveActorFromMonsterActors(int monsterId, SceneActor* actor) {
  List<SceneActor*>& actors = m_monsterActors[monsterId];
  const int index = GetIndexBySerialID(actors, actor);
  if (index >= 0) return actors.removeAt(index);
  Log::error(concat(
      "===============>>>>>>>>>        ActorMonsterContainer.RemoveActorFromMonsterActors     monsterId = ", monsterId,
      "    ", actor->GameObjectName(), "     index = ", index, "     listCount = ", actors.count()));
  // A script has given it another id. It must not stay behind under the old one.
  for (auto& [id, others] : m_monsterActors) others.remove(actor);
}

// ---- Bosses

void ActorMonsterContainer::AddBossList(SceneActor* actor) {
  if (actor && actor->pointType() != PointType::PT_BossCome && !m_CurrentBossList.contains(actor))
    m_CurrentBossList.add(actor);
}

SceneActor* ActorMonsterContainer::CurrentTargetBoss() const { return m_currentTargetBoss; }

void ActorMonsterContainer::SetCurrentTargetBoss(SceneActor* boss) {
  m_currentTargetBoss = boss;
  boss ? MapTools::ShowArrowToMonster(boss) : MapTools::DestroyArrow();
}

void ActorMonsterContainer::Clear() { m_serialID = -1; }

void ActorMonsterContainer::Dispose() {
  ClearSerialIDList();
  ClearBossList();
  for (auto& [id, actors] : m_monsterActors) actors.clear();
  m_monsterBuildActors.clear();
}

}  // namespace brelm
