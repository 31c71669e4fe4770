#pragma once
#include "Ground.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector3.h"

namespace brelm {

struct SBox {
  Vector3 center;
  Rotation rotation;
  /// Half lengths against another box, whole ones against a sphere.
  Vector3 extents;
};

struct SSphere {
  Vector3 center;
  float radius = 0;
};

/// What swinging hair and cloth ask about their box colliders.
class IntersectBox {
 public:
  /// Boxes that touch overlap.
  static bool IntersectBoxBox(const SBox& box0, const SBox& box1);
  /// The way from the sphere's centre to the nearest point of the unturned box; zero inside it.
  static Vector3 IntersectBoxSphere(const SBox& box, const SSphere& sphere);
  /// The sphere's centre moved onto that face plane of an unturned box around the origin which lies most in its
  /// direction.
  static Vector3 GetIncludePos(const SBox& box, const SSphere& sphere);
};

}  // namespace brelm
