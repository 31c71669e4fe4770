#pragma once
#include "core/settings/LayerConstants.h"
#include "engine/physics/BoxCollider.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "map/collision/MapHeightDataUtil.h"

namespace brelm {

/// Where a test wants one. It stands on the place and is turned by so many degrees; ways of navigation do not heed it.
inline Ptr<SceneObject> buildWall(const Vector3& place, const Vector3& size, float turn = 0) {
  const auto wall = SceneObject::create("wall");
  wall->setLayer(LayerConstants::Building());
  wall->transform()->setPosition(place);
  wall->transform()->setEulerAngles({0, turn, 0});
  const auto box = wall->addComponent<BoxCollider>();
  box->size = size;
  box->center = {0, size.y / 2, 0};
  MapHeightDataUtil::Instance()->UpdateColliderAreaDataByColliders({box});
  return wall;
}

}  // namespace brelm
