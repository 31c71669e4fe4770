#include "map/props/ScenePropComponent.h"

#include "actors/GameActorMgr.h"
#include "actors/GameActorMgrHelper.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/creation/CreateActorParam.h"
#include "actors/data/CCard.h"
#include "actors/data/MonsterData.h"
#include "actors/kinds/CardActor.h"
#include "actors/kinds/NPCActor.h"
#include "actors/states/machines/ActorMachineType.h"
#include "battle/GamePassState.h"
#include "core/events/EventSys.h"
#include "core/settings/ConstantsData.h"
#include "core/systems/SystemManager.h"
#include "core/text/TextData.h"
#include "core/time/LockStep.h"
#include "engine/scene/Clock.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "lua/CacheLuaVariable.h"
#include "lua/calls/CardCalls.h"
#include "lua/calls/CityCalls.h"
#include "map/MapDatas.h"
#include "map/MapPoint.h"
#include "map/MapTools.h"
#include "map/props/ScenePropFactory.h"
#include "map/props/ScenePropTrigger.h"
#include "map/props/SceneTableData.h"
#include "map/props/kinds/SceneArea.h"
#include "map/props/kinds/SceneDoor.h"
#include "schema/enums/CardTeamType.h"
#include "schema/tables/cards.h"
#include "schema/tables/maps.h"
#include "schema/tables/npcs.h"
#include "tables/TableLoader.h"
#include "ui/hud/HeadObjectSys.h"

namespace brelm {

namespace {

// Values of an NPC's `npctype`: one whose creation is announced, and the one by whom the player enters the main city.
constexpr int kAnnouncedNpc = 1, kCityGateNpc = 2;
constexpr int kStationCardSuffixTextID = 1018027;

/// On maps where NPCs are to be protected they can be attacked.
bool areNpcsAtStake() {
  const auto type = MapTools::GetResMapTypeCfg();
  return type && type->Totaltype == 1 && type->passtype == 7;
}

Ptr<CreateMonsterParam> paramOfNpc(const Ptr<ResNPC>& npc) {
  const auto scene = make<SceneTableData>(npc);
  const auto data =
      make<MonsterData>(npc->monsterID, 1, /*isCard=*/false, 0, /*useTemplate=*/false, CardTeamType::MainTeam);
  data->m_name = scene->name();
  const auto param = make<CreateMonsterParam>();
  param->m_SerialID = GameActorMgr::Instance()->GetSerailID(npc->monsterID);
  param->m_controllerType = ActorControllerType::NPC_CONTROLLER;
  param->m_machineType = ActorMachineType::NPC_STAND_MACHINE;
  param->m_pointType = PointType::PT_Table_NPC;
  // The model is that of the NPC's row.
  param->m_PrefabID = INT32_MAX;
  param->m_creatureData = data;
  param->m_AsyncLoading = data->NeedAsyncLoad();
  param->m_position = scene->position();
  param->m_rotation = scene->eulerAngle();
  param->m_scale = scene->scale();
  param->m_boxSize = scene->boxSize();
  param->m_sceneData = scene;
  param->m_npc = npc;
  param->m_campType = areNpcsAtStake() ? CampType::BlackCamp : CampType::WhiteCamp;
  if (param->m_campType == CampType::WhiteCamp) {
    data->SetMaxHP(1);
    data->SetCurrentHP(1);
  }
  return param;
}

}  // namespace

// ---- A visit of the map

void ScenePropComponent::PreEnter() {
  Clear();
  EventSys::AddHandler(EEventType::OnAddLogicScenePropTrigger,
                       bind(this, &ScenePropComponent::OnAddLogicScenePropTrigger));
  EventSys::AddHandler(EEventType::NPCChange, bind(this, &ScenePropComponent::OnNPCChange));
  EventSys::AddHandler(EEventType::SceneMoveToNextState, bind(this, &ScenePropComponent::HandleGameStateChange));

  m_propRoot = SceneObject::create("PropRoot");
  m_propRoot->setTag("AutoAdd");
  m_parentRoot = SceneObject::create("PropParentRoot", m_propRoot->transform());
  m_assemblyLibRoot = SceneObject::find("AssemblyLib");

  const Ptr<ReqMap> map = MapDatas::Instance()->GetCurrentReqMap();
  for (int i = 0; map && i < map->m_mapItemList.count(); ++i) {
    if (const auto prop = ScenePropFactory::GetSceneProp(map->m_mapItemList[i]))
      m_props[typeOf(*prop->reqItem())].add(prop);
  }
  m_updatedProps = AllProps();
  m_updatedProps.removeIf([](const auto& prop) { return !prop->isUpdate(); });
  CreateCountrySceneNPC(CacheLuaVariable::Shared().m_currentMapId);
  CreateCollection(map);
}

void ScenePropComponent::Enter() {
  for (const auto& prop : AllProps()) prop->Init();
  SceneArea::ResetCantRideRangeCount();
  SystemManager::Instance()->RegisterUpdateLogic(bind(this, &ScenePropComponent::UpdateLogic));
}

void ScenePropComponent::Update() {
  for (const auto& prop : walk(m_updatedProps)) prop->Update();
  if (!LockStep::IsOn()) UpdateLogic(VInt(Clock::delta()));
}

void ScenePropComponent::UpdateLogic(const VInt& deltaTime) {
  m_logicPropTriggerList.removeIf([](const auto& trigger) { return !trigger || !trigger->IsLogicCollider(); });
  for (const auto& trigger : walk(m_logicPropTriggerList)) {
    if (trigger) trigger->UpdateLogic(deltaTime);
  }
}

void ScenePropComponent::BeforeUnLoadScene() {
  for (const auto& prop : AllProps()) prop->BeforeUnLoadScene();
}

void ScenePropComponent::Clear() {
  EventSys::RemoveHander(this);
  SystemManager::Instance()->UnRegisterUpdateLogic(bind(this, &ScenePropComponent::UpdateLogic));
  for (const auto& prop : AllProps()) prop->UnLoadRes();
  m_props.clear();
  m_updatedProps.clear();
  m_skillArea.clear();
  m_logicPropTriggerList.clear();
  CSCallLua::NPC_Reset();
  m_npcDic.clear();
  m_npcBornRotate.clear();
  destroy(std::exchange(m_propRoot, nullptr));
  m_parentRoot = nullptr;
}

// ---- Props

ScenePropComponent::Props ScenePropComponent::AllProps() const {
  Props all;
  for (const auto& [type, props] : m_props) all.addRange(props);
  return all;
}

void ScenePropComponent::OnAddLogicScenePropTrigger(const Ptr<Object>& trigger, const Ptr<Object>&) {
  const auto added = as<ScenePropTrigger>(trigger);
  if (added && !m_logicPropTriggerList.contains(added)) m_logicPropTriggerList.add(added);
}

void ScenePropComponent::HandleGameStateChange(const Ptr<Object>& state, const Ptr<Object>&) {
  const auto passState = as<GamePassState>(state);
  if (!passState) return;
  for (const auto& prop : AllProps()) prop->OnGameStateChange(passState);
}

Ptr<SceneDoor> ScenePropComponent::GetNearestDoor(SceneActor* actor) const {
  const Props* doors = GetPropList(PointType::PT_Door);
  if (!doors || !actor) return nullptr;
  const auto distance = [from = actor->GetLogicPosition().vec3()](const auto& door) {
    return Vector3::distance(from, door->position());
  };
  return as<SceneDoor>(*std::ranges::min_element(*doors, {}, distance));
}

void ScenePropComponent::AddSkillArea(int skillId, const Ptr<SceneProp>& prop) {
  if (!m_skillArea.add(skillId, prop)) throw InvalidArgument(concat("the skill ", skillId, " has an area already"));
}

// ---- NPCs

SceneActor* ScenePropComponent::GetSceneTableData(int npcId) const { return m_npcDic.valueOr(npcId, nullptr).get(); }

List<SceneActor*> ScenePropComponent::GetAllNpc() const {
  List<SceneActor*> npcs;
  for (const auto& [id, npc] : m_npcDic) {
    if (npc) npcs.add(npc.get());
  }
  return npcs;
}

void ScenePropComponent::SetSceneTableData(int npcId, SceneActor* actor) {
  if (!actor) return;
  m_npcDic[npcId] = actor;
  m_npcBornRotate[npcId] = actor->m_bornRotation.y;
}

void ScenePropComponent::CreateCountrySceneNPC(int sceneId, int, int) {
  CSCallLua::NPC_Reset();
  const bool isMainCity = sceneId == CacheLuaVariable::GetEnPworldMapType("MAINCITY");
  const auto& map = MapDatas::Instance();
  for (const auto& npc : TableLoader::Instance()->GetTable<ResNPCList>()) {
    if (map->NpcIsInSceneID(sceneId, npc->ID)) isMainCity ? CSCallLua::NPC_InitNpcByID(npc->ID) : CreateNPC(npc);
  }
  TableLoader::Instance()->UnloadTable<ResNPCList>();
  EventSys::AddEvent(EEventType::CreateCountrySceneNPCFinish, box(0));
}

void ScenePropComponent::CreateNPC(const Ptr<ResNPC>& npc) {
  if (npc->npctype == kCityGateNpc) CSCallLua::SetMainCityTransfertID(npc->ID);
  SceneActor* actor = GetSceneTableData(npc->ID);
  if (!actor) actor = GameActorMgrHelper::Instance()->CreateMonster(paramOfNpc(npc));
  if (!actor) return;
  m_npcDic[npc->ID] = actor;
  if (npc->npctype == kAnnouncedNpc) EventSys::AddEvent(EEventType::TransferNpcCreateOver, actor);
}

void ScenePropComponent::OnNPCChange(const Ptr<Object>& npcId, const Ptr<Object>& isThere) {
  int id = 0;
  if (!isThere || !parseNumber(toText(npcId), id)) return;
  if (lowerText(trimText(toText(isThere))) == "true") {
    if (const auto npc = TableLoader::Instance()->GetEntry<ResNPCList>(id)) CreateNPC(npc);
  } else if (const SceneActor* actor = GetSceneTableData(id)) {
    GameActorMgrHelper::Instance()->Destroy(actor->m_SerialID);
    m_npcDic.remove(id);
  }
}

void ScenePropComponent::NpcRotateBack(int npcId) {
  SceneActor* actor = GetSceneTableData(npcId);
  const auto row = TableLoader::Instance()->GetEntry<ResNPCList>(npcId);
  if (!actor || !row || !actor->moveComponent) return;
  if (const auto& attributes = actor->attributeComponent;
      attributes && attributes->monsterType() == MonsterTypeEnum::MainCityPet) {
    if (row->npctype == kCityGateNpc || (attributes->sceneTableData && !attributes->sceneTableData->IsRotate())) return;
  }
  if (!m_npcBornRotate.contains(npcId) && row->bornPos.count() < 2) return;
  const VInt yaw = m_npcBornRotate.valueOr(npcId, VInt(make<SceneTableData>(row)->eulerAngle().y));
  actor->moveComponent->RotationComponent->LookAt(yaw, VInt(ConstantsData::GetValue(EnumConstants::Actor_LookSpeed)));
}

void ScenePropComponent::CreateCollection(const Ptr<ReqMap>& map) {
  if (!map) return;
  for (const auto& point : walk(map->m_mapItemList)) {
    if (typeOf(*point) != PointType::CollectionPoint) continue;
    const auto param = make<CreateCollectionParam>();
    param->m_SerialID = GameActorMgr::Instance()->GetSerailID(point->m_id);
    param->m_PrefabID = static_cast<uint32_t>(point->m_id);
    param->m_pointType = PointType::CollectionPoint;
    param->m_AsyncLoading = true;
    param->m_position = vectorOf(point->m_position);
    param->m_rotation = vectorOf(point->m_rotation);
    param->m_scale = vectorOf(point->m_scale);
    GameActorMgrHelper::Instance()->CreateCollection(param);
  }
}

// ---- Heroes who stand about

void ScenePropComponent::CreateStationCard(int cardId, float x, float y, float z, float rotX, float rotY, float rotZ) {
  if (m_stationCardDic.valueOr(cardId, nullptr)) return;
  const auto card = CSCallLua::CardSys_GetCardByID(cardId);
  if (!card) return Log::error(concat("The player has no card ", cardId, " to stand in the city"));
  const ResCardState& row = *card->m_cardState;
  const auto param = make<CreateCardParam>();
  param->m_SerialID = GameActorMgr::Instance()->GetSerailID(row.monsterID);
  param->m_PrefabID = static_cast<uint32_t>(row.monsterID);
  param->m_roleID = static_cast<uint32_t>(row.role_ID >= 1 ? row.role_ID : row.monsterID);
  param->m_cardID = cardId;
  param->m_suitID = card->m_suit;
  param->m_name = concat(std::string(row.name), TextData::GetText(kStationCardSuffixTextID));
  param->m_position = {x, y, z};
  param->m_rotation = {rotX, rotY, rotZ};
  param->m_isStationCard = true;
  param->m_creatureData = make<MonsterData>(row.monsterID, card->m_level, /*isCard=*/true, cardId,
                                            /*useTemplate=*/false, CardTeamType::MainTeam, card);
  param->m_pointType = PointType::PT_Card_Station;
  param->m_controllerType = ActorControllerType::CARD_CONTROLLER;
  param->m_machineType = ActorMachineType::CARDACTOR_MACHINE;
  param->m_campType = CampType::GreenCamp;
  SceneActor* actor = GameActorMgrHelper::Instance()->CreateCard(param);
  if (!actor) return;
  m_stationCardDic[cardId] = actor;
  CreateHeadTips(actor);
}

void ScenePropComponent::RemoveStationCard(int cardId) {
  SceneActor* actor = m_stationCardDic.valueOr(cardId, nullptr).get();
  m_stationCardDic.remove(cardId);
  if (!actor) return;
  HeadObjectSys::Instance()->RemoveActorTipEnum(actor);
  GameActorMgrHelper::Instance()->Destroy(actor->m_SerialID);
}

bool ScenePropComponent::IsStationCard(SceneActor* actor) const {
  const auto* card = dynamic_cast<CardActor*>(actor);
  return card && m_stationCardDic.contains(card->m_cardID);
}

void ScenePropComponent::CreateHeadTips(SceneActor* actor) {
  HeadObjectSys::Instance()->AddOrUpdateHeadTip(actor, HeadTipEnum::CardStation);
}

}  // namespace brelm
