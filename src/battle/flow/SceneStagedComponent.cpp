#include "battle/flow/SceneStagedComponent.h"
#include "battle/Fight.h"
#include "battle/statistics/CFightInfoSys.h"
#include "battle/triggers/SceneTriggerComponent.h"
#include "map/MapPoint.h"
#include "map/props/ScenePropComponent.h"
#include "map/props/kinds/SceneDoor.h"

namespace brelm {

SceneStagedComponent::SceneStagedComponent() = default;
SceneStagedComponent::~SceneStagedComponent() = default;

void SceneStagedComponent::Leave() {
  SceneModeComponent::Leave();
  m_doors.clear();
  m_refreshMonster.clear();
}

// ---- Moving on

void SceneStagedComponent::NextState() {
  SceneBaseMonsterComponent::NextState();
  const int next = IndexOfState(*m_state) + 1;
  if (next < m_stateList.count()) MoveTo(m_stateList[next]);
}

void SceneStagedComponent::NextPass() {
  SceneBaseMonsterComponent::NextPass();
  const auto next = std::ranges::find_if(m_stateList, [&](const Stage& stage) { return stage.pass > m_state->pass; });
  if (next != m_stateList.end()) MoveTo(*next);
}

void SceneStagedComponent::MoveTo(const Stage& stage) {
  SetState(stage.pass, stage.batch);
  CheckGameState();
  AnnounceMove();
}

void SceneStagedComponent::AnnounceMove() {
  EventSys::AddEvent(EEventType::SceneMoveToNextState, m_state);
  EventSys::AddEventNow(EEventType::Log_ToNextState, box(m_state->pass), box(m_state->batch));
}

void SceneStagedComponent::CheckGameState() {
  if (IndexOfState(*m_state) < 0) return;
  if (OpenDoors()) return StandByOrFight();
  BeginFight();
}

// ---- Doors

void SceneStagedComponent::InitDoors() {
  m_doors.clear();
  const auto& props = Fight::Map().m_propComponent;
  const auto* doors = props ? props->GetPropList(PointType::PT_Door) : nullptr;
  if (!doors) return;
  for (const Ptr<SceneProp>& prop : *doors) {
    List<Ptr<SceneDoor>>& ofPass = m_doors[prop->reqItem()->m_pass];
    if (const Ptr<SceneDoor> door = as<SceneDoor>(prop)) ofPass.add(door);
  }
}

bool SceneStagedComponent::OpenDoors() {
  const auto* doors = m_doors.get(m_state->pass);
  if (!doors) return false;
  for (const Ptr<SceneDoor>& door : *doors) door->OpenDoor();
  return true;
}

bool SceneStagedComponent::HasTriggerDoor() const {
  return std::ranges::any_of(MapItemsAtState(m_state), [](const Ptr<ReqMapItem>& item) {
    return typeOf(*item) == PointType::PT_Door && item->m_triggerType != 0;
  });
}

void SceneStagedComponent::StandByOrFight() {
  if (!HasTriggerDoor()) return Fight::SetLevel(ELevelStateType::Level_Normal);
  Fight::SetLevel(ELevelStateType::Level_MonsterStandBy);
  NextMonster(true);
}

// ---- Monsters

void SceneStagedComponent::BeginFight() {
  if (!CFightInfoSys::Instance()->CheckDungeonIsFinish()) Fight::SetLevel(ELevelStateType::Level_Normal);
  NextMonster(false);
}

void SceneStagedComponent::NextMonster(bool isAhead) {
  const int index = IndexOfState(*m_state), last = m_stateList.count() - 1;
  if (index == last && !IsLooping()) {
    RefreshStateMonster(*m_state, !isAhead);
    return;
  }
  if (isAhead && index == last) return;

  const Stage& stage = m_stateList[isAhead ? index + 1 : index];
  const auto target = make<GamePassState>(stage.pass, stage.batch);
  const bool hasMonsters = std::ranges::any_of(DrawMonsters(target), [](const Ptr<ReqMapItem>& item) {
    return typeOf(*item) == PointType::PT_Monster || typeOf(*item) == PointType::PT_NPC;
  });
  if (hasMonsters) RefreshStateMonster(*target, !isAhead);
}

SceneStagedComponent::MapItems SceneStagedComponent::DrawMonsters(const Ptr<GamePassState>& target) {
  return GetRandomBossItems(target);
}

bool SceneStagedComponent::RefreshStateMonster(const GamePassState& state, bool announce) {
  const bool isNew = m_refreshMonster.add(state.GetHashCode());
  if (isNew) Fight::Creator().InitNewMonster(state.pass, state.batch);
  if (announce) EventSys::AddEvent(MonstersAnnouncement(), box(state.pass), box(state.batch));
  return isNew;
}

bool SceneStagedComponent::IsLooping() const {
  const auto& triggers = Fight::Map().m_triggerComponent;
  return triggers && triggers->checkIsLoopCreateMonster(m_state->batch, m_state->pass);
}

}  // namespace brelm
