/*
 * Creates monsters, traps and townsfolk from map points, server messages and triggers. These
 * routes prepare MonsterData and a point, real or made up by pointFor, and meet in
 * InitNewMonsterCommom, which fills the creation record and hands it to CreateMonster to reuse or
 * fetch an actor and show it. For map points, InitNewMonster first settles the camp, reports the
 * monster to the fight statistics and sends stones and winds to the effect creator. Creation can
 * end in nullptr at several steps, so callers have to test the result.
 */
#include "actors/LockStepRoles.h"
#include "actors/creation/ActorCreators.h"
#include "actors/creation/CreationSteps.h"
#include "actors/data/MonsterData.h"
#include "actors/kinds/EffectActor.h"
#include "actors/kinds/NPCActor.h"
#include "battle/statistics/FightInfoReportHelper.h"
#include "battle/teams/BattleContextMgr.h"
#include "battle/triggers/SceneTriggerComponent.h"
#include "core/settings/Constants.h"
#include "core/time/LockStep.h"
#include "map/MapDatas.h"
#include "map/props/ScenePropComponent.h"
#include "map/props/SceneTableData.h"
#include "schema/enums/CardTeamType.h"
#include "schema/tables/cards.h"
#include "schema/tables/npcs.h"
#include "schema/wire/main_city.h"
#include "schema/wire/roles.h"
#include "schema/wire/shared_cards.h"
#include "sdk/account/CAccMgr.h"
#include "tables/TableLoader.h"

namespace brelm {
namespace {

// The others must have exactly the type of the value, so no enum is compared with a number by
// mistake. With no others the answer is false.
template <class T>
bool isOneOf(T value, std::same_as<T> auto... others) {
  return ((value == others) || ...);
}

CampType campOfSide(bool isEnemy) { return isEnemy ? CampType::RedCamp : CampType::GreenCamp; }

// The first matching rule wins: a boss's entrance, then the camp written at the point, then the
// item type, then the team. If the local player's camp is 2, a point of camp 1 gives RedCamp and
// one of camp 2 GreenCamp. A point with camp 0 falls through to the later rules.
CampType campAtPoint(const ReqMapItem& item, const MonsterData& data) {
  if (typeOf(item) == PointType::PT_BossCome) return CampType::WhiteCamp;
  // Where the players of a shared battle are one team, their camps mean nothing, and may differ.
  if (item.m_camp >= 1 && (!LockStep::IsOn() || LockStepRoles::AreCampsRelative()))
    return campOfSide(item.m_camp != static_cast<int>(CAccMgr::Instance()->Camp));
  if (data.m_type == MonsterTypeEnum::Item) return CampType::BlackCamp;
  // A PT_NPC point is no enemy whatever its team; elsewhere team 1 alone is friendly.
  const bool isEnemy = typeOf(item) != PointType::PT_NPC && data.m_team != 1;
  // Where players fight each other, "our" enemy would be somebody else's on every client: he is everybody's.
  if (LockStepRoles::AreCampsRelative()) return isEnemy ? CampType::DragonCamp : CampType::WhiteCamp;
  return campOfSide(isEnemy);
}

// A PT_Monster point is counted in any camp, but the health of green monsters is left out of the
// totals. A quality equal to BOSS_MIN_QUALITY already counts as a boss.
void reportMonster(const ReqMapItem& item, const MonsterData& data, CampType camp) {
  FightInfoReportHelper& report = *FightInfoReportHelper::Instance();
  if (typeOf(item) == PointType::PT_Monster) report.AddReportDataValue(FightInfoKey::MonsterCount, 1);
  // The copy that waits for a boss's entrance has brought his health already.
  const auto& triggers = CacheLuaVariable::Shared().m_triggerComponent;
  const bool isKnown = typeOf(item) == PointType::PT_Monster && triggers && triggers->m_bosslist.contains(item.m_id);
  if (camp == CampType::GreenCamp || isKnown) return;
  const bool isBoss = data.m_quality >= Constants::BOSS_MIN_QUALITY;
  report.AddReportDataValue(isBoss ? FightInfoKey::BOSSInitHPTotal : FightInfoKey::MonsterInitHPTotal,
                            data.m_currentHP());
}

/// For a monster that no point of the map has placed.
Ptr<ReqMapItem> pointFor(int monsterId, const Vector3& position, PointType type = PointType::PT_Monster) {
  const auto item = make<ReqMapItem>();
  item->m_id = monsterId;
  item->m_pointType = static_cast<int>(type);
  item->m_position = make<ReqVector3>(position);
  item->m_rotation = make<ReqVector3>();
  return item;
}

}  // namespace

// Data of another kind than MonsterData is refused just like missing data. The refusal is logged
// here, with the point if one is given, so callers can return without a message of their own.
bool MonsterCreator::IsComplete(const Ptr<CreatureData>& data, const ReqMapItem* point) {
  const auto monster = as<MonsterData>(data);
  if (monster && monster->m_hasInit) return true;
  const std::string place = point ? concat(" at point ", point->m_uid, " of the map") : "";
  Log::error(monster ? concat("No actor is made of monster ", monster->m_ID, place,
                              ": its row or its attribute row is missing")
                     : "No actor is made without monster data");
  return false;
}

// The two listed types ignore damage even when their hurt type is set.
bool MonsterCreator::IgnoresDamage(const MonsterData& data) {
  return !data.m_hurtType || isOneOf(data.m_type, MonsterTypeEnum::InvincibleTrap, MonsterTypeEnum::Drop);
}

// ---- From the points of the map

bool MonsterCreator::IsOfWave(const ReqMapItem& item, int pass, int batch) {
  // A point with id -1 belongs to no wave, even if its pass and batch match.
  return item.m_id != -1 && item.m_pass == pass && item.m_batch == batch;
}

void MonsterCreator::InitNewMonster(int pass, int batch) {
  const Ptr<ReqMap> map = MapDatas::Instance()->GetCurrentReqMap();
  if (!map) return;
  for (const Ptr<ReqMapItem>& item : walk(map->m_mapItemList)) {
    // Each point has its own guard, so a failure at one does not keep the rest of the wave from
    // being made.
    if (IsOfWave(*item, pass, batch)) guard([&] { InitNewMonster(item); });
  }
}

Ptr<MonsterData> MonsterCreator::InitMonsterData(const Ptr<ReqMapItem>& reqMapItem) {
  // Both are filled in by reference, and stay 1 if the call leaves them alone.
  int level = 1, difficulty = 1;
  BattleContextMgr::Instance()->GetMonsterLevelAndDifficult(reqMapItem, level, difficulty);
  return make<MonsterData>(reqMapItem->m_id, level, reqMapItem, difficulty);
}

SceneActor* MonsterCreator::InitNewMonster(const Ptr<ReqMapItem>& reqMapItem, const Ptr<SceneObject>& parentRoot,
                                           const Ptr<MonsterData>& baseMonsterData) {
  using enum PointType;
  // A pointer of its own keeps the point alive during creation, even if the caller's pointer is
  // changed meanwhile.
  const Ptr<ReqMapItem> item = reqMapItem;
  if (!isOneOf(typeOf(*item), PT_Monster, PT_NPC, PT_Trap, PT_RANGE_BUFF, PT_BossCome)) return nullptr;
  const Ptr<MonsterData> data = InitMonsterData(item);
  if (!IsComplete(data, item.raw())) return nullptr;
  // Copied before the scale is applied, so the point's scale is multiplied in whatever the base
  // data brings.
  if (baseMonsterData && baseMonsterData->m_hasInit) data->CopyFromData(*baseMonsterData);
  // Only x of the point's scale counts: a model scale of 2 at a point scaled (1.5, 1, 1) becomes
  // 3, which is later used on all three axes. A point without a scale counts as 1.
  data->m_modelScale *= VInt(scaleOf(*item).x);
  // Effect actors leave before the camp is chosen and the report is made, so they add nothing to
  // the monster count or the health totals.
  if (isOneOf(data->m_type, MonsterTypeEnum::Stone, MonsterTypeEnum::Wind))
    return EffectCreator::InitNewEffectActor(*item, data);

  const CampType camp = campAtPoint(*item, *data);
  reportMonster(*item, *data, camp);
  return InitNewMonsterCommom(data, item, camp, nullptr, false, parentRoot);
}

// Needs a point, which is read without a test. The data is checked again because the routes from
// the server and from triggers come here directly.
NPCActor* MonsterCreator::InitNewMonsterCommom(const Ptr<MonsterData>& monsterData, const Ptr<ReqMapItem>& reqMapItem,
                                               CampType camp, SceneActor* parent, bool isIgnoreDamage,
                                               const Ptr<SceneObject>& parentRoot) {
  if (!IsComplete(monsterData)) return nullptr;
  const auto param = make<CreateMonsterParam>();
  param->m_creatureData = monsterData;
  param->m_PrefabID = static_cast<uint32_t>(monsterData->m_ID);
  // Under the id by which it will be struck out again, whatever the point says.
  param->m_SerialID = param->m_uid = GameActorMgr::Instance()->GetSerailID(monsterData->m_ID);
  param->m_pointType = typeOf(*reqMapItem);
  param->m_machineType = ActorMachineType::MONSTER_MACHINE;
  param->m_campType = camp;
  param->m_parent = parent;
  placeAt(*param, *reqMapItem);
  // Overrides the scale copied by placeAt. For map points the data already contains it; points
  // made by pointFor have none, so there the monster's own scale stands alone.
  param->m_scale = Vector3::one * monsterData->m_modelScale.scalar();
  // A boss waiting for his entrance is created hidden, and the next line then rules out late
  // loading for him.
  param->m_isShow = param->m_pointType != PointType::PT_BossCome;
  param->m_AsyncLoading = param->m_isShow && monsterData->NeedAsyncLoad();
  param->m_willChat = monsterData->m_willChat;
  param->m_isEnterChatMonster = monsterData->m_isEnterChatMonster;
  param->m_chatTriggerTypes = reqMapItem->m_chatTriggerTypes;
  param->m_isIgnoreDamage = isIgnoreDamage || IgnoresDamage(*monsterData);
  param->m_isIngoreHard =
      isOneOf(monsterData->m_type, MonsterTypeEnum::NoHard, MonsterTypeEnum::Provisions, MonsterTypeEnum::Altar);
  // If the NPC table has no such row, m_npc stays empty, no scene data is made, and the monster
  // has to do with its monster data.
  if (param->m_pointType == PointType::PT_NPC && reqMapItem->m_npcID > 0)
    param->m_npc = TableLoader::Instance()->GetEntry<ResNPCList>(reqMapItem->m_npcID);
  if (param->m_npc) param->m_sceneData = make<SceneTableData>(param->m_npc);

  NPCActor* actor = CreateMonster(param, parentRoot, reqMapItem);
  const Ptr<ScenePropComponent>& props = CacheLuaVariable::Shared().m_propComponent;
  // CreateMonster may have returned a reused actor; it is entered under its NPC id here as well.
  if (actor && param->m_npc && props) props->SetSceneTableData(param->m_npc->ID, actor);
  return actor;
}

NPCActor* MonsterCreator::CreateMonster(const Ptr<CreateMonsterParam>& param, const Ptr<SceneObject>& parentRoot,
                                        const Ptr<ReqMapItem>& reqMapItem) {
  // Townsfolk get by with their row of the NPC table.
  if (!param->m_sceneData && !IsComplete(param->m_creatureData)) return nullptr;
  GameActorMgrHelper& helper = *GameActorMgrHelper::Instance();
  // A reused actor returns at once: its point, parent root and refresh flag are not set again
  // here, nor is it shown again.
  if (BaseSceneActor* known = helper.Reinitialize(ActorType::NPC, param)) return static_cast<NPCActor*>(known);

  auto* actor = static_cast<NPCActor*>(helper.FetchFromPool(ActorType::NPC, *param));
  // May be none for townsfolk, who were let past the check above, so it is tested before its type
  // is read.
  const auto data = as<MonsterData>(param->m_creatureData);
  actor->m_reqMapItem = reqMapItem;
  actor->m_uniqueID = param->m_uid;
  // Still items are exempt from refreshing even when they load late.
  actor->m_NeedRefreshScene = param->m_AsyncLoading && !(data && data->m_type == kStillItemMonsterType);
  if (parentRoot) actor->m_parentRoot = parentRoot;
  if (!helper.OnCreate(actor, param)) return nullptr;
  // A hidden monster is not left to streaming: it goes through showAtOnce with isShow false. A
  // forced view likewise sets up the display at once.
  const bool streamsIn = param->m_isShow && helper.EnableStreamLoading && !CacheLuaVariable::Shared().m_isForceInView;
  return streamsIn ? actor : showAtOnce(actor, false, param->m_isShow);
}

// ---- From the server and from triggers

NPCActor* MonsterCreator::CreateMonsterByNetData(const ActivityViewNotify& info, const RoleInfoSimpleItem& simpleInfo,
                                                 bool isEnemy) {
  // The card only leads to the monster: the body and its data come from the row's arenaRobotID. A
  // message without a card, or with an unknown one, gives nullptr.
  const auto row = info.card ? TableLoader::Instance()->GetEntry<ResCardStateList>(info.card->id) : nullptr;
  if (!row) return nullptr;
  const auto data = make<MonsterData>(row->arenaRobotID, info.card->level, false, 0, false, CardTeamType::MainTeam);
  data->m_name = simpleInfo.name;
  // The server sends whole hundredths, so 1250 becomes 12.5.
  const Vector3 hundredths(static_cast<float>(info.x), static_cast<float>(info.y), static_cast<float>(info.z));
  return InitNewMonsterCommom(data, pointFor(row->arenaRobotID, hundredths * 0.01f), campOfSide(isEnemy));
}

NPCActor* MonsterCreator::CreatePetMonsterByNetData(const petItem& petInfo, bool isEnemy) {
  constexpr Vector3 kFarAway{10000, 0, 10000};
  const int monsterId = GetPetMonsterID(petInfo.ID);
  const auto data = make<MonsterData>(monsterId, petInfo);
  if (!petInfo.name.empty()) data->m_name = petInfo.name;
  // The pet is made far away, then told that it is out of sight and forced to hide. It is tested
  // before both calls because the first may end its life, and the result can be nullptr.
  const LifePtr<NPCActor> pet = InitNewMonsterCommom(data, pointFor(monsterId, kFarAway), campOfSide(isEnemy));
  if (pet) pet->NotifyOutSight();
  if (pet) pet->SetAcotrForceHide(true);
  return pet;
}

NPCActor* MonsterCreator::InitSoldierMonster(int64_t uid, int monsterId, int level, const Vector3& pos, CampType camp,
                                             int diffcult) {
  if (uid == 0) return nullptr;
  const Ptr<ReqMapItem> item = pointFor(monsterId, pos, PointType{});
  // The uid is kept at the point alone; the actor's serial id still comes from GetSerailID. A uid
  // of 0 was refused above.
  item->m_uid = uid;
  return InitNewMonsterCommom(make<MonsterData>(monsterId, level, diffcult), item, camp);
}

// ---- The helper's entries

NPCActor* GameActorMgrHelper::CreateMonster(const Ptr<CreateMonsterParam>& param) {
  return MonsterCreator::CreateMonster(param);
}

SceneActor* GameActorMgrHelper::InitNewMonster(const Ptr<ReqMapItem>& reqMapItem, int /*index*/,
                                               const Ptr<SceneObject>& parentRoot,
                                               const Ptr<MonsterData>& baseMonsterData) {
  return MonsterCreator::InitNewMonster(reqMapItem, parentRoot, baseMonsterData);
}

NPCActor* GameActorMgrHelper::InitNewMonsterCommom(const Ptr<MonsterData>& monsterData,
                                                   const Ptr<ReqMapItem>& reqMapItem, CampType camp, SceneActor* parent,
                                                   bool isIgnoreDamage, const Ptr<SceneObject>& parentRoot) {
  return MonsterCreator::InitNewMonsterCommom(monsterData, reqMapItem, camp, parent, isIgnoreDamage, parentRoot);
}

NPCActor* GameActorMgrHelper::InitSoldierMonster(int64_t uid, int monsterId, int level, const Vector3& pos,
                                                 CampType camp, int diffcult) {
  return MonsterCreator::InitSoldierMonster(uid, monsterId, level, pos, camp, diffcult);
}

NPCActor* GameActorMgrHelper::CreateMonsterByNetData(const Ptr<ActivityViewNotify>& info,
                                                     const Ptr<RoleInfoSimpleItem>& simpleInfo, bool isEnemy) {
  // The creator takes references, so missing messages have to be stopped here.
  return info && simpleInfo ? MonsterCreator::CreateMonsterByNetData(*info, *simpleInfo, isEnemy) : nullptr;
}

NPCActor* GameActorMgrHelper::_InitPetActorByPetItem(const Ptr<petItem>& info, bool isEnemy) {
  return info ? MonsterCreator::CreatePetMonsterByNetData(*info, isEnemy) : nullptr;
}

}  // namespace brelm
