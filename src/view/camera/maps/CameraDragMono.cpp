/*
 * Turns touches, mouse button and wheel into calls of the virtual DragCamera, ZoomCamera, OnClick
 * and CancelDrag, which a derived camera overrides. m_isClick is set when a press begins, cleared
 * by a step that is too long or by a second finger, and handed to OnClick when the press ends. The
 * static helpers turn pixels into lengths and places in the world.
 */
#include "view/camera/maps/CameraDragMono.h"

#include "core/settings/LayerConstants.h"
#include "engine/device/DeviceFacts.h"
#include "engine/device/Input.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsQuery.h"
#include "engine/render/Camera.h"
#include "engine/scene/Clock.h"
#include "engine/scene/Transform.h"

namespace brelm {

namespace {

/// Squared pixels in one frame: more is no click any more, and much more is no hand's doing.
constexpr float kClickStep = 5, kJumpStep = 100000;

}  // namespace

void CameraDragMono::FingerDrag() {
  const auto& touches = Input::touches();
  if (touches.empty()) return CancelDrag();
  const auto first = touches[0];
  if (touches.count() == 1) {
    m_touchType = ETouchType::Drag;
    if (first.phase == TouchPhase::Moved) {
      // The squared length is compared: a step of (2, 1) gives 5 and is still a click, (2, 2)
      // gives 8 and is not.
      if (first.delta.lengthSquared() > kClickStep) m_isClick = false;
      DragCamera(first.delta, FingerDragSpeed, Clock::unscaledDelta());
    } else if (first.phase == TouchPhase::Began) {
      m_isClick = true;
    } else if (first.phase == TouchPhase::Ended) {
      OnClick(Vector3(first.position), m_isClick);
      m_isClick = false;
    }
    return;
  }

  m_touchType = ETouchType::Zoom;
  m_isClick = false;
  const auto second = touches[1];
  const auto either = [&](TouchPhase phase) { return first.phase == phase || second.phase == phase; };
  const float distance = Vector2::distance(first.position, second.position);
  // A new finger only sets the distance to measure from, so the zoom does not jump by what an
  // earlier gesture left behind.
  if (either(TouchPhase::Began)) {
    m_lastFingerDis = distance;
  } else if (either(TouchPhase::Moved)) {
    ZoomCamera((distance - std::exchange(m_lastFingerDis, distance)) * FingerScrollPower);
  }
}

bool CameraDragMono::MouseDrag() {
  const Vector2 position = Input::mousePosition();
  if (Input::wentUp(Key::MouseLeft) && m_isMouseButtonDown) {
    // Comes before m_isClick is cleared, because the CancelDrag of SixStateCamera reads it to tell
    // a click from the end of a drag.
    CancelDrag();
    OnClick(Vector3(position), m_isClick);
    m_isClick = m_isMouseButtonDown = false;
  } else if (Input::wentDown(Key::MouseLeft)) {
    m_isClick = m_isMouseButtonDown = true;
    m_lastMousePosition = position;
    m_touchType = ETouchType::Drag;
  } else if (Input::isHeld(Key::MouseLeft)) {
    const Vector2 way = position - m_lastMousePosition;
    if (way.lengthSquared() > kJumpStep) return true;
    if (way.lengthSquared() > kClickStep) m_isClick = false;
    m_lastMousePosition = position;
    DragCamera(way, MouseDragSpeed, Clock::unscaledDelta());
  } else {
    return false;
  }
  return true;
}

void CameraDragMono::MouseScroll() {
  const float wheel = Input::axis("Mouse ScrollWheel");
  // A wheel at rest cancels, so a call in a frame in which MouseDrag returned true would end the
  // drag.
  wheel != 0 ? ZoomCamera(wheel * MouseScrollPower) : CancelDrag();
}

List<Vector3> CameraDragMono::GetCorners(const Camera& camera, float distance) {
  List<Vector3> corners;
  for (const Vector2& corner : {Vector2(0, 1), Vector2(1, 1), Vector2(0, 0), Vector2(1, 0)})
    corners.add(camera.viewportToWorld(Vector3(corner, distance)));
  return corners;
}

Vector3 CameraDragMono::RotateRound(const Vector3& point, float degrees, const Vector3& axis) {
  return Rotation::angleAxis(degrees, axis) * point;
}

float CameraDragMono::PixelWidth(const Camera& camera, float distance) {
  const List<Vector3> corners = GetCorners(camera, distance);
  // The first two corners are the top ones: if they lie 19.2 apart on a screen 1920 pixels wide, a
  // pixel is 0.01 wide.
  return Vector3::distance(corners[0], corners[1]) / static_cast<float>(DeviceFacts::current().screenWidth);
}

Ptr<Transform> CameraDragMono::PickGround(const Camera& camera, const Vector3& screenPosition, Vector3& point) {
  const DeviceFacts& device = DeviceFacts::current();
  const Ray ray = camera.viewportRay({screenPosition.x / static_cast<float>(device.screenWidth),
                                      screenPosition.y / static_cast<float>(device.screenHeight)});
  const PhysicsHit hit =
      PhysicsQuery::ray(ray, PhysicsQuery::kEndless, {static_cast<uint32_t>(LayerConstants::GroundLayerMask())});
  // Written on a miss too, so callers go by the returned transform.
  point = hit.point;
  return hit.collider ? hit.collider->transform() : Ptr<Transform>();
}

}  // namespace brelm
