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
  if (!m_inside.contains(hero)) m_inside.add(hero);
  Give(*hero);
}

void SceneRangeAreaBuff::Exit(SceneActor* hero) {
  if (!hero) return;
  m_inside.remove(hero);
  if (hero->buffComponent) hero->buffComponent->RemoveBuffByID(m_reqItem->m_range_buffId);
  // Other ranges that reach here have given him the same buff.
  const auto* ranges = CacheLuaVariable::Shared().m_propComponent->GetPropList(typeOf(*m_reqItem));
  for (int i = 0; ranges && i < ranges->count(); ++i) {
    const auto other = as<SceneRangeAreaBuff>((*ranges)[i]);
    if (other->m_reqItem->m_range_buffId == m_reqItem->m_range_buffId && other->m_inside.contains(hero))
      other->Give(*hero);
  }
}

void SceneRangeAreaBuff::Give(SceneActor& hero) const {
  hero.HandleAddTargetBuff({.m_targetActor = &hero, .m_buffId = m_reqItem->m_range_buffId});
}

}  // namespace brelm
