#include "actors/GameActorMgrHelper.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/creation/CreateActorParam.h"
#include "actors/data/MonsterData.h"
#include "actors/kinds/CardActor.h"
#include "actors/kinds/CollectionActor.h"
#include "actors/kinds/DropActor.h"
#include "actors/kinds/NPCActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/animation/ActorAnimationComponent.h"
#include "actors/states/StateEvents.h"
#include "battle/compete/AutoBattleSys.h"
#include "battle/teams/BattleTeamMgr.h"
#include "combat/buffs/ActorBuffComponent.h"
#include "core/settings/Constants.h"
#include "core/states/GameState.h"
#include "engine/script/ScriptTable.h"
#include "lua/CacheLuaVariable.h"
#include "lua/interface/Families.h"
#include "lua/interface/WrapSys.h"
#include "lua/interface/battle/Hero.h"
#include "map/MapDatas.h"
#include "map/MapPoint.h"
#include "map/props/ScenePropComponent.h"
#include "net/lockstep/LockStepManager.h"
#include "schema/map/map_file.h"
#include "schema/tables/items.h"
#include "schema/tables/monsters.h"
#include "schema/tables/npcs.h"
#include "tables/TableHelper.h"

/// Monsters, NPCs and drops: counting them, making them, their death and their return.
namespace brelm {
namespace {

List<SceneActor*> monstersOf(int monsterID) { return GameActorMgr::Instance()->GetActorsByMonsterID(monsterID); }
const MonsterData* dataOf(const SceneActor* actor) { return actor ? actor->GetMonsterData().get() : nullptr; }

// ---- Counting and inspecting

/// Those that count for the result of the map.
int MapMgrGetMonsterNum() {
  const auto* points = MapDatas::Instance()->GetMapItemListOfType(PointType::PT_Monster);
  if (!points) return 0;
  return static_cast<int>(std::ranges::count_if(*points, [](const Ptr<ReqMapItem>& point) {
    const Ptr<ResMonster> monster = TableHelper::GetResMonster(point->m_id);
    const auto battle =
        monster ? TableLoader::Instance()->GetEntry<ResMonsterBattleList>(monster->monsterBattleID) : nullptr;
    return battle && battle->SettlementMonster == 1;
  }));
}

float GetMonsterFightPower(int monsterID) {
  const List<SceneActor*> monsters = monstersOf(monsterID);
  return monsters.empty() ? 0 : monsters[0]->GetMonsterData()->GetFightPower().scalar();
}

/// Whether any of them has at least so many percent of its health, or else whether any has less.
bool anyHasHealth(const List<SceneActor*>& monsters, int percent, bool isMore) {
  return std::ranges::any_of(monsters, [&](const SceneActor* monster) {
    return (monster->HPRatio().scalar() * 100 >= static_cast<float>(percent)) == isMore;
  });
}
bool BioAchCheckEnemyMonsterHpValue(int monsterID, int percent, bool isMore) {
  return anyHasHealth(GameActorMgr::Instance()->GetEnemysByMonsterID(CampType::RedCamp, monsterID), percent, isMore);
}

SceneActor* MonsterOfGroupAround(float distance, int mapGroupId) {
  return GameActorMgr::Instance()->SearchActor(mapGroupId, distance);
}
SceneActor* MonsterOfGroupsAround(float distance, const Ptr<ScriptTable>& groups) {
  for (const int group : countedData<int>(groups)) {
    if (SceneActor* monster = MonsterOfGroupAround(distance, group)) return monster;
  }
  return nullptr;
}

void registerCounts(WrapBuilder& wrapSys) {
  wrapSys.function("MapMgrGetMonsterNum", &MapMgrGetMonsterNum)
      .function("GetMonsterFightPower", &GetMonsterFightPower)
      .function(
          "CheckBossQuality",
          +[](SceneActor* a, SceneActor* b) {
            return dataOf(a) && dataOf(b) && dataOf(a)->m_quality > dataOf(b)->m_quality;
          })
      .function(
          "CheckMonsterQuality",
          +[](SceneActor* actor) { return dataOf(actor) && dataOf(actor)->m_quality >= Constants::ELITE_MIN_QULITY; })
      .function("BioAchCheckEnemyMonsterHpValue", &BioAchCheckEnemyMonsterHpValue)
      .function(
          "BioAchCheckMonsterHpValue",
          +[](int monsterID, int percent, bool isMore) { return anyHasHealth(monstersOf(monsterID), percent, isMore); })
      .function("GetMonsterAround", &MonsterOfGroupAround)
      .function("GetMonsterAround", &MonsterOfGroupsAround);
}

// ---- NPCs

Value GetSceneNPCActorList() {
  const auto& props = CacheLuaVariable::Shared().m_propComponent;
  return props ? toValue(props->GetAllNpc()) : Value();
}

int GetNPCIDByActor(SceneActor* actor) {
  const auto* npc = dynamic_cast<NPCActor*>(actor);
  return npc && npc->resNpc ? npc->resNpc->ID : 0;
}

// ---- Making and destroying

SceneActor* CreateCollectionAt(int monsterID, float x, float y, float z) {
  const auto row = TableLoader::Instance()->GetEntry<ResCollectionItemList>(monsterID);
  const auto param = make<CreateCollectionParam>();
  if (row->modelScale > 0) param->m_scale = Vector3::one * (static_cast<float>(row->modelScale) / 1000);
  param->m_collectionType = static_cast<CollectionType>(row->collectionType);
  param->m_position = {x, y, z};
  param->m_AsyncLoading = true;
  param->m_PrefabID = monsterID;
  param->m_pointType = PointType::CollectionPoint;
  param->m_SerialID = GameActorMgr::Instance()->GetSerailID(monsterID);
  return GameActorMgrHelper::Instance()->CreateCollection(param);
}

SceneActor* CreateRogueLikeBoxActor(int boxID, float x, float y, float z) {
  const Ptr<ReqMapItem> point = make<ReqMapItem>();
  point->m_pointType = static_cast<int>(PointType::PT_Monster);
  point->m_id = boxID;
  point->m_position = make<ReqVector3>(x, y, z);
  point->m_scale = make<ReqVector3>(Vector3::one);
  point->m_rotation = make<ReqVector3>();
  point->m_level = 1;
  GameState::SetLevelStateType(ELevelStateType::Level_Normal, /*sendEvent=*/true);
  EventSys::AddEvent(EEventType::EnableSkillInput, box(true));
  SceneActor& chest = required(GameActorMgrHelper::Instance()->InitNewMonster(point));
  if (!chest.viewComponent) {
    chest.DynamicInit(/*isDynamic=*/true);
    chest.SetIsInView(true);
  }
  chest.viewComponent->m_animationComponent->PlayIdle();
  return &chest;
}

void DestroyActor(BaseSceneActor* actor) {
  // A script may hold an actor that has long gone back to its pool.
  if (!actor || GameActorMgr::Instance()->GetActorByID(actor->m_SerialID) != actor) return;
  actor->SetState(EnumActorState::EAS_PrepareDestory);
  GameActorMgrHelper::Instance()->Destroy(actor->m_SerialID, /*isImmediate=*/true);
}

void registerMaking(WrapBuilder& wrapSys) {
  wrapSys.function("GetSceneNPCActorList", &GetSceneNPCActorList)
      .function("GetNPCIDByActor", &GetNPCIDByActor)
      .function("RotateBackNpc", &WrapSys::RotateBackNpc)
      .function(
          "NewCreateMonsterParam",
          +[](int id, int level, SceneActor* source) {
            return GameActorMgrHelper::Instance()->NewCreateMonsterParam(id, level, &required(source));
          })
      .function(
          "CreateDrop",
          +[](const Ptr<CreateMonsterParam>& param) { GameActorMgrHelper::Instance()->CreateDrop(param); })
      .function(
          "SetDropRoot",
          +[](const Ptr<SceneObject>& drop, SceneActor* source, const std::string& suffix, int) {
            if (drop && source) GameActorMgrHelper::Instance()->SetDropRoot(drop, source, suffix);
          })
      .function("CreateCollection", &CreateCollectionAt)
      .function("CreateRogueLikeBoxActor", &CreateRogueLikeBoxActor)
      .function("DestroyActor", &DestroyActor);
}

// ---- Death and rebirth

void SetActorDead(int monsterID) {
  for (SceneActor* monster : monstersOf(monsterID)) {
    if (!monster->GetCreatureData() || monster->StateType == ActorStateType::Dead) continue;
    monster->GetCreatureData()->SetCurrentHP(0);
    DeadEvent death;
    death.m_isForce = true;
    monster->TryChangeState(death);
  }
}

void heal(const SceneActor& actor) {
  actor.GetCreatureData()->SetCurrentHP(actor.GetCreatureData()->m_maxHP().scalarL());
}
void makeAttackable(SceneActor& actor) {
  actor.attributeComponent->SetIsInvincible(false);
  GameActorMgr::Instance()->HandleEnemyList(/*insert=*/true, actor.attrCompCamp(), &actor);
}

void RebirthHero(int cardID) {
  CardActor* card = BattleTeamMgr::Instance()->GetCardByCardID(cardID);
  if (!card) return;
  heal(*card);
  card->TryChangeState(IdleEvent());
  if (card->buffComponent) {
    card->buffComponent->ClearAllBuff();
    card->buffComponent->ResetBirthBuff();
  }
  EventSys::AddEventNow(EEventType::ActorUpdateShowHeadBar, card, box(true));
  makeAttackable(*card);
  if (!CacheLuaVariable::Shared().m_isMultiActorGame) return;
  if (!card->m_isHero() || AutoBattleSys::Instance()->CanAutoState) card->SetAIEnable(true);
  BattleTeamMgr::Instance()->MultiActorFightInScenes(ownRid(), /*resetForceHide=*/true);
}

void TeamPVEMijingRevive(int cardID) {
  BattleTeamMgr& teams = *BattleTeamMgr::Instance();
  const CardActor& main = required(teams.GetMainCard());
  teams.RequestRevivePlayerCard(ownRid(), teams.GetCardIdx(ownRid(), cardID), main.GetLogicPosition().vec3(),
                                main.GetLogicForward().vec3());
}

}  // namespace

void WrapSys::RotateBackNpc(int npcID) {
  ScenePropComponent& props = *CacheLuaVariable::Shared().m_propComponent;
  props.NpcRotateBack(npcID);
  SceneActor* npc = props.GetSceneTableData(npcID);
  if (dataOf(npc) && dataOf(npc)->m_type == MonsterTypeEnum::MainCityPet) npc->SetAIEnable(true);
}

void WrapSys::RebirthActor(int64_t serialID) {
  SceneActor* actor = sceneActorOf(serialID);
  if (!actor) return;
  // In free practice nobody dies.
  const bool wasDead = actor->StateType == ActorStateType::Dead;
  heal(*actor);
  if (dynamic_cast<CardActor*>(actor))
    EventSys::AddEventNow(EEventType::UI_Msg_UpdatePlayerHP, actor, box(actor->HPRatio().scalar()));
  actor->TryChangeState(IdleEvent());
  EventSys::AddEventNow(EEventType::UI_Msg_UpdatePlayerHP, actor, box(1.f));
  if (const auto& buffs = actor->buffComponent) wasDead ? buffs->ResetBirthBuff() : buffs->RestoreBirthBuffs();
  makeAttackable(*actor);
}

void registerWrapMonsters(WrapBuilder& wrapSys) {
  registerCounts(wrapSys);
  registerMaking(wrapSys);
  wrapSys.function("SetActorDead", &SetActorDead)
      .function("SetMonsterDeadImmediate", forwarded<&LockStepManager::SetMonsterDeathByReceiveServerMsg>)
      .function("RebirthActor", &WrapSys::RebirthActor)
      .function("RebirthHero", &RebirthHero)
      .function("TeamPVEMijingRevive", &TeamPVEMijingRevive);
}

}  // namespace brelm
