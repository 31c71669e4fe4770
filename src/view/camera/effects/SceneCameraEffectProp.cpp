#include "view/camera/effects/SceneCameraEffectProp.h"

#include "actors/SceneActor.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/SphereCollider.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "map/MapPoint.h"
#include "resources/ResourceMgr.h"
#include "view/lighting/HeroZones.h"

namespace brelm {

namespace {
using LensZones = HeroZones<SceneCameraEffectProp>;
}

std::string SceneCameraEffectProp::resPath() const {
  return MapElement(m_reqItem->m_range_cameraEffect_isSphere ? "stoprange" : "scenetrigger");
}

void SceneCameraEffectProp::OnEnable() {
  if (const Ptr<SceneObject> root = camera ? nullptr : SceneObject::find("MainCameraGB"))
    camera = root->componentInChildren<Camera>();
  const Ptr<SceneObject> zone = gameObject();
  if (!zone) return;
  PlaceAtPoint();
  if (const auto sphere = zone->component<SphereCollider>()) sphere->radius = m_reqItem->m_range_cameraEffect_radius;
  if (const auto cuboid = zone->component<BoxCollider>()) cuboid->size = vectorOf(m_reqItem->m_range_cameraEffect_size);
  AddTrigger(zone);
}

void SceneCameraEffectProp::OnDisable() {
  SceneProp::OnDisable();
  RemoveCameraEffect(m_reqItem->m_range_cameraEffect);
}

void SceneCameraEffectProp::OnUnLoadRes() {
  SceneProp::OnUnLoadRes();
  RemoveCameraEffect(m_reqItem->m_range_cameraEffect);
}

bool SceneCameraEffectProp::IsHero(const Ptr<Collider>& collider) {
  const SceneActor* actor = ActorOf(collider);
  return actor && actor->m_isMyCard && actor->m_isHero();
}

void SceneCameraEffectProp::HandleTriggerEnter(const Ptr<Collider>& other, const Ptr<SceneObject>&) {
  if (IsHero(other)) AddCameraEffect(m_reqItem->m_range_cameraEffect);
}

void SceneCameraEffectProp::HandleTriggerExit(const Ptr<Collider>& other, const Ptr<SceneObject>&) {
  if (IsHero(other)) RemoveCameraEffect(m_reqItem->m_range_cameraEffect);
}

void SceneCameraEffectProp::AddCameraEffect(const std::string& name) {
  if (!camera || name.empty()) return;
  LensZones::Shared().Enter(this);
  if (const Ptr<Transform> kept = camera->transform()->find(name)) return kept->object()->setActive(true);
  const Ptr<SceneObject> effect =
      ResourceMgr::GetInstantiateAsset(RessType::RT_Uifx, name, RessStorgeType::RST_Never, camera->transform());
  if (!effect) return;
  effect->transform()->setLocalPosition(Vector3::zero);
  effect->setName(name);
  effect->setActive(true);
}

void SceneCameraEffectProp::RemoveCameraEffect(const std::string& name) {
  LensZones::Shared().entered.remove(this);
  if (!camera || name.empty()) return;
  for (const SceneCameraEffectProp* other : LensZones::Shared().entered) {
    if (other->m_reqItem->m_range_cameraEffect == name) return;
  }
  if (const Ptr<Transform> effect = camera->transform()->find(name)) effect->object()->setActive(false);
}

}  // namespace brelm
