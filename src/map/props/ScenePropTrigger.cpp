/*
 * Tells a prop who touches its collider, by one of two routes that the prop picks when it is
 * bound. Physics callbacks are passed straight on for ordinary colliders. A logic collider gets a
 * flat shape instead, announces itself by an event, and compares that shape with nearby actors on
 * each `UpdateLogic`. Binding has to come first, since both routes are silent without a prop.
 */
#include "map/props/ScenePropTrigger.h"

#include "actors/GameActorMgr.h"
#include "actors/SceneActor.h"
#include "core/events/EventSys.h"
#include "core/time/LockStep.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/SphereCollider.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "lua/CacheLuaVariable.h"
#include "map/MapDatas.h"
#include "map/MapPoint.h"
#include "map/collision/ColliderData2D.h"
#include "map/props/SceneProp.h"

namespace brelm {

void ScenePropTrigger::InitSceneProp(const Ptr<SceneProp>& prop, bool updatePos) {
  m_scenProp = prop;
  // Who was inside is forgotten with the shape.
  m_collider = nullptr;
  if (!prop) return;
  m_pos = VInt3(transform()->position());
  // The starting yaw is the point's own, not the transform's; `UpdatePos` replaces it later only
  // for a shape that follows its object.
  m_eulerY = VInt(vectorOf(prop->reqItem()->m_rotation).y);
  m_updatePos = updatePos;
  m_isLogicCollider = prop->CheckIsLogicCollider(*this);
  if (m_isLogicCollider) {
    m_activeState = prop->reqItem()->GetState();
    EventSys::AddEvent(EEventType::OnAddLogicScenePropTrigger, this);
  }
  InitCollider();
}

void ScenePropTrigger::InitCollider() {
  m_name = object()->name();
  m_colliderMono = object()->component<Collider>();
  m_collider = nullptr;
  // Height plays no part in these shapes: spheres and capsules become circles, boxes rectangles.
  // Any other collider leaves the shape null, and then `UpdateLogic` does nothing.
  if (as<SphereCollider>(m_colliderMono) || as<CapsuleCollider>(m_colliderMono))
    m_collider = make<ColliderCircleData2D>();
  if (as<BoxCollider>(m_colliderMono)) m_collider = make<ColliderRectangleData2D>();
  if (m_collider) m_collider->InitColiderInfo(transform(), m_colliderMono);
}

void ScenePropTrigger::UpdatePos() {
  // On lockstep maps the shape keeps the place it had when it was bound.
  if (!m_updatePos || !m_scenProp || LockStep::IsOn()) return;
  m_pos = VInt3(transform()->position());
  m_eulerY = VInt(transform()->eulerAngles().y);
}

void ScenePropTrigger::UpdateLogic(VInt) {
  // Held by local pointers because a handler may unbind this trigger halfway through, which clears
  // both members.
  const Ptr<SceneProp> prop = m_scenProp;
  const Ptr<ColliderData2D> shape = m_collider;
  if (!IsLogicCollider() || !shape || !prop->CanUpdateLogic(*this)) return;
  prop->UpdateLogic();
  UpdatePos();
  shape->UpdatePosition(m_pos, m_eulerY);

  // What the prop does may ask the map again, destroy actors, or unbind this trigger: only ids outlast that.
  const auto actorOf = [&](int64_t id) {
    // Once a handler has rebound or unbound the trigger the shapes differ, so every remaining id
    // yields null and nobody else is reported to the old prop.
    return m_collider == shape ? dynamic_cast<SceneActor*>(GameActorMgr::Instance()->GetActorByID(id)) : nullptr;
  };
  // The ids are gathered before the first handler runs, as a handler may start another query or
  // destroy an actor that the result still points to.
  m_due.clear();
  for (const BaseSceneActor* near : MapDatas::Instance()->QueryMapActors(shape->GetBound()))
    m_due.add(near->m_SerialID);
  for (const int64_t id : walk(m_due)) {
    SceneActor* actor = actorOf(id);
    bool stays = false;
    // The shape remembers who was inside, so the call must be made for each candidate: it sets
    // `stays` for one who was already there.
    if (!actor || !actor->viewComponent || !shape->IsIntersectActor(actor, stays)) continue;
    stays ? prop->HandleTriggerStayLogic(actor, *this) : prop->HandleTriggerEnterLogic(actor, *this);
  }
  // With the candidates tested, those left in this list are told as having gone. An id that no
  // longer finds its actor gets no exit.
  m_due = shape->GetLastActors();
  for (const int64_t id : walk(m_due)) {
    if (SceneActor* actor = actorOf(id)) prop->HandleTriggerExitLogic(actor, *this);
  }
}

void ScenePropTrigger::onTriggerEnter(const Ptr<Collider>& other) {
  // Entering is dropped until the scripts' monster component is there; staying and leaving do not
  // wait for it.
  if (const auto prop = PropOfPhysics(); prop && CacheLuaVariable::Shared().m_monsterComponent)
    prop->HandleTriggerEnter(other, object());
}

void ScenePropTrigger::onTriggerStay(const Ptr<Collider>& other) {
  if (const auto prop = PropOfPhysics()) prop->HandleTriggerStay(other, object());
}

void ScenePropTrigger::onTriggerExit(const Ptr<Collider>& other) {
  if (const auto prop = PropOfPhysics()) prop->HandleTriggerExit(other, object());
}

}  // namespace brelm
