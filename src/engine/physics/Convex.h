#pragma once
#include <array>

#include "engine/math/Bounds.h"
#include "engine/math/Rotation.h"

namespace engine {

/// A convex solid: all that lies within `radius` of the hull of a few points. One point makes a sphere, two a capsule,
/// eight a box.
struct Convex {
  std::array<Vector3, 8> points;
  int count = 0;
  float radius = 0;

  static Convex sphere(const Vector3& center, float radius);
  static Convex capsule(const Vector3& end, const Vector3& otherEnd, float radius);
  static Convex box(const Vector3& center, const Vector3& extents, const Rotation& rotation);
  static Convex triangle(const Vector3& a, const Vector3& b, const Vector3& c);

  Bounds bounds() const;
  Convex movedBy(const Vector3& way) const;
};

/// The nearest points of two solids and the direction from the first to the second. Solids that meet have a gap of 0
/// and nothing else.
struct Gap {
  float size = 0;
  Vector3 from, to, direction;
};
Gap gapBetween(const Convex& a, const Convex& b);
bool overlap(const Convex& a, const Convex& b);

/// Where a solid that moves along the direction first touches the other one.
struct FirstTouch {
  float distance = 0;
  Vector3 point, normal;
  /// The two met before anything moved; point is then zero.
  bool isInside = false;
};
/// Gives false when it does not get there within the length.
bool sweep(const Convex& moving, const Vector3& direction, float length, const Convex& still, FirstTouch& touch);

}  // namespace engine
