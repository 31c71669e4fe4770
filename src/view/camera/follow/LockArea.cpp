/*
 * Works out, flat on the ground, whether a locked enemy has left the area and, if so, which
 * heading puts it back on the edge of the side it stands on.
 */
#include "view/camera/follow/LockArea.h"

#include "view/camera/follow/CameraRig.h"

namespace brelm {

Vector3 LockArea::GoalFor(const CameraTuning& tuning, const Vector3& toTarget, const Vector3& heading) {
  const float depthBehind = tuning.m_lockTargetAreaEdgeA, depth = tuning.m_lockTargetAreaEdgeB,
              farWidth = tuning.m_lockTargetAreaEdgeC, nearWidth = tuning.m_lockTargetAreaEdgeD;
  const Vector3 way(toTarget.x, 0, toTarget.z);
  const float distance = way.length();
  const float ahead = Vector3::dot(way, heading), aside = Vector3::dot(way, RightOf(heading));
  const Vector3 side = aside >= 0 ? RightOf(heading) : -RightOf(heading);
  // The turn that would bring this place on the edge before the camera brings the target to that place.
  const auto goalForEdge = [&](const Vector3& place) { return Rotation::between(place, heading) * (way / distance); };

  // Beyond the far corner of the wedge only the lane counts. With a farWidth of 3 and a distance
  // of 5, the place on the edge lies 4 ahead and 3 aside.
  if (ahead > 0 && distance > std::hypot(farWidth, depth)) {
    if (std::abs(aside) <= farWidth) return Vector3::zero;
    return goalForEdge(heading * std::sqrt(distance * distance - farWidth * farWidth) + side * farWidth);
  }
  const bool isInside = ahead > 0 ? (std::abs(aside) - nearWidth) * depth <= (farWidth - nearWidth) * ahead
                                  : std::abs(aside) <= nearWidth && -ahead <= depthBehind;
  // A distance of 0 must leave here, as goalForEdge divides by it; one below nearWidth would put a
  // negative number under the root.
  if (isInside || distance <= 0 || distance < nearWidth) return Vector3::zero;
  const Vector3 alongEdge = FlatDirection(side * (farWidth - nearWidth) + heading * depth);
  return goalForEdge(side * nearWidth + alongEdge * std::sqrt(distance * distance - nearWidth * nearWidth));
}

}  // namespace brelm
