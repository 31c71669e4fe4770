#include "battle/triggers/ConditionTriggerHandles.h"
#include "actors/kinds/NPCActor.h"
#include "battle/Fight.h"
#include "core/text/TextData.h"
#include "core/time/TimerSys.h"
#include "engine/base/Random.h"
#include "engine/base/SharedLogic.h"
#include "map/MapTools.h"
#include "schema/tables/monsters.h"
#include "schema/tables/scene_triggers.h"
#include "tables/TableHelper.h"

namespace brelm {

void BaseConditionTriggerHandle::Init() {
  EventSys::AddHandler(EEventType::Dungeon_End, bind(this, &BaseConditionTriggerHandle::HandleDungeonEnd));
}

void BaseConditionTriggerHandle::ClearTimer() {
  for (const int timer : std::exchange(m_timerList, {})) {
    if (const auto& timers = TimerSys::InstanceIfExists()) timers->RemoveTimerEvt(timer);
  }
}

void BaseConditionTriggerHandle::Process(const ConditionTriggerConfig& row, BaseSceneActor* target) {
  const SharedLogic::ForTheView onlyShown;
  if (Random::range(0, 100) >= row->effectRate) return;
  if (row->delayTime < 1) return Execute(row, target);
  const auto later = [this, row, who = LifePtr<BaseSceneActor>(target)](int timer) {
    m_timerList.remove(timer);
    Execute(row, who);
  };
  m_timerList.add(TimerSys::Instance()->AddTimerEventByLeftTime(weakly(this, later), row->delayTime * 0.001f));
}

void BaseConditionTriggerHandle::Execute(const ConditionTriggerConfig& row, BaseSceneActor* target) {
  constexpr int kBubbleOfTarget = 1, kBubbleOfHero = 2, kMonsterNotice = 3, kNoticeStyle = 3;
  if (row->eventType == kBubbleOfTarget)
    EventSys::AddEventNow(EEventType::PlotBubble, box(row->eventTypeParam), target);
  if (row->eventType == kBubbleOfHero)
    EventSys::AddEventNow(EEventType::PlotBubble, box(row->eventTypeParam), Fight::Hero());
  if (row->eventType != kMonsterNotice) return;
  const auto monster = TableHelper::GetResMonster(row->eventTypeParam);
  if (!monster) return Log::error(concat("monster not exist, id:", row->eventTypeParam));
  const std::string notice = TextData::GetText(EnumText::JingZhou_MonsterAppear, {monster->name.str()});
  EventSys::AddEventNow(EEventType::UI_Msg_NoticeText, box(notice), box(kNoticeStyle));
}

/// An event that was queued on a map can come when the map has been left.
bool BaseConditionTriggerHandle::HasFlow() { return bool(Fight::State()); }

List<BaseConditionTriggerHandle::ConditionTriggerConfig> BaseConditionTriggerHandle::RowsOfThisState(
    bool minusOneIsAny) const {
  if (!HasFlow() || !isOnMap(MapKind::SINGLEDUNGEON)) return {};
  const auto fits = [&](int wanted, int current) { return wanted == current || (minusOneIsAny && wanted == -1); };
  List<ConditionTriggerConfig> rows = m_TypeResInfo;
  rows.removeIf([&](const ConditionTriggerConfig& row) {
    const List<int>& wanted = row->conditionParam;
    return wanted[0] != Fight::Map().m_currentMapId || !fits(wanted[1], Fight::State()->pass) ||
           !fits(wanted[2], Fight::State()->batch);
  });
  return rows;
}

void EnterSingleFubenHandle::EventHandler(EventArg, EventArg) {
  for (const auto& row : walk(m_TypeResInfo)) {
    if (row->conditionParam[0] == Fight::Map().m_currentMapId) Process(row);
  }
}

void SingleFubenMeetMonsterHandle::EventHandler(EventArg actor, EventArg) {
  for (const auto& row : RowsOfThisState(false)) {
    if (auto* monster = argAs<BaseSceneActor>(actor); Fight::IsMonster(monster, row->conditionParam[3]))
      Process(row, monster);
  }
}

void SingleFubenMonsterDeadHandle::EventHandler(EventArg actor, EventArg) {
  for (const auto& row : RowsOfThisState(true)) {
    if (auto* monster = argAs<SceneActor>(actor); Fight::IsMonster(monster, row->conditionParam[3]))
      Process(row, monster);
  }
}

void SingleFubenMonsterHpChangeHandle::EventHandler(EventArg actor, EventArg) {
  auto* monster = argAs<BaseSceneActor>(actor);
  for (const auto& row : RowsOfThisState(true)) {
    if (!Fight::IsMonster(monster, row->conditionParam[3])) continue;
    const int64_t health = monster->GetMonsterData()->m_currentHP(),
                  most = monster->GetMonsterData()->m_maxHP().scalarL();
    const bool isLow =
        most > 0 && 100.0 * static_cast<double>(health) / static_cast<double>(most) < row->conditionParam[4];
    if (isLow && m_CantShowActorSeq.emplace(monster->m_SerialID, row->ID).second) Process(row, monster);
  }
}

void SingleFubenChangeBatchPass::EventHandler(EventArg, EventArg) {
  for (const auto& row : RowsOfThisState(true)) {
    if (row->conditionParam[0] == MapTools::GetIntMapPropValueByFucName("GetCurrentLevelId")) Process(row);
  }
}

void SingleFubenDeathCountHandle::Init() {
  BaseConditionTriggerHandle::Init();
  EventSys::AddHandler(EEventType::Dungeon_Start, bind(this, &SingleFubenDeathCountHandle::HandleDungeonStart));
}

void SingleFubenDeathCountHandle::EventHandler(EventArg, EventArg) {
  if (!HasFlow()) return;
  ++deathCount;
  if (!isOnMap(MapKind::SINGLEDUNGEON, MapKind::EXPERIENCEFIGHT)) return;
  for (const auto& row : walk(m_TypeResInfo)) {
    if (row->conditionParam[0] == Fight::Map().m_currentMapId && row->conditionParam[1] == deathCount) Process(row);
  }
}

void FengYaoBossGetOwner::EventHandler(EventArg actor, EventArg) {
  for (const auto& row : walk(m_TypeResInfo)) {
    const int wanted = row->conditionParam[0];
    if (wanted == -1 || Fight::IsMonster(argAs<NPCActor>(actor), wanted)) Process(row, argAs<SceneActor>(actor));
  }
}

}  // namespace brelm
