#pragma once
#include "Ground.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

namespace brelm {

/// A camera over a map that one finger drags and two zoom. This base reads the gestures; nothing glides on after them.
class CameraDragMono : public Component {
 public:
  enum class ETouchType { None = 0, Drag = 1, Zoom = 2 };

  // ---- One frame of each device
  void FingerDrag();
  /// False when the button is not involved.
  bool MouseDrag();
  void MouseScroll();

  // ---- The gestures, in pixels
  virtual void DragCamera(const Vector2& /*delta*/, float /*speed*/, float /*deltaTime*/) {
    m_touchType = ETouchType::Drag;
  }
  /// A touch has ended; it was a click unless it has moved.
  virtual void OnClick(const Vector3& /*screenPosition*/, bool /*isClick*/) {}
  virtual void ZoomCamera(float /*zoom*/) { m_touchType = ETouchType::Zoom; }
  virtual void CancelDrag() { m_touchType = ETouchType::None; }

  /// Of the view at that distance, in the world: top left, top right, bottom left, bottom right.
  static List<Vector3> GetCorners(const Camera& camera, float distance);
  static Vector3 RotateRound(const Vector3& point, float degrees, const Vector3& axis);

  float MouseScrollPower = 20, MouseDragSpeed = 0.1f, FingerScrollPower = 20, FingerDragSpeed = 0.1f;

 protected:
  /// How wide one pixel is at that distance.
  static float PixelWidth(const Camera& camera, float distance);
  /// Where a point of the screen meets the ground, and what it meets there; none when it does not.
  static Ptr<Transform> PickGround(const Camera& camera, const Vector3& screenPosition, Vector3& point);

  ETouchType m_touchType = ETouchType::None;
  bool m_isClick = false;

 private:
  float m_lastFingerDis = 0;
  Vector2 m_lastMousePosition;
  bool m_isMouseButtonDown = false;
};

}  // namespace brelm
