/*
 * Keeps the data of the current map and answers questions about it. SetCurrentReqMap stores the
 * map and draws its random bosses; InitReqMapItem then loads the ground, sorts the points by kind,
 * passes them to scene components and builds an empty actor tree. Point and actor queries read
 * what that second step built. The list of updated components and the index from NPCs to scenes
 * live apart from this: neither is rebuilt when the map changes.
 */
#include "map/MapDatas.h"

#include "actors/data/MonsterTypeEnum.h"
#include "battle/city/SceneSyncComponent.h"
#include "battle/flow/SceneBaseMonsterComponent.h"
#include "battle/flow/SceneBattleGuideComponent.h"
#include "battle/flow/SceneBattlePvPComponent.h"
#include "battle/flow/SceneCardCompeteComponent.h"
#include "battle/flow/SceneGuildBossBattleComponent.h"
#include "battle/flow/SceneMultiPlayerComponent.h"
#include "battle/flow/SceneSinglePlayerComponent.h"
#include "battle/flow/SceneTimeCountDownComponent.h"
#include "battle/triggers/SceneTriggerComponent.h"
#include "core/logging/FileLog.h"
#include "core/states/GameStateMgr.h"
#include "core/time/LockStep.h"
#include "engine/base/Random.h"
#include "engine/base/TypeRegistry.h"
#include "lua/CacheLuaVariable.h"
#include "lua/calls/MapCalls.h"
#include "map/MapPoint.h"
#include "map/PointTypeAttribute.h"
#include "map/collision/BoundsQuadTree.h"
#include "map/collision/MapHeightDataUtil.h"
#include "map/paths/SceneNavComponent.h"
#include "map/props/ScenePropComponent.h"
#include "map/props/climbing/SceneClimbComponent.h"
#include "map/props/climbing/SceneJumpComponent.h"
#include "math/random/RandomMgr.h"
#include "net/lockstep/LockStepManager.h"
#include "schema/tables/battle_modes.h"
#include "schema/tables/monsters.h"
#include "schema/tables/npcs.h"
#include "tables/GenericTableHelper.h"
#include "tables/TableHelper.h"
#include "tables/TableLoader.h"

namespace brelm {

namespace {

/// The one scene whose ground depends on the map that is played in it.
constexpr char HUANGJIAN03[] = "SceneHuangJinJunZhiLuan_03";
constexpr VInt kSmallestTreeNode = 2, kTreeLooseness = 1;

/// For the map that is about to load: `LockStep::IsOn()` still speaks of the one before.
bool isSharedBattleNext() { return LockStep::Current().stage == ENLockStepStage::LoadScene; }

// Follows a chain of table rows from the point's monster to a list of bosses and overwrites the
// point's ID with one of them. A missing row at any step leaves the point as it was. The draw is
// written into the map object itself, so a later pass over the same map starts from the drawn
// boss.
void drawRandomBoss(ReqMapItem& point) {
  const auto monster = TableHelper::GetResMonster(point.m_id);
  if (!monster) return;
  const auto model = GenericTableHelper<ResMonsterModelResources, ResMonsterModelResourcesList>::GetTableItem(
      monster->monsterModelResourcesID);
  if (!model || static_cast<MonsterTypeEnum>(model->type) != MonsterTypeEnum::RandomMonster) return;
  const auto output =
      GenericTableHelper<ResMonsterOutput, ResMonsterOutputList>::GetTableItem(monster->monsterOutputID);
  // A missing output row yields a null list here, so the next check covers both cases.
  const auto bosses = output ? TableLoader::Instance()->GetEntry<ResBOSSrandomList>(output->randomId) : nullptr;
  if (!bosses || bosses->BOSSID.empty()) return;
  // At least 1 after the check above, so the remainder below is defined. In a shared battle the
  // index comes from the common seed: a seed of 17 with 5 bosses gives index 2 on every client.
  // Otherwise each client draws for itself.
  const int count = bosses->BOSSID.count();
  point.m_id =
      bosses->BOSSID[isSharedBattleNext() ? RandomMgr::Instance()->GetRandomSeed() % count : Random::range(0, count)];
}

// Searches in list order, so with duplicate IDs the first point wins. The entries must not be
// null.
Ptr<ReqMapItem> pointWithID(const MapDatas::Points& points, int id) {
  const auto found = std::ranges::find(points, id, [](const auto& point) { return point->m_id; });
  return found == points.end() ? nullptr : *found;
}

template <class T>
Ptr<T> newSceneComponent(bool needInit) {
  // The new component is returned and not put into m_sceneComponets here; regular updates need
  // AddUpdateSceneComponent.
  const Ptr<T> component = make<T>();
  // The mark is checked as well as the request, so that a component which already counts as
  // initialised is not set up twice.
  if (needInit && !component->m_hasInit()) component->Init();
  return component;
}

}  // namespace

// Both are defined here because the header only declares BoundsQuadTree, and the unique_ptr to it
// needs the complete type to destroy it.
MapDatas::MapDatas() = default;
MapDatas::~MapDatas() = default;

// ---- Life

void MapDatas::Init() {
  // Runs at the time the height data asks, so the answer follows the point lists then in place.
  // Without a birth point it is zero.
  MapHeightDataUtil::Instance()->m_getPlayerBornPos = weakly(this, &MapDatas::GetPlayBornPos);
  for (const auto& npc : TableLoader::Instance()->GetTable<ResNPCList>()) {
    if (!npc->sceneID.empty()) m_npcSceneDic.add(npc->ID, GetNpcSceneIDList(npc));
  }
  // The index holds plain numbers copied out of the rows, so the table is no longer needed for the
  // NPC queries.
  TableLoader::Instance()->UnloadTable<ResNPCList>();
}

void MapDatas::Update() {
  for (const auto& component : walk(m_sceneComponets)) component->Update();
}

void MapDatas::Reset() {
  // Only the triggers restart. Points, actors and updated components stay as they are.
  if (const auto triggers = CacheLuaVariable::Shared().m_triggerComponent) triggers->Reset();
}

void MapDatas::LeaveScene() {
  // The tree is emptied but kept: it hands out raw actor pointers, and queries after this must not
  // return actors of the scene that was left.
  if (m_actorTree) m_actorTree->Clear();
}

// ---- The map and its points

void MapDatas::SetCurrentReqMap(const Ptr<ReqMap>& map, const std::string& configName) {
  FileLog::Push("SetCurrentReqMap:", configName);
  // From here until InitReqMapItem has run, GetCurrentReqMap gives the new map while the point
  // lists and the actor tree are still those of the previous one.
  m_currentReqMap = map;
  m_mapConfigName = configName;
  // Null is accepted and leaves no current map. InitReqMapItem must not follow in that state,
  // since it reads the map without checking.
  if (!map) return;
  // Every client meets the same bosses, whatever it has drawn since it entered.
  if (isSharedBattleNext()) RandomMgr::Instance()->SetRandomSeed(RandomMgr::Instance()->m_orgSeed);
  // Has to come after the seed is restored, as the draws use it. The sorted lists later share
  // these same point objects and so carry the drawn IDs.
  for (const auto& point : map->m_mapItemList) drawRandomBoss(*point);
}

void MapDatas::InitReqMapItem() {
  // First what may fail: the map before then stays whole.
  const auto& ground = MapHeightDataUtil::Instance();
  ground->Init(HeightFileName());

  ClearAllDicOrList();
  for (const auto& point : walk(m_currentReqMap->m_mapItemList)) {
    // The component gets the point before it enters the table below. One that asks for the list of
    // that kind from within AddData finds only the points before this one.
    HandleSceneComponent(point);
    m_reqMapItemDic[typeOf(*point)].add(point);
  }

  // Size and centre are chosen together: ground without a size gets the default size around the
  // origin. This must follow the ground's Init. The new tree starts empty, so actors appear in
  // queries only after their next UpdateMapActor.
  const bool hasSize = ground->GetWolrdSize() > 0;
  m_actorTree = std::make_unique<BoundsQuadTree>(
      hasSize ? ground->GetWolrdSize() : VInt(MapHeightDataUtil::m_defaultSceneSize),
      hasSize ? ground->GetWorldCenter() : VInt2::zero, kSmallestTreeNode, kTreeLooseness);
}

std::string MapDatas::HeightFileName() const {
  std::string name;
  GameStateMgr::CheckSplitFile(*m_currentReqMap, name);
  // This scene has different ground for each map, told apart by the last character of the config
  // name. With a config name ending in 2 the result is "SceneHuangJinJunZhiLuan_032".
  if (name == HUANGJIAN03 && !m_mapConfigName.empty()) name += m_mapConfigName.back();
  return name;
}

// Destroys the lists themselves, so pointers that GetMapItemListOfType gave out earlier are
// invalid afterwards.
void MapDatas::ClearAllDicOrList() {
  m_reqMapItemDic.clear();
  m_miniMapPoints.clear();
  ClearSceneDoorList();
}

// Door and minimap points are kept in lists here for the lookups by ID, and may still go to a
// component as well. A kind without an attribute or registered class ends early.
void MapDatas::HandleSceneComponent(const Ptr<ReqMapItem>& item) {
  const PointType type = typeOf(*item);
  if (type == PointType::PT_DoorState) AddDoorState(item);
  if (type == PointType::PT_MiniMapPoint) AddData(item);
  const auto* taker = EnumHelp::GetAttributeOfType<PointTypeAttribute>(type);
  const TypeInfo* takerClass = taker ? TypeRegistry::find(taker->m_typeStr) : nullptr;
  if (!takerClass) return;
  // Scripts hold the components, so they are asked for the one of this class. If they have none
  // yet, the point is skipped here and not handed over later, though the caller still files it by
  // kind.
  if (const auto component = CSCallLua::GetSceneComponent(toValue(takerClass).object())) component->AddData(item);
}

void MapDatas::AddDoorState(const Ptr<ReqMapItem>& item) {
  if (item) m_senceDoorState.add(item);
}

Ptr<ReqMapItem> MapDatas::GetFirstMapItemOfType(PointType type) const {
  // A list is created only when its first point is added, so one that exists is never empty and
  // front is valid.
  const Points* points = GetMapItemListOfType(type);
  return points ? points->front() : nullptr;
}

Vector3 MapDatas::GetPlayBornPos() const {
  const auto point = GetFirstMapItemOfType(PointType::PT_Player);
  return point ? vectorOf(point->m_position) : Vector3::zero;
}

Ptr<ReqMapItem> MapDatas::GetMiniPointByID(int id) const { return pointWithID(m_miniMapPoints, id); }
Ptr<ReqMapItem> MapDatas::GetDoorStateByID(int id) const { return pointWithID(m_senceDoorState, id); }

// ---- The ground

VInt MapDatas::GetMapHeight(const VInt3& pos) { return MapHeightDataUtil::Instance()->GetMapHeight(pos); }

bool MapDatas::CheckColliderArea(const VInt3& startPos, const VInt3& endPos) {
  return MapHeightDataUtil::Instance()->CheckColliderArea(startPos, endPos);
}

void MapDatas::UpdateColliderAreaDataByColliders(const List<Ptr<Collider>>& colliders) {
  MapHeightDataUtil::Instance()->UpdateColliderAreaDataByColliders(colliders);
}

void MapDatas::UpdateMapHeightDataByColliders(const List<Ptr<Collider>>& colliders) {
  MapHeightDataUtil::Instance()->UpdateMapHeightDataByColliders(colliders);
}

// ---- Who stands where

void MapDatas::UpdateMapActor(BaseSceneActor* actor, const VRect& bound) {
  // Before the first InitReqMapItem there is no tree and the call is dropped, so an actor must
  // report again once the map is ready.
  if (m_actorTree && actor) m_actorTree->UpdateObj(actor, bound);
}

void MapDatas::RemoveMapActor(BaseSceneActor* actor) {
  if (m_actorTree && actor) m_actorTree->Remove(actor);
}

const MapDatas::Actors& MapDatas::QueryMapActors(const VInt3& pos, VInt radius) {
  // m_nobody is a member so that the returned reference also outlives the call when there is no
  // tree.
  return m_actorTree ? m_actorTree->QueryObjects(pos, radius) : m_nobody;
}

const MapDatas::Actors& MapDatas::QueryMapActors(const VRect& rect) {
  return m_actorTree ? m_actorTree->QueryObjects(rect) : m_nobody;
}

// ---- Scene components

void MapDatas::AddUpdateSceneComponent(const Ptr<BaseSceneComponent>& component) {
  if (!component) return;
  // Removing first keeps a component from being updated twice per frame. One that is added again
  // moves to the end of the order.
  RemoveSceneComponent(component);
  m_sceneComponets.add(component);
}

void MapDatas::RemoveSceneComponent(const Ptr<BaseSceneComponent>& component) { m_sceneComponets.remove(component); }

void MapDatas::ClearBaseSceneComponents() { m_sceneComponets.clear(); }

Ptr<BaseSceneComponent> MapDatas::GetComponentByType(const Ptr<TypeInfo>& type) const {
  for (const auto& component : m_sceneComponets) {
    // Compares the type itself, so a derived class does not match its base. A null type matches
    // nothing.
    if (type && TypeRegistry::of(*component) == type.get()) return component;
  }
  return nullptr;
}

// Scripts bind to concrete members and cannot name the template, hence one function for each class
// from here on.
Ptr<SceneClimbComponent> MapDatas::AddSceneClimbComponent(bool needInit) {
  return newSceneComponent<SceneClimbComponent>(needInit);
}
Ptr<SceneJumpComponent> MapDatas::AddSceneJumpComponent(bool needInit) {
  return newSceneComponent<SceneJumpComponent>(needInit);
}
Ptr<SceneBaseMonsterComponent> MapDatas::AddSceneBaseMonsterComponent(bool needInit) {
  return newSceneComponent<SceneBaseMonsterComponent>(needInit);
}
Ptr<SceneTriggerComponent> MapDatas::AddSceneTriggerComponent(bool needInit) {
  return newSceneComponent<SceneTriggerComponent>(needInit);
}
Ptr<ScenePropComponent> MapDatas::AddScenePropComponent(bool needInit) {
  return newSceneComponent<ScenePropComponent>(needInit);
}
Ptr<SceneNavComponent> MapDatas::AddSceneNavComponent(bool needInit) {
  return newSceneComponent<SceneNavComponent>(needInit);
}
Ptr<SceneMultiPlayerComponent> MapDatas::AddSceneMultiPlayerComponent(bool needInit) {
  return newSceneComponent<SceneMultiPlayerComponent>(needInit);
}
Ptr<SceneBattlePvPComponent> MapDatas::AddSceneBattlePvPComponent(bool needInit) {
  return newSceneComponent<SceneBattlePvPComponent>(needInit);
}
Ptr<SceneTimeCountDownComponent> MapDatas::AddSceneTimeCountDownComponent(bool needInit) {
  return newSceneComponent<SceneTimeCountDownComponent>(needInit);
}
Ptr<SceneSinglePlayerComponent> MapDatas::AddSceneSinglePlayerComponent(bool needInit) {
  return newSceneComponent<SceneSinglePlayerComponent>(needInit);
}
Ptr<SceneCardCompeteComponent> MapDatas::AddSceneCardCompeteComponent(bool needInit) {
  return newSceneComponent<SceneCardCompeteComponent>(needInit);
}
Ptr<SceneSyncComponent> MapDatas::AddSceneSyncComponent(bool needInit) {
  return newSceneComponent<SceneSyncComponent>(needInit);
}
Ptr<SceneBattleGuideComponent> MapDatas::AddBattleGuideComponent(bool needInit) {
  return newSceneComponent<SceneBattleGuideComponent>(needInit);
}
Ptr<SceneGuildBossBattleComponent> MapDatas::AddSceneGuildBossBattleComponent(bool needInit) {
  return newSceneComponent<SceneGuildBossBattleComponent>(needInit);
}

// ---- Which NPCs live in which scene

List<int> MapDatas::GetNpcSceneIDList(const Ptr<ResNPC>& npc) {
  List<int> ids;
  if (!npc) return ids;
  // Pieces that are not numbers are dropped and duplicates are kept: "101,x,205" gives 101 and
  // 205.
  for (const std::string& piece : splitText(npc->sceneID, ",")) {
    if (int id = 0; parseNumber(piece, id)) ids.add(id);
  }
  return ids;
}

bool MapDatas::NpcIsInSceneID(int sceneID, int npcID) const {
  const List<int>* scenes = m_npcSceneDic.get(npcID);
  // An NPC without a scene entry in its row is not in the index and counts as being in no scene.
  return scenes && scenes->contains(sceneID);
}

List<int> MapDatas::GetSceneNpcID(int sceneID) const {
  List<int> npcs;
  // The index leads from NPC to scenes, so this reverse question walks all of it. The result is a
  // fresh list, empty when nobody lives there.
  for (const auto& [npc, scenes] : m_npcSceneDic) {
    if (scenes.contains(sceneID)) npcs.add(npc);
  }
  return npcs;
}

}  // namespace brelm
