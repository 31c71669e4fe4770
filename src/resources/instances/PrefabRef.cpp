#include "resources/instances/PrefabRef.h"

#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"

namespace brelm {

void PrefabRef::onWake() {
  if (!objectInstantiateFunc() || resourcePath.empty()) return;
  const Ptr<SceneObject> made = objectInstantiateFunc()(resourcePath);
  if (!made) return;

  Transform& place = *made->transform();
  place.setParent(transform()->parent());
  place.setSiblingIndex(transform()->siblingIndex());
  place.setLocalPosition(transform()->localPosition());
  place.setLocalScale(transform()->localScale());
  place.setLocalRotation(transform()->localRotation());
  made->setName(object()->name());
  if (isPrefabDisabled) made->setActive(false);
  destroy(object());
}

}  // namespace brelm
