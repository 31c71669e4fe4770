#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"

namespace engine {

/// Where a point of one node lies in the space of another. The way goes over the nearest node above both: by way of the
/// world it would be lost below a window that grows from nothing.
inline Vector3 pointAcross(const Transform& from, Vector3 point, const Transform& to) {
  const Transform* top = &from;
  for (; top && top != &to && !to.isChildOf(const_cast<Transform*>(top)); top = top->parent().raw())
    point = top->localPosition() + top->localRotation() * Vector3::scale(top->localScale(), point);
  std::vector<const Transform*> down;
  for (const Transform* one = &to; one != top; one = one->parent().raw()) down.push_back(one);
  for (auto one = down.rbegin(); one != down.rend(); ++one) {
    const Vector3 way = (*one)->localRotation().inverse() * (point - (*one)->localPosition()), scale = (*one)->localScale();
    point = {scale.x == 0 ? 0 : way.x / scale.x, scale.y == 0 ? 0 : way.y / scale.y, scale.z == 0 ? 0 : way.z / scale.z};
  }
  return point;
}

}  // namespace engine
