#include "map/props/kinds/SceneRanges.h"

#include "actors/SceneActor.h"
#include "combat/buffs/ActorBuffAddEvent.h"
#include "combat/buffs/ActorBuffComponent.h"
#include "core/events/EventSys.h"
#include "core/time/LockStep.h"
#include "engine/physics/SphereCollider.h"
#include "engine/scene/SceneObject.h"
#include "lua/CacheLuaVariable.h"
#include "map/MapPoint.h"
#include "map/props/ScenePropComponent.h"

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

bool SceneRangeAreaBuff::CheckIsLogicCollider(const ScenePropTrigger&) const { return LockStep::IsOn(); }

SceneActor* SceneRangeAreaBuff::HeroIn(SceneActor* actor) {
  return actor && actor->GetSceneActorType() == ActorType::Player ? actor : nullptr;
}

void SceneRangeAreaBuff::Enter(SceneActor* hero) {
  if (!hero) return;
  m_inside.add(hero);
  hero->HandleAddTargetBuff({.m_targetActor = hero, .m_buffId = m_reqItem->m_range_buffId});
}

void SceneRangeAreaBuff::Exit(SceneActor* hero) {
  if (!hero) return;
  m_inside.remove(hero);
  if (hero->buffComponent) hero->buffComponent->RemoveBuffByID(m_reqItem->m_range_buffId);
  // Another such range may hold him still.
  const auto* ranges = CacheLuaVariable::Shared().m_propComponent->GetPropList(typeOf(*m_reqItem));
  for (const auto& prop : ranges ? *ranges : ScenePropComponent::Props()) {
    const auto other = as<SceneRangeAreaBuff>(prop);
    if (other && other->m_reqItem->m_range_buffId == m_reqItem->m_range_buffId && other->m_inside.contains(hero))
      hero->HandleAddTargetBuff({.m_targetActor = hero, .m_buffId = m_reqItem->m_range_buffId});
  }
}

}  // namespace brelm
