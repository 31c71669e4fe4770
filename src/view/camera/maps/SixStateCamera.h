#pragma once
#include <optional>

#include "view/camera/maps/CameraDragMono.h"

namespace brelm {

/// The camera over the strategy map. It borrows the main camera and hangs it below two roots: the upper one is the
/// place on the map and the yaw, the lower one height and pitch.
class SixStateCamera : public CameraDragMono {
 public:
  /// Entering twice, or leaving without having entered, does nothing.
  void OnEnter(const Ptr<Transform>& cameraTrans, const std::string& enterType);
  void OnExit();

  /// To the cell that the scripts name.
  void ReSetPosition();
  /// Glides there; fingers do nothing meanwhile.
  void JumpToPosition(const Vector3& position);
  /// As far as the map reaches.
  void SetPosition(const Vector3& position);
  /// Its place in parts of the map.
  Vector3 GetGridPos() const;
  void SLGCameraUpdate() const;

  void DragCamera(const Vector2& delta, float speed, float deltaTime) override;
  void CancelDrag() override;
  void ZoomCamera(float zoom) override;
  void OnClick(const Vector3& screenPosition, bool isClick) override;
  void onFrame() override;
  void onLateFrame() override;

  /// Far from the city, which stays where it is.
  Vector3 centerPos{10000, 0, 10000};
  float cameraAngleX = 57, cameraAngleY = 28.545f;
  float sandboxMinY = 60, sandboxMaxY = 80, FOV = 10;

 private:
  void SetHeight(float height);

  Ptr<Transform> m_HorizontalRoot, m_VerticalRoot;
  Ptr<Camera> m_Camera;
  std::optional<Vector3> m_MoveToTargetPosition;
  Vector3 m_MoveVelocity;
  float m_EnterFOV = 30;
  bool m_bEnter = false;
};

}  // namespace brelm
