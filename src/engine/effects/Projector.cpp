/*
 * Finds where the edge rays of a projector's light meet a plane; one edge that misses leaves the
 * caller with nothing.
 */
#include "engine/effects/Projector.h"

#include <cmath>

#include "engine/math/Plane.h"
#include "engine/math/Scalars.h"
#include "engine/scene/Transform.h"

namespace engine {

std::optional<std::array<Vector3, 4>> Projector::cornersOn(const Plane& plane) const {
  // Half the height; for perspective light it is taken at distance 1, so 60 degrees give tan(30),
  // about 0.577.
  const float height = orthographic ? orthographicSize : std::tan(fieldOfView * kDegreesToRadians / 2);
  const Vector3 up = transform()->up() * height, right = transform()->right() * (height * aspect);
  const Vector3 ahead = transform()->forward(), position = transform()->position();
  std::array<Vector3, 4> corners;
  size_t i = 0;
  for (const Vector3& aside : {-right - up, up - right, right + up, right - up}) {
    // Orthographic rays start apart and run parallel; the others share their start and fan out.
    const Ray edge = orthographic ? Ray(position + aside, ahead) : Ray(position, ahead + aside);
    float distance = 0;
    if (!plane.raycast(edge, distance)) return {};
    corners[i++] = edge.point(distance);
  }
  return corners;
}

}  // namespace engine
