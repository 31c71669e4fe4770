#include "map/props/kinds/SceneRanges.h"

#include "actors/SceneActor.h"
#include "combat/buffs/ActorBuffAddEvent.h"
#include "combat/buffs/ActorBuffComponent.h"
#include "core/events/EventSys.h"
#include "engine/physics/SphereCollider.h"
#include "engine/scene/SceneObject.h"
#include "map/MapPoint.h"

namespace brelm {

void SceneSphereRange::OnEnable() {
  SceneProp::OnEnable();
  if (!gameObject()) return;
  if (const auto sphere = gameObject()->component<SphereCollider>()) sphere->radius = m_reqItem->m_areaRedius;
  PlaceAtPoint();
  AddTrigger(gameObject());
}

SceneActor* SceneSphereRange::GetSceneActor(const Ptr<Collider>& collider) {
  return collider && collider->object()->tag() == "Player" ? ActorOf(collider) : nullptr;
}

// ---- Stop ranges

bool SceneStopRange::IsCanEnter(const Ptr<Collider>& collider) {
  const SceneActor* actor = GetSceneActor(collider);
  return actor && actor->m_isMyCard;
}

void SceneStopRange::HandleInTrigger(const Ptr<Collider>& other, const Ptr<SceneObject>&) {
  if (IsCanEnter(other)) EventSys::AddEventNow(EEventType::UIStopRange, nullptr, ActorOf(other));
}

void SceneStopRange::HandleTriggerExit(const Ptr<Collider>& other, const Ptr<SceneObject>&) {
  if (IsCanEnter(other)) EventSys::AddEventNow(EEventType::UIExitStopRange);
}

// ---- Buff ranges

std::string SceneRangeAreaBuff::resPath() const {
  return typeOf(*m_reqItem) == PointType::PT_RANGE_BUFF ? MapElement("stoprange") : "";
}

void SceneRangeAreaBuff::HandleTriggerEnter(const Ptr<Collider>& other, const Ptr<SceneObject>&) {
  if (SceneActor* actor = GetSceneActor(other))
    actor->HandleAddTargetBuff({.m_targetActor = actor, .m_buffId = m_reqItem->m_range_buffId});
}

void SceneRangeAreaBuff::HandleTriggerExit(const Ptr<Collider>& other, const Ptr<SceneObject>&) {
  if (SceneActor* actor = GetSceneActor(other); actor && actor->buffComponent)
    actor->buffComponent->RemoveBuffByID(m_reqItem->m_range_buffId);
}

}  // namespace brelm
