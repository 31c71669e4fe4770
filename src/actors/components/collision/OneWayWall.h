#pragma once
#include "engine/physics/Collider.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "schema/enums/ConstString.h"

namespace brelm {

/// Some walls let through whoever comes from behind. Tells whether the face with this normal is the back of one.
inline bool isBackOfOneWayWall(const Collider& wall, const Vector3& normal) {
  constexpr float UnidirectionCosValue = 0.49999997f;
  return wall.object()->tag() == ConstString::Unidirection &&
         -Vector3::dot(wall.transform()->forward(), normal) > UnidirectionCosValue;
}

}  // namespace brelm
