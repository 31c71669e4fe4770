#include "actors/containers/NPCActorContainer.h"

#include "actors/GameActorMgr.h"
#include "actors/GameActorMgrHelper.h"
#include "actors/creation/ActorBuilders.h"
#include "actors/creation/ActorCreators.h"
#include "actors/data/MonsterData.h"
#include "actors/kinds/CardActor.h"
#include "actors/kinds/NPCActor.h"
#include "battle/teams/BattleTeamMgr.h"
#include "core/events/EventSys.h"
#include "core/logging/FileLogEx.h"
#include "map/MapDatas.h"
#include "map/MapPoint.h"
#include "map/SceneDataCenter.h"
#include "schema/tables/maps.h"
#include "schema/tables/monsters.h"
#include "tables/TableHelper.h"

namespace brelm {
namespace {

/// Where the hidden one of a pair waits.
constexpr Vector3 kParkingPosition{20000, 20000, 2000};
/// The type parameter of a scenario that asks for allied NPCs.
constexpr int kHasAssistNPCs = 2;

void park(SceneActor* actor) {
  if (!actor) return;
  actor->NotifyOutSight();
  actor->SetAcotrForceHide(true);
}

}  // namespace

NPCActorContainer::NPCActorContainer()
    : BaseActorTypeContainer(ActorType::NPC, "NPC", NPCBuilder::GetInstance(), /*capacity=*/240,
                             &CreateActorCallback<NPCActor>) {
  SetPolicy(10, 35, 80);
  ActorUpdateTime = 0.8f;
}

void NPCActorContainer::Init() {
  EventSys::AddHandler(EEventType::CreatePartolNPC, bind(this, &NPCActorContainer::OnCreatePatrolNPC));
  EventSys::AddHandler(EEventType::CreateCountrySceneNPCFinish,
                       bind(this, &NPCActorContainer::OnCreateCountrySceneNPCFinish));
}

void NPCActorContainer::Dispose() {
  BaseActorTypeContainer::Dispose();
  EventSys::RemoveHander(this);
  m_patrolNPCs.clear();
  m_AssistNPCReplaceInfoList.clear();
}

// ---- Patrols

void NPCActorContainer::OnCreateCountrySceneNPCFinish(const Ptr<Object>& patrolCount, const Ptr<Object>&) {
  m_patrolNPCNum = patrolCount ? static_cast<int>(toInt64(patrolCount)) : 0;
}

void NPCActorContainer::OnCreatePatrolNPC(const Ptr<Object>& npc, const Ptr<Object>&) {
  const auto patrol = as<NPCActor>(npc);
  if (!patrol) return;
  m_patrolNPCs.removeIf([](const LifePtr<NPCActor>& ofEarlierScene) { return !ofEarlierScene; });
  m_patrolNPCs.add(patrol.get());
  if (m_patrolNPCs.count() != m_patrolNPCNum) return;
  for (const LifePtr<NPCActor>& one : std::exchange(m_patrolNPCs, {})) {
    if (one) one->SetAIEnable(true);
  }
}

// ---- Allies

void NPCActorContainer::InitAssistNPC() {
  m_AssistNPCReplaceInfoList.clear();
  SceneDataCenter& level = *GameActorMgr::Instance()->sceneDataCenter;
  const auto scenario = level.GetCurrentMapResScenario();
  const auto basic = level.GetCurrentMapResScenarioBasic();
  const MapDatas::Points* points = MapDatas::Instance()->GetMapItemListOfType(PointType::PT_NPC);
  if (!points || !basic || basic->typeParam.count() <= kHasAssistNPCs || basic->typeParam[kHasAssistNPCs] == 0) return;

  for (const Ptr<ReqMapItem>& item : MapDatas::Points(*points)) {
    if (item->m_pass != 0 || item->m_batch != 0) continue;
    if (scenario && scenario->exchangeAssistId != 0) {
      CreateAssistPair(item, scenario->exchangeAssistId);
    } else {
      MonsterCreator::InitNewMonster(item);
    }
  }
}

void NPCActorContainer::CreateAssistPair(const Ptr<ReqMapItem>& item, int replaceMonsterId) {
  const Ptr<ResMonster> row = TableHelper::GetResMonster(item->m_id);
  if (!row) return;
  // Heroes are known by their weapons.
  const List<CardActor*> cards = BattleTeamMgr::Instance()->GetFightCards();
  const auto twin = std::ranges::find_if(cards, [&](const CardActor* card) {
    return card->GetMonsterData() && card->GetMonsterData()->m_weaponID == row->weaponID;
  });
  if (twin == cards.end()) {
    MonsterCreator::InitNewMonster(item);
    return;
  }

  AssistNPCReplaceInfo pair{(*twin)->m_SerialID, nullptr, nullptr, item->m_id, replaceMonsterId, item};
  const bool isTwinInBattle = GameActorMgrHelper::CheckIsHeroCard(pair.m_SerialID);
  const Vector3 place = vectorOf(item->m_position), rotation = vectorOf(item->m_rotation);
  pair.m_actor = CreateOfPair(pair, false, isTwinInBattle ? kParkingPosition : place, rotation, true);
  if (isTwinInBattle) park(pair.m_actor);
  pair.m_replaceActor = CreateOfPair(pair, true, isTwinInBattle ? place : kParkingPosition, rotation, true);
  if (!isTwinInBattle) park(pair.m_replaceActor);
  m_AssistNPCReplaceInfoList.add(pair);
}

SceneActor* NPCActorContainer::CreateOfPair(const AssistNPCReplaceInfo& pair, bool isReplacement,
                                            const Vector3& position, const Vector3& rotation, bool mayChat) {
  // The map's own point stays as it is, for the next attempt at the level.
  const auto item = make<ReqMapItem>(*pair.m_npcItem);
  item->m_id = pair.m_monsterId;
  item->m_position = make<ReqVector3>(position);
  item->m_rotation = make<ReqVector3>(rotation);
  item->m_isEnterChatMonster = item->m_isEnterChatMonster && mayChat;
  const Ptr<MonsterData> original = isReplacement ? MonsterCreator::InitMonsterData(item) : nullptr;
  if (isReplacement) item->m_id = pair.m_replaceMonsterId;
  const LifePtr<SceneActor> actor = MonsterCreator::InitNewMonster(item, nullptr, original);
  if (actor) actor->m_reqMapItem = pair.m_npcItem;
  return actor;
}

void NPCActorContainer::Swap(int64_t serialID, bool toReplacement) {
  const auto find = [&] {
    return std::ranges::find(m_AssistNPCReplaceInfoList, serialID, &AssistNPCReplaceInfo::m_SerialID);
  };
  if (find() == m_AssistNPCReplaceInfoList.end()) return;
  AssistNPCReplaceInfo pair = *find();
  LifePtr<SceneActor>& coming = toReplacement ? pair.m_replaceActor : pair.m_actor;
  const LifePtr<SceneActor>& going = toReplacement ? pair.m_actor : pair.m_replaceActor;
  // When the visible one has fallen, the ally has.
  if (!going) return;

  if (coming) {
    coming->SetPosition(going->GetPosition());
    coming->SetLogicPosition(going->GetLogicPosition(), false);
    coming->SetViewLocalEulerAngel(going->GetViewLocalEulerAngel());
    coming->SetViewEulerAngel(going->GetViewEulerAngel());
  } else {
    coming = CreateOfPair(pair, toReplacement, going->GetPosition(), going->GetViewLocalEulerAngel(), toReplacement);
    if (find() != m_AssistNPCReplaceInfoList.end()) *find() = pair;
  }
  if (!coming || !going) return;
  FileLogEx::PushHP(going, toReplacement ? "GameActorManager3" : "GameActorManager1");
  coming->GetCreatureData()->SetCurrentHPVint(going->GetCreatureData()->m_currentHPVint());
  FileLogEx::PushHP(coming, toReplacement ? "GameActorManager4" : "GameActorManager2");
  coming->NotifyInSight();
  if (coming) coming->SetAcotrForceHide(false);
  park(going);
}

void NPCActorContainer::RemoveDeadPlayerDataFromAssistNPCReplaceInfo(int64_t serialID) {
  m_AssistNPCReplaceInfoList.removeIf([&](const AssistNPCReplaceInfo& pair) { return pair.m_SerialID == serialID; });
}

}  // namespace brelm
