/*
 * Builds scene objects in code for props that bring no asset: a root to gather them, and a trigger
 * box that takes place, turn and size from the prop's map item and hands its contacts to the prop.
 */
#include "map/props/climbing/TriggerBox.h"

#include "core/settings/LayerConstants.h"
#include "engine/physics/BoxCollider.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "lua/CacheLuaVariable.h"
#include "map/MapPoint.h"
#include "map/props/SceneProp.h"
#include "map/props/ScenePropComponent.h"
#include "map/props/ScenePropTrigger.h"

namespace brelm {

Ptr<Transform> makePropRoot(const std::string& name) {
  const auto& props = CacheLuaVariable::Shared().m_propComponent;
  // Without the prop component or its root the new object is still made, just with no parent.
  const bool hasParent = props && props->propsParentRoot();
  return SceneObject::create(name, hasParent ? props->propsParentRoot()->transform() : nullptr)->transform();
}

Ptr<SceneObject> makeTriggerBox(const Ptr<SceneProp>& prop, const Ptr<Transform>& parent, const std::string& name) {
  const ReqMapItem& point = *prop->reqItem();
  const auto object = SceneObject::create(name, parent);
  object->setLayer(LayerConstants::SceneTrigger());
  object->transform()->setPosition(vectorOf(point.m_position));
  // The turn is relative to the parent, while the position above is not.
  object->transform()->setLocalEulerAngles(vectorOf(point.m_rotation));
  const auto box = object->addComponent<BoxCollider>();
  box->size = vectorOf(point.m_scale);
  box->isTrigger = true;
  object->addComponent<ScenePropTrigger>()->InitSceneProp(prop);
  return object;
}

}  // namespace brelm
