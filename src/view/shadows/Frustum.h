#pragma once
#include <array>

#include "Ground.h"
#include "engine/math/Bounds.h"
#include "engine/math/Matrix4.h"

namespace brelm {

enum class FrustumCullingResut { INSIDE = 0, OUTSIDE = 1, INTERSECT = 2 };

/// A slice of a camera's view, in the world: bottom left, top left, top right, bottom right.
struct FrustumCorners {
  std::array<Vector3, 4> nearCorners, farCorners;
};

/// A convex volume: what lies on the positive side of up to ten planes. It needs no memory of its own.
class Frustum {
 public:
  /// All that the matrix projects into a picture: bottom, left, top, right, near, far.
  static Frustum ExtractFrustumPlanes(const Matrix4& viewProjection);
  /// All that can throw a shadow into the view, whose corners these are: the view, drawn out towards the light.
  static Frustum ExtractLightCullPlanes(const Frustum& view, const FrustumCorners& corners, const Vector3& lightDir);

  /// Planes beyond the tenth are left out, which only makes the volume larger.
  void Add(const Vector4& plane);
  int Count() const { return m_count; }
  /// A box that touches a plane straddles it. A box near a corner may count as intersecting though it lies outside.
  FrustumCullingResut AABBIntersectFrustum(const Bounds& box) const;
  bool Excludes(const Bounds& box) const { return AABBIntersectFrustum(box) == FrustumCullingResut::OUTSIDE; }

 private:
  static constexpr int kMostPlanes = 10;
  std::array<Vector4, kMostPlanes> planes;
  std::array<Vector3, kMostPlanes> absPlanes;
  int m_count = 0;
};

}  // namespace brelm
