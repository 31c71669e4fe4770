/*
 * Runs a box on the map that answers contacts by its point's type: it reports cards in a battle
 * field, makes the hero dismount, or keeps riders out. For the last type the box changes between
 * trigger and wall as the hero mounts and dismounts. A count shared by all areas lets overlapping
 * ranges act as one, with a single enter and a single exit event. OnLoadRes notes the asset's
 * layer and trigger flag before they are changed, and OnDisable and OnUnLoadRes put them back.
 */
#include "map/props/kinds/SceneArea.h"

#include "actors/GameActorMgr.h"
#include "actors/kinds/CardActor.h"
#include "actors/presentation/ActorMountComponent.h"
#include "core/events/EventSys.h"
#include "core/settings/LayerConstants.h"
#include "core/time/LockStep.h"
#include "engine/physics/BoxCollider.h"
#include "engine/scene/SceneObject.h"
#include "map/MapDatas.h"
#include "map/MapPoint.h"

namespace brelm {

std::string SceneArea::resPath() const { return MapElement(IsTeamArena() ? "rangetrigger" : "scenetrigger"); }

Ptr<BoxCollider> SceneArea::m_Collider() const {
  return gameObject() ? gameObject()->component<BoxCollider>() : nullptr;
}

void SceneArea::OpenTrigger(bool isOpen) {
  const auto box = m_Collider();
  // The ground is worked out again only when the box really changes, so repeated ride events cost
  // nothing.
  if (!box || box->isTrigger == isOpen) return;
  box->isTrigger = isOpen;
  // Walkers look for walls only where the ground tells of some.
  MapDatas::UpdateColliderAreaDataByColliders({box});
}

// ---- Coming and going

void SceneArea::OnLoadRes() {
  const auto area = gameObject();
  if (!area) return;
  // Must be read before the layer is set below, or unloading would put back the changed one.
  m_assetLayer = area->layer();
  m_assetIsTrigger = m_Collider() && m_Collider()->isTrigger;
  if (typeOf(*m_reqItem) == PointType::PT_RTPVPSafeArea) area->setLayer(LayerConstants::SafeArea());
}

void SceneArea::OnEnable() {
  SceneProp::OnEnable();
  const auto area = gameObject();
  if (!area) return;
  const PointType type = typeOf(*m_reqItem);
  if (type == PointType::PT_PvpBattleField) area->setName(concat("PvpBattleField_", m_reqItem->m_id));
  if (type == PointType::PT_StopRideRange) area->setName(concat("StopRideRange_", m_reqItem->m_id));
  if (type == PointType::PT_CantRideRange) {
    area->setName(concat("CantRideRange_", m_reqItem->m_id));
    EventSys::AddHandler(EEventType::UI_Msg_rideSwithFinish, bind(this, &SceneArea::OnRideSwitch));
  }
  PlaceAtPoint();
  const SceneActor* hero = type == PointType::PT_CantRideRange ? GameActorMgr::Instance()->GetHero() : nullptr;
  // The ride event tells only of later changes, so the present state is taken here: a mounted hero
  // meets a wall, one on foot an open box.
  if (hero && hero->mountComponent) OpenTrigger(!hero->mountComponent->IsMounting());
  AddTrigger(area);
}

// Also gives back this range's share of the count, so that a range switched off with the hero
// inside can still send the exit event.
void SceneArea::OnDisable() {
  SceneProp::OnDisable();
  OpenTrigger(m_assetIsTrigger);
  while (!m_counted.empty()) Uncount(m_counted.back().get());
}

void SceneArea::OnUnLoadRes() {
  SceneProp::OnUnLoadRes();
  m_counted.clear();
  if (!gameObject()) return;
  OpenTrigger(m_assetIsTrigger);
  gameObject()->setLayer(m_assetLayer);
}

// A value of 0 opens the range; any other makes it a wall.
void SceneArea::OnRideSwitch(const Ptr<Object>& isRiding, const Ptr<Object>&) { OpenTrigger(toInt64(isRiding) == 0); }

// ---- Contacts

void SceneArea::HandleInTriggerLogic(SceneActor* actor, ScenePropTrigger&) {
  if (!dynamic_cast<CardActor*>(actor)) return;
  const PointType type = typeOf(*m_reqItem);
  if (type == PointType::PT_PvpBattleField) {
    EventSys::AddEventNow(EEventType::PlayerEnterStronghold, actor, box(true));
  } else if (type == PointType::PT_StopRideRange && actor->m_isHero()) {
    // Not by the key of the ride skill, which would end his way. In a shared battle the others would not learn of it.
    if (actor->mountComponent && !LockStep::IsOn()) actor->mountComponent->Dismount();
    EventSys::AddEventNow(EEventType::UI_Msg_EnterStopRide, actor);
  } else if (type == PointType::PT_CantRideRange && actor->m_isHero()) {
    m_counted.add(actor);
    // Only the step from 0 to 1 sends the event: a hero in two overlapping ranges brings the count
    // to 2 and is announced once.
    if (Shared().m_enterCantRideRangeCount++ == 0) EventSys::AddEventNow(EEventType::UI_Msg_EnterCantRide, actor);
  }
}

void SceneArea::HandleTriggerExitLogic(SceneActor* actor, ScenePropTrigger&) {
  if (!dynamic_cast<CardActor*>(actor)) return;
  const PointType type = typeOf(*m_reqItem);
  if (type == PointType::PT_PvpBattleField) EventSys::AddEventNow(EEventType::PlayerEnterStronghold, actor, box(false));
  if (type == PointType::PT_StopRideRange && actor->m_isHero())
    EventSys::AddEventNow(EEventType::UI_Msg_ExitStopRide, actor);
  // Does nothing for the other types, as only a range without riding puts anyone into m_counted.
  Uncount(actor);
}

/// Who is destroyed in the range never leaves it.
void SceneArea::UpdateLogic() { Uncount(nullptr); }

// Looks for the actor by pointer and takes out one entry at most. Called with null, it finds an
// entry whose actor no longer exists.
void SceneArea::Uncount(SceneActor* actor) {
  const auto counted = std::ranges::find(m_counted, actor, [](const auto& one) { return one.get(); });
  if (counted == m_counted.end()) return;
  m_counted.erase(counted);
  int& count = Shared().m_enterCantRideRangeCount;
  // From 2 to 1 nothing is sent, from 1 to 0 the exit event. The test against 0 keeps the count
  // from going negative when it was reset while this range still had entries.
  if (count > 0 && --count == 0) EventSys::AddEventNow(EEventType::UI_Msg_ExitCantRide, actor);
}

}  // namespace brelm
