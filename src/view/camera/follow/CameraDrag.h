#pragma once
#include <optional>

#include "view/camera/follow/CameraRig.h"

namespace brelm {

/// The player turns the camera: with a finger or the mouse, or through a widget or stick that sends steps.
class CameraDrag {
 public:
  CameraDrag(const CameraTarget& target, CameraRig& rig) : m_target(target), m_rig(rig) {}

  /// A drag over the whole screen turns the same on any device.
  void MeasureScreen();
  void UpdateDragCameraPos();
  /// The step counts once, in the next frame.
  void OnUIDrag(const Vector2& delta, bool isDragging);
  void DropTurn() { m_destDragAngle = m_curDragAngle = 0; }

  bool m_canDragCamera = true;

 private:
  bool IsAllowed() const;
  void UpdateDragRotation();
  std::optional<Vector2> ReadMouse();
  std::optional<Vector2> ReadFinger();
  void DragCameraPos(Vector2 delta);

  const CameraTarget& m_target;
  CameraRig& m_rig;
  std::optional<Vector2> m_lastPressPos, m_uiDragCameraDelta;
  int m_lastTouchID = -1;
  /// The turn that is asked for, and how much of it is done.
  float m_destDragAngle = 0, m_curDragAngle = 0;
  float m_dragXScale = 1, m_dragYScale = 1;
};

}  // namespace brelm
