#include "view/lighting/WaterTrigger.h"

#include "actors/BaseSceneActor.h"
#include "actors/GameActorMgr.h"
#include "engine/physics/Collider.h"
#include "engine/scene/SceneObject.h"
#include "view/water/WaterRenderer.h"

namespace brelm {

bool WaterTrigger::IsTarget(const Ptr<SceneObject>& visitor) {
  if (targetObject) return visitor == targetObject;
  const BaseSceneActor* actor = GameActorMgr::Instance()->GetActorByGameObject(visitor);
  if (actor && actor->m_isHero()) targetObject = visitor;
  return bool(targetObject);
}

void WaterTrigger::SetWater(bool isOn) const {
  if (water_renderer) water_renderer->SetRootActive(isOn);
}

void WaterTrigger::onTriggerEnter(const Ptr<Collider>& other) {
  if (IsTarget(other->object())) SetWater(true);
}

void WaterTrigger::onTriggerStay(const Ptr<Collider>& other) {
  if (isTriggerStay || !IsTarget(other->object())) return;
  isTriggerStay = true;
  SetWater(true);
}

void WaterTrigger::onTriggerExit(const Ptr<Collider>& other) {
  if (!other || !IsTarget(other->object())) return;
  targetObject = nullptr;
  SetWater(false);
}

}  // namespace brelm
