#include "battle/triggers/conditions/CountConditions.h"
#include "ai/ActorBehaviorTools.h"
#include "battle/Fight.h"
#include "battle/statistics/CFightInfoSys.h"
#include "battle/teams/BattleTeamMgr.h"
#include "battle/triggers/kinds/monsters/SceneRendezvousTrigger.h"
#include "engine/base/SharedLogic.h"
#include "lua/calls/ScenarioCalls.h"
#include "schema/enums/PointType.h"
#include "schema/map/map_file.h"
#include "schema/tables/scene_triggers.h"

namespace brelm {

namespace {

/// Null unless the parameter is an actor with monster data.
const BaseSceneActor* monsterIn(EventArg arg) {
  const auto* actor = argAs<BaseSceneActor>(arg);
  return actor && actor->GetMonsterData() ? actor : nullptr;
}

/// Without bodies: the last one's death must find nobody left.
int countEnemies(const List<SceneActor*>& actors, bool settlementOnly) {
  return static_cast<int>(std::ranges::count_if(actors, [&](const SceneActor* actor) {
    return actor->pointType() == PointType::PT_Monster && Fight::IsAlive(actor) &&
           (!settlementOnly || (actor->GetMonsterData() && actor->GetMonsterData()->m_SettlementMonster));
  }));
}

std::map<int, int> readStormWaves() {
  constexpr int kMonster = 3;
  std::map<int, int> waves;
  for (const auto& row : TableLoader::Instance()->GetTable<ResSceneTriggerList>()) {
    if (row->type == static_cast<int>(SceneTriggerExecuteType::StormCreateMonsterTrigger) &&
        row->numParam.count() > kMonster)
      waves.emplace(row->numParam[0], row->numParam[kMonster]);
  }
  return waves;
}

const CFightInfoSys& statistics() { return *CFightInfoSys::Instance(); }

}  // namespace

bool KillTally::Note(const BaseSceneActor& dead, int quality) {
  const MonsterData& data = *dead.GetMonsterData();
  if (quality != 0 && data.m_quality != quality) return false;
  m_dead[quality][dead.m_SerialID] = data.m_SettlementMonster;
  return true;
}

int KillTally::Count(int quality, bool settlementOnly) const {
  int count = 0;
  if (const auto* dead = m_dead.get(quality)) {
    for (const auto& [serialID, isSettlement] : *dead) count += isSettlement || !settlementOnly;
  }
  return count;
}

bool CheckKillNumMonsterCondition::Holds(const Question& q) {
  const BaseSceneActor* dead = monsterIn(q.param1);
  if (dead && !m_kills.Note(*dead, q.Number(0))) return false;
  const int count = m_kills.Count(q.Number(0), !q.Text(0).empty());
  if (dead) q.trigger.UpdateTaskKillCount(count, 0);
  return count >= q.Number(1);
}

void CheckKillNumMonsterConditionNew::CountKillObj::CleanStormData() {
  kills = {};
  if (m_dungeonTask) std::exchange(m_dungeonTask, nullptr)->ReleaseEvent();
}

void CheckKillNumMonsterConditionNew::CountKillObj::Release() {
  CleanStormData();
  EventSys::RemoveHander(this);
}

void CheckKillNumMonsterConditionNew::CountKillObj::OnDungeonStart(EventArg, EventArg) {
  isOnMap(MapKind::STORM) ? CleanStormData() : Release();
}

void CheckKillNumMonsterConditionNew::Release() {
  for (const auto& [id, counter] : std::exchange(m_diffTriggerKillDic, {})) counter->Release();
}

bool CheckKillNumMonsterConditionNew::Holds(const Question& q) {
  const int quality = q.Number(0), task = q.Number(2), bar = q.Number(3);
  if (task > 0 && !q.MayAskAboutOwnPlayer()) return false;
  Ptr<CountKillObj> counter = m_diffTriggerKillDic.valueOr(q.TriggerID(), nullptr);
  if (!counter) {
    counter = m_diffTriggerKillDic[q.TriggerID()] = make<CountKillObj>();
    EventSys::AddHandler(EEventType::Dungeon_Start, bind(counter, &CountKillObj::OnDungeonStart));
  }
  if (task > 0 && !counter->m_dungeonTask) counter->m_dungeonTask = DungeonTaskParam::Follow(task);
  if (task > 0 && !counter->m_dungeonTask->m_startCount) return false;

  const BaseSceneActor* dead = monsterIn(q.param1);
  if (dead && !counter->kills.Note(*dead, quality)) return false;
  const int count = counter->kills.Count(quality, !q.Text(0).empty());
  if (dead && task > 0) {
    q.trigger.UpdateTaskKillCount(count, task);
    const auto event =
        quality != 0 ? EEventType::Trigger_KillMonsterNum_Msg : EEventType::Trigger_KillAllMonsterNum_Msg;
    EventSys::AddEventNow(event, box(Vector3(float(count), float(quality), float(task))));
  }
  if (dead && bar > 0) EventSys::AddEventNow(EEventType::UI_Msg_UpdateProgressBarKillCount, box(count), box(bar));
  return count >= q.Number(1);
}

bool CheckKillMonsterCondition::Holds(const Question& q) {
  if (const auto* dead = argAs<SceneActor>(q.param1)) {
    if (q.Number(2) != 0 && dead->m_reqMapItem && dead->m_reqMapItem->m_uid != q.Number(2)) return false;
    const int count = ++killMonsterNum[{&q.trigger, Fight::MonsterID(dead)}];
    if (Fight::IsMonster(dead, q.Number(0))) q.trigger.UpdateTaskKillCount(count, 0);
  }
  return killMonsterNum[{&q.trigger, q.Number(0)}] >= q.Number(1);
}

bool CheckKilledNumInTimeCondition::Holds(const Question& q) {
  if (!q.MayAskAboutOwnPlayer()) return false;
  const SharedLogic::ForTheView onlyShown;
  const int kills = q.Number(1);
  if (!achieveTimes.contains(kills)) {
    if (statistics().m_finishLevelData().m_killMonsterCount < kills) return false;
    achieveTimes[kills] = CSCallLua::ScenarioSys_GetFubenTime();
  }
  return (q.Number(0) * 0.001f >= achieveTimes[kills]) != (q.Number(2) == 1);
}

std::optional<int> CheckEnemyNumCondition::LimitOf(const Question& q, bool isRendezvous) {
  const List<int>& numbers = isRendezvous ? q.trigger.reqMapItem()->m_customInts : q.config.NumParam;
  if (const int index = isRendezvous ? 1 : 0; index < numbers.count()) return numbers[index];
  if (!std::exchange(m_isNoticedError, true)) {
    Log::error(concat("CheckEnemyNumCondition::CheckCondition()_", isRendezvous ? 0 : 1,
                      " 配置错误!!! triggerID:", q.TriggerID(), " mapID:", Fight::Map().m_currentMapId));
  }
  return std::nullopt;
}

bool CheckEnemyNumCondition::Holds(const Question& q) {
  const bool isRendezvous = q.trigger.m_resSceneTrigger()->Is(SceneTriggerExecuteType::SceneRendezvousTrigger);
  const std::optional<int> limit = LimitOf(q, isRendezvous);
  const auto& players = BattleTeamMgr::Instance()->GetAllPlayerMainCards();
  if (!limit || *limit == INT32_MAX || players.empty()) return false;

  const bool settlementOnly = !q.Text(0).empty();
  int count = q.Number(1) == 0 ? countEnemies(Fight::Actors().GetEnemys(players[0]), settlementOnly) : 0;
  for (int i = 1; q.Number(i) != 0; ++i)
    count += countEnemies(Fight::Actors().GetActorsByMonsterID(q.Number(i)), settlementOnly);
  return count - (isRendezvous ? SceneRendezvousTrigger::rendezvoused() : 0) <= *limit;
}

bool StormCreateMonsterCondition::Holds(const Question& q) {
  constexpr int kFirstOfCycle = 2;
  const SceneTriggerConfig& own = *q.trigger.m_resSceneTrigger();
  if (!own.Is(SceneTriggerExecuteType::StormCreateMonsterTrigger)) return false;
  const int wave = own.numParam[0];
  Log::error(concat("暴风Condition Index = ", wave));
  if (!m_stormWaves) m_stormWaves = readStormWaves();
  const auto isThin = [&](int index) {
    const int alive =
        m_stormWaves->contains(index) ? Fight::Actors().GetActorsByMonsterID(m_stormWaves->at(index)).count() : 0;
    return alive > 0 && alive <= own.numParam[2];
  };
  return (wave == kFirstOfCycle && !m_stormWaves->empty() && isThin(m_stormWaves->rbegin()->first)) || isThin(wave - 1);
}

bool CheckHuixingBatchCondition::Holds(const Question& q) {
  const List<int>& numbers = q.trigger.m_resSceneTrigger()->condition[0]->NumParam;
  // All clients of a lockstep battle count the enemies of the same player.
  const auto& players = BattleTeamMgr::Instance()->GetAllPlayerMainCards();
  const SceneActor* player = Fight::IsLockStep() && !players.empty() ? players[0] : Fight::Hero();
  return !numbers.empty() && player && countEnemies(Fight::Actors().GetEnemys(player), false) <= numbers[0];
}

bool CheckMonsterNumCondition::Holds(const Question& q) {
  constexpr int kMonsters = 2;
  const int id = q.Number(1);
  const int count = q.Number(0) == kMonsters ? Fight::CountAlive(id) : Fight::Actors().GetCollectByID(id).count();
  return ActorBehaviorTools::Compare(count, q.Number(2), static_cast<Operation>(q.Number(3)));
}

bool CheckPlayerBeHitTimes::Holds(const Question& q) {
  return q.MayAskAboutOwnPlayer() && statistics().GetPlayerBeHitTimes() >= q.Number(0);
}

bool CheckCastSkillCondition::Holds(const Question& q) {
  return statistics().GetPassCastSkillTimes(q.Number(0)) >= q.Number(1);
}

bool CheckDamageBlockSuccTimesCondition::Holds(const Question& q) {
  return q.MayAskAboutOwnPlayer() && statistics().GetPassDamageBlockSuccessTimes(q.Number(1)) >= q.Number(0);
}

bool CheckGuardCountCondition::Holds(const Question& q) { return statistics().GetPassGuardCount() >= q.Number(0); }

bool CheckPlayerKillQualityNumCondition::Holds(const Question& q) {
  return q.MayAskAboutOwnPlayer() && statistics().GetPlayerKillMonsterQualityCount(q.Number(0)) >= q.Number(1);
}

}  // namespace brelm
