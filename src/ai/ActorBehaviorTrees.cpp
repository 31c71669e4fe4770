// Which tree an actor gets, and how it is loaded.
#include "actors/SceneActor.h"
#include "actors/data/MonsterData.h"
#include "ai/ActorBehaviorComponent.h"
#include "ai/AiConstants.h"
#include "ai/BehaviorTreeAsset.h"
#include "ai/BehaviorTreeObjectPool.h"
#include "ai/BehaviorUpdateManager.h"
#include "ai/agent/BrBehaviorTree.h"
#include "battle/compete/AutoBattleSys.h"
#include "battle/teams/BattleTeamMgr.h"
#include "core/logging/Debugger.h"
#include "core/time/LockStep.h"
#include "engine/base/SharedLogic.h"
#include "engine/scene/SceneObject.h"
#include "engine/trees/TreeRuntime.h"
#include "lua/CSCallLua.h"
#include "lua/CacheLuaVariable.h"
#include "map/MapDatas.h"
#include "map/MapPoint.h"
#include "resources/loaders/AssetLoaderManager.h"
#include "schema/enums/SceneTriggerExecuteType.h"
#include "schema/tables/battle_modes.h"
#include "schema/tables/monsters.h"
#include "schema/tables/npcs.h"
#include "schema/tables/scene_triggers.h"
#include "tables/TableHelper.h"
#include "tables/TableLoader.h"

namespace brelm {
namespace {

bool isKnownTree(int aiNumber) { return BrBehaviorTree::Shared().m_treeVarDic.contains(aiNumber); }

/// How hard the present map is, on the types of maps that say so.
std::optional<int> mapValueFor(const SceneActor& actor) {
  constexpr int kDungeon = 5, kArena = 7, kRogueLike = 34;
  const CacheLuaVariable& map = CacheLuaVariable::Shared();
  switch (map.m_currentMapType) {
    case kRogueLike:
      return CacheLuaVariable::GetMapTypeState(MapKind::ROGUELIKEBATTLE) ? map.m_RogueLikeMapDiff : 0;
    case kArena:
      return (actor.attrCompCamp() == CampType::GreenCamp ? map.m_asyncPvpData : map.m_enemySyncPvpData).rank;
    case kDungeon:
      return map.m_isFuBenTrial ? AiTuning::Whole(AiConstant::TrialDifficulty) : map.m_currentMapDiff;
    default:
      return std::nullopt;
  }
}

std::optional<int> monsterOfTrigger(const ReqMapItem& item) {
  if (typeOf(item) == PointType::PT_Rendezvous || typeOf(item) == PointType::PT_Rendezvous_NotPassDoor)
    return item.m_id;
  const auto row = TableLoader::Instance()->GetEntry<ResSceneTriggerList>(item.m_triggerId);
  if (!row) return std::nullopt;
  const auto param = [&](int index) {
    return index < row->numParam.count() ? std::optional(row->numParam[index]) : std::nullopt;
  };
  switch (static_cast<SceneTriggerExecuteType>(row->type)) {
    case SceneTriggerExecuteType::UpdateInitMonster:
      return item.m_id;
    case SceneTriggerExecuteType::CreateMonster:
    case SceneTriggerExecuteType::CreateMonsterMaxNumTrigger:
      return param(0);
    case SceneTriggerExecuteType::StormCreateMonsterTrigger:
      return param(3);
    default:
      return std::nullopt;
  }
}

}  // namespace

// ---- The AI number

void ActorBehaviorComponent::SetAINumber(const List<int>& numbers) {
  const bool isMain = BattleTeamMgr::Instance()->CheckIsMainCard(GetOwner()->m_SerialID);
  if (m_isAutoBattle && isMain && CacheLuaVariable::GetMapTypeState(MapKind::CARDCOMPETE)) {
    AINumber = AiTuning::Whole(AiConstant::CardCompeteAINumber);
  } else if (m_isAutoBattle && !isMain && CacheLuaVariable::Shared().m_isMultiActorGame) {
    AINumber = m_md->m_followAINumber;
  } else if (CacheLuaVariable::GetMapTypeState(MapKind::ARENA) && !CSCallLua::GetAsyncPvpSecKill_Open() &&
             GetOwner()->attrCompCamp() != CampType::GreenCamp) {
    AINumber = AiTuning::Whole(AiConstant::ArenaDefenderAINumber);
  } else if (OffLinePlayer) {
    AINumber = m_md->m_hostingAINummber;
  } else {
    const int index = GetAINumberIndexByType();
    AINumber = numbers[index >= 0 && index < numbers.count() ? index : 0];
  }
}

int ActorBehaviorComponent::GetAINumberIndexByType() const {
  const SceneActor& actor = *GetOwner();
  if (actor.GetSceneActorType() == ActorType::Player && AutoBattleSys::Instance()->CanAutoState) {
    const SharedLogic::ForTheView onlyHere;
    if (actor.m_isMyCard) return 0;
  }
  const std::optional<int> value = mapValueFor(actor);
  if (!value) return 0;
  for (const auto& row : TableLoader::Instance()->GetTable<ResAISearchList>()) {
    if (row->ID->type == CacheLuaVariable::Shared().m_currentMapType && row->min <= *value && *value <= row->max)
      return row->aiidx;
  }
  return 0;
}

// ---- Loading

bool ActorBehaviorComponent::InitBehavior() {
  if (!m_md || m_md->m_aiNumber.empty()) return false;
  SetAINumber(m_md->m_aiNumber);
  if (AINumber == 0) return false;

  const bool elite = m_md->m_quality >= Constants::ELITE_MIN_QULITY;
  if (!isKnownTree(AINumber)) {
    // All clients of a lockstep battle must start it in the same frame.
    if (!LockStep::IsOn()) {
      LoadTreeAsync(elite);
      return true;
    }
    if (const auto asset = BehaviorTreeAsset::Load(concat(AINumber))) asset->Register(AINumber, elite);
  }
  LoadTreeSucCallBack();
  return true;
}

void ActorBehaviorComponent::LoadTreeAsync(bool elite) {
  // By the time it comes this component may serve another AI, or another actor: the tree is then only registered.
  const auto onLoaded = [self = Ptr(this), instancing = m_instancing, aiNumber = AINumber,
                         elite](const Ptr<Object>& loaded) {
    if (const auto asset = as<BehaviorTreeAsset>(loaded)) asset->Register(aiNumber, elite);
    if (self->m_instancing == instancing) self->LoadTreeSucCallBack();
  };
  AssetLoaderManager::Instance()->LoadAssetAsync(
      BehaviorTreeAsset::PathOf(concat(AINumber)),
      [onLoaded](const Ptr<Object>& asset, const std::string&, const Ptr<Object>&) { onLoaded(asset); }, nullptr,
      [onLoaded](EnumResoucesLoadError, const std::string&, const Ptr<Object>&) { onLoaded(nullptr); });
}

void ActorBehaviorComponent::LoadTreeSucCallBack() {
  if (!isKnownTree(AINumber)) return Debugger::Log(concat("no have this behavior tree !!! ---", AINumber));
  if (m_aiAgent) return;
  m_AIBehavior = BehaviorUpdateManager::Instance()->GetBehaviorObject();
  m_aiAgent = m_AIBehavior->component<BrBehaviorTree>();
  m_btloadSuc = true;
  m_aiAgent->BaseInitBehavior(*this);
  if (m_enableAI) OnStartBehavior();
}

// ---- Before the battle

void ActorBehaviorComponent::PreloadAITree(const Ptr<ReqMap>& mapinfo) {
  OrderedSet<int> seen;
  for (const Ptr<ReqMapItem>& item : mapinfo->m_mapItemList) {
    if (!seen.add(item->m_id)) continue;
    if (typeOf(*item) == PointType::PT_Monster || typeOf(*item) == PointType::PT_NPC) {
      LoadMonsterAITree(item->m_id);
    } else if (item->m_isTrigger) {
      PreLoadSceneTriggerAITree(item);
    }
  }
  for (const int npcID : MapDatas::Instance()->GetSceneNpcID(CacheLuaVariable::Shared().m_currentMapId)) {
    if (const auto npc = TableLoader::Instance()->GetEntry<ResNPCList>(npcID)) LoadMonsterAITree(npc->monsterID);
  }
  TreeRuntime::get().fillTaskPools();
}

void ActorBehaviorComponent::PreLoadSceneTriggerAITree(const Ptr<ReqMapItem>& mapItem) {
  if (const std::optional<int> monsterID = monsterOfTrigger(*mapItem)) LoadMonsterAITree(*monsterID);
}

void ActorBehaviorComponent::LoadMonsterAITree(int monsterID) {
  const Ptr<ResMonster> row = TableHelper::GetResMonster(monsterID);
  if (!row) return;
  const bool elite = row->quality >= Constants::ELITE_MIN_QULITY;
  for (const int aiNumber : row->aiNumber) {
    if (aiNumber == 0) continue;
    if (isKnownTree(aiNumber)) {
      BehaviorTreeObjectPool::InitPool(aiNumber, elite);
    } else if (const auto asset = BehaviorTreeAsset::Load(concat(aiNumber))) {
      asset->Register(aiNumber, elite);
    }
  }
}

}  // namespace brelm
