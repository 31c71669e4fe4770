/*
 * Turns contacts with a box into events for the dungeon, or into the battle's next state. Physical
 * contacts arrive in HandleInTrigger and those of the battle logic in HandleInTriggerLogic; both
 * need the point to be active in the current state and end in Fire, which sorts them by trap type.
 * Only the trigger that moves the battle on is held to a single firing, until OnEnable or a
 * waiting event arms it again.
 */
#include "map/props/kinds/SceneCollider.h"

#include "actors/data/MonsterData.h"
#include "actors/kinds/CardActor.h"
#include "battle/flow/SceneBaseMonsterComponent.h"
#include "battle/teams/BattleTeamMgr.h"
#include "core/events/EventSys.h"
#include "core/time/LockStep.h"
#include "core/tools/BrelmTools/Diagnostics.h"
#include "engine/physics/BoxCollider.h"
#include "engine/scene/SceneObject.h"
#include "lua/CacheLuaVariable.h"
#include "map/MapPoint.h"

namespace brelm {

namespace {

// Values of `m_trapType`; any other means the player's hero.
constexpr int kForAnybody = 0, kForListedMonsters = 1;
/// The value of `m_triggerType` that moves the battle on.
constexpr int kNextStateTrigger = 33;

}  // namespace

std::string SceneCollider::resPath() const {
  return typeOf(*m_reqItem) == PointType::SceneTriggerCollider ? MapElement("SceneTriggerCollider") : "";
}

Ptr<BoxCollider> SceneCollider::Collider() const {
  return gameObject() ? gameObject()->component<BoxCollider>() : nullptr;
}

// Asked at each call, so the box belongs to the battle logic just while lockstep is on.
bool SceneCollider::CheckIsLogicCollider(const ScenePropTrigger&) const { return LockStep::IsOn(); }

void SceneCollider::OnEnable() {
  SceneProp::OnEnable();
  m_fired = false;
  EventSys::AddHandler(EEventType::EnterDungeonWaitBattle, bind(this, &SceneCollider::OnWaitBattle));
  if (!gameObject()) return;
  PlaceAtPoint();
  AddTrigger(gameObject());
}

void SceneCollider::OnWaitBattle(const Ptr<Object>& isWaiting, const Ptr<Object>&) {
  // A missing value leaves the flag alone; only an explicit 0 arms the collider again.
  if (isWaiting && toInt64(isWaiting) == 0) m_fired = false;
}

void SceneCollider::HandleInTrigger(const Ptr<engine::Collider>& other, const Ptr<SceneObject>&) {
  if (SceneActor* actor = ActorOf(other); actor && IsActiveInCurState()) Fire(*actor);
}

void SceneCollider::HandleInTriggerLogic(SceneActor* actor, ScenePropTrigger&) {
  if (!actor || !IsActiveInCurState()) return;
  if (LockStep::IsLogging())
    LockStep::Log("TriggerCollider", actor->m_uniqueID, " ", m_reqItem->m_id, BrelmTools::GetStackInfo(15));
  Fire(*actor);
}

void SceneCollider::Fire(SceneActor& actor) {
  const ReqMapItem& point = *m_reqItem;
  const auto pointID = box(point.m_id), actorID = box(actor.m_SerialID);
  // With 12 and 15 in m_customInts, the type for listed monsters fires for monster 12 but not for
  // 13, nor for an actor without monster data. Neither of these two types looks at m_fired, so
  // they answer each contact.
  if (point.m_trapType == kForAnybody || point.m_trapType == kForListedMonsters) {
    const auto& monster = actor.GetMonsterData();
    if (point.m_trapType == kForAnybody || (monster && point.m_customInts.contains(monster->m_ID)))
      EventSys::AddEventNow(EEventType::SceneTrigger_Collider, pointID, actorID);
    return;
  }

  if (!dynamic_cast<CardActor*>(&actor) || !BattleTeamMgr::Instance()->CheckIsMainCard(actor.m_SerialID)) return;
  // Sent for each contact of a main card, even after the battle has been moved on.
  EventSys::AddEvent(EEventType::ScenePlayerCollider, pointID, actorID);
  if (m_fired) return;
  if (point.m_triggerType != kNextStateTrigger)
    return EventSys::AddEvent(EEventType::SceneTrigger_Collider, pointID, actorID);
  // Set before NextState runs, so that a contact reported in the course of it cannot move the
  // battle on a second time.
  m_fired = true;
  CacheLuaVariable::Shared().m_monsterComponent->NextState();
}

}  // namespace brelm
