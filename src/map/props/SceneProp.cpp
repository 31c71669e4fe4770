#include "map/props/SceneProp.h"

#include "actors/GameActorMgr.h"
#include "actors/SceneActor.h"
#include "battle/flow/SceneBaseMonsterComponent.h"
#include "battle/triggers/SceneTriggerComponent.h"
#include "core/events/EventSys.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/CharacterController.h"
#include "lua/CacheLuaVariable.h"
#include "map/MapPoint.h"
#include "map/props/ScenePropComponent.h"
#include "map/props/ScenePropTrigger.h"
#include "resources/ResourceMgr.h"
#include "resources/instances/InstanceObject.h"

namespace brelm {

SceneProp::SceneProp(Ptr<ReqMapItem> item) : m_reqItem(std::move(item)) {}

std::string SceneProp::MapElement(std::string_view name) {
  return concat(ResourceMgr::MapElementPath, name, ".prefab");
}

bool SceneProp::IsTeamArena() { return isOnMap(MapKind::PVP3V3, MapKind::GUILD_GBK3v3); }

// ---- Load levels

void SceneProp::Enable() {
  if (m_loadLevel == LoadLevel::Nothing) return CreateInstance(true);
  if (std::exchange(m_loadLevel, LoadLevel::Shown) == LoadLevel::Hidden) OnEnable();
}

void SceneProp::LoadRes() {
  if (m_loadLevel == LoadLevel::Nothing) return CreateInstance(false);
  Disable();
}

void SceneProp::Disable() {
  if (m_loadLevel != LoadLevel::Shown) return;
  OnDisable();
  RemoveTriggers();
  m_loadLevel = LoadLevel::Hidden;
  if (const auto object = gameObject()) return object->setActive(false);
  CreateInstance(false);
}

void SceneProp::UnLoadRes() {
  if (m_loadLevel == LoadLevel::Nothing) return;
  OnUnLoadRes();
  RemoveTriggers();
  m_loadLevel = LoadLevel::Nothing;
  ResourceMgr::DestroyInstance(std::exchange(m_instance, nullptr));
}

void SceneProp::CreateInstance(bool show) {
  const std::string path = resPath();
  if (path.empty() || std::exchange(m_isLoading, true)) return;
  ResourceMgr::CreateInstanceSync(
      path,
      weakly(this, [this, show](const Ptr<InstanceObject>& instance,
                                const Ptr<Object>&) { _CreateActorInstanceCallback(instance, show); }),
      nullptr, weakly(this, [this](const std::string& missing, const Ptr<Object>&) {
        m_isLoading = false;
        Log::error("A prop of the map has no asset: " + missing);
      }));
}

void SceneProp::_CreateActorInstanceCallback(const Ptr<InstanceObject>& instance, bool show) {
  m_instance = instance;
  m_isLoading = false;
  const auto& props = CacheLuaVariable::Shared().m_propComponent;
  if (gameObject() && props && props->propsParentRoot())
    gameObject()->transform()->setParent(props->propsParentRoot()->transform());
  OnLoadRes();
  m_loadLevel = LoadLevel::Hidden;
  if (show) return Enable();
  BrelmTools::SetActive(gameObject(), false);
}

void SceneProp::OnEnable() { BrelmTools::SetActive(gameObject(), true); }
void SceneProp::OnDisable() { EventSys::RemoveHander(this); }
void SceneProp::OnUnLoadRes() { EventSys::RemoveHander(this); }

// ---- Place and size

Ptr<SceneObject> SceneProp::gameObject() const { return m_instance ? m_instance->m_GameObject.get() : nullptr; }

void SceneProp::PlaceAtPoint() const {
  const Ptr<Transform> node = gameObject()->transform();
  node->setPosition(vectorOf(m_reqItem->m_position));
  node->setLocalScale(vectorOf(m_reqItem->m_scale));
  node->setLocalEulerAngles(vectorOf(m_reqItem->m_rotation));
}

Vector3 SceneProp::position() const {
  const auto object = gameObject();
  return object ? object->transform()->position() : vectorOf(m_reqItem->m_position);
}

Vector3 SceneProp::Turned(const Vector3& axis) const {
  if (const auto object = gameObject()) return object->transform()->rotation() * axis;
  return m_reqItem->m_rotation ? Rotation::euler(vectorOf(m_reqItem->m_rotation)) * axis : Vector3::zero;
}

Vector3 SceneProp::scale() const {
  if (const auto object = gameObject()) return object->transform()->localScale();
  return m_reqItem->m_scale ? vectorOf(m_reqItem->m_scale) : Vector3::one;
}

float SceneProp::height() const {
  constexpr float kUsualHeight = 2;
  const auto object = gameObject();
  if (!object) return kUsualHeight;
  if (const auto body = object->component<CharacterController>()) return body->height * scale().x;
  if (const auto box = object->component<BoxCollider>()) return box->size.y * scale().y;
  return kUsualHeight;
}

// ---- Contacts

void SceneProp::AddTrigger(const Ptr<SceneObject>& object, bool updatePos) {
  m_triggers.add(BrelmTools::GetOrAddComponent<ScenePropTrigger>(object));
  m_triggers.back()->InitSceneProp(this, updatePos);
}

void SceneProp::RemoveTriggers() {
  for (const auto& trigger : std::exchange(m_triggers, {})) {
    if (trigger) trigger->InitSceneProp(nullptr);
  }
}

bool SceneProp::IsActiveInCurState(bool allowLater) const {
  const auto& battle = CacheLuaVariable::Shared().m_monsterComponent;
  return battle &&
         SceneTriggerComponent::ActiveInCurState(m_reqItem->GetState(), battle->getCurrentState(), allowLater);
}

SceneActor* SceneProp::ActorOf(const Ptr<Collider>& collider) {
  if (!collider) return nullptr;
  return dynamic_cast<SceneActor*>(GameActorMgr::Instance()->GetActorByGameObject(collider->object()));
}

}  // namespace brelm
