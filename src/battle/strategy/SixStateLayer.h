#pragma once
#include "Ground.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"

namespace brelm {

/// The node of one layer of the strategy map. It is made at that height when the map has none yet.
inline Ptr<Transform> sixStateLayerRoot(const Ptr<Transform>& map, const std::string& name, float height) {
  if (const Ptr<Transform> found = map->find(name)) return found;
  const Ptr<Transform> made = SceneObject::create(name, map)->transform();
  made->setLocalPosition({0, height, 0});
  return made;
}

/// Shows an instance there, with the turn and size that it has.
inline void putOnSixStateLayer(const Ptr<SceneObject>& instance, const Ptr<Transform>& layer, const Vector3& position) {
  instance->transform()->setParent(layer, /*keepWorldPlace=*/false);
  instance->transform()->setLocalPosition(position);
  instance->setActive(true);
}

}  // namespace brelm
