/*
 * Builds convex volumes from planes and tests boxes against them. One builder takes the planes
 * from a camera's matrix; the other takes such a volume and opens it towards the light, for
 * finding casters outside the view. Both go through `Add`, which normalises each plane, and the
 * box test relies on that.
 */
#include "view/shadows/Frustum.h"

namespace brelm {

Frustum Frustum::ExtractFrustumPlanes(const Matrix4& viewProjection) {
  const Vector4 x = viewProjection.row(0), y = viewProjection.row(1), z = viewProjection.row(2);
  Frustum frustum;
  // The order matters: `ExtractLightCullPlanes` finds planes by index, and side edge k lies
  // between planes k and k + 1.
  for (const Vector4& side : {y, x, -y, -x, z, -z}) frustum.Add(viewProjection.row(3) + side);
  return frustum;
}

Frustum Frustum::ExtractLightCullPlanes(const Frustum& view, const FrustumCorners& corners, const Vector3& lightDir) {
  constexpr size_t kNear = 4, kFar = 5;
  const auto facesLight = [&](size_t plane) { return Vector3::dot(view.planes[plane].xyz(), lightDir) < 0; };
  Frustum volume;
  // The planes that keep the way to the light open stay. The others give way to the outline that the light sees.
  for (size_t plane = 0; plane <= kFar; ++plane) {
    if (facesLight(plane)) volume.Add(view.planes[plane]);
  }
  const auto addOutline = [&](const Vector3& a, const Vector3& b, size_t one, size_t other) {
    const Vector3 normal = Vector3::cross((a - b).normalized(), lightDir);
    // An edge belongs to the outline only if exactly one of its two planes is kept. An edge
    // parallel to the light spans no plane with it.
    if (facesLight(one) == facesLight(other) || normal.length() < 0.0001f) return;
    const Vector3 inwards = Vector3::dot(normal, (view.planes[one] + view.planes[other]).xyz()) < 0 ? -normal : normal;
    volume.Add(Vector4(inwards, -Vector3::dot(inwards, a)));
  };
  for (size_t k = 0; k < 4; ++k) addOutline(corners.nearCorners[k], corners.farCorners[k], k, (k + 1) % 4);
  for (const size_t end : {kNear, kFar}) {
    const auto& rectangle = end == kNear ? corners.nearCorners : corners.farCorners;
    for (size_t k = 0; k < 4; ++k) addOutline(rectangle[k], rectangle[(k + 1) % 4], end, (k + 1) % 4);
  }
  return volume;
}

void Frustum::Add(const Vector4& plane) {
  const float length = plane.xyz().length();
  if (m_count == kMostPlanes || !(length > 0)) return;
  const Vector4& added = planes[m_count] = plane / length;
  absPlanes[m_count++] = {std::abs(added.x), std::abs(added.y), std::abs(added.z)};
}

FrustumCullingResut Frustum::AABBIntersectFrustum(const Bounds& box) const {
  FrustumCullingResut result = FrustumCullingResut::INSIDE;
  for (int i = 0; i < m_count; ++i) {
    const float distance = Vector3::dot(planes[i].xyz(), box.center) + planes[i].w;
    // The box's half size along the normal. Extents (1, 2, 3) and normal (0.6, 0.8, 0) give 2.2,
    // so a centre at -2 intersects and one at -3 is outside.
    const float reach = Vector3::dot(absPlanes[i], box.extents);
    if (distance < -reach) return FrustumCullingResut::OUTSIDE;
    if (distance <= reach) result = FrustumCullingResut::INTERSECT;
  }
  return result;
}

}  // namespace brelm
