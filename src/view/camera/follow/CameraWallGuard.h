#pragma once
#include "engine/physics/PhysicsQuery.h"
#include "view/camera/follow/CameraRig.h"

namespace brelm {

/// Keeps walls from coming between camera and hero: it pulls the camera in before them, and where it may, swings it
/// along the wall until there is room again.
class CameraWallGuard {
 public:
  CameraWallGuard(const FollowCamera& camera, const CameraTarget& target, CameraRig& rig)
      : m_camera(camera), m_target(target), m_rig(rig) {}

  /// Gives the rig its real position, so far along the view from where it would like to be.
  void CameraCollideWallUpdate(float zoom);
  /// Acts on the wall that the frame before has met.
  void CameraAvoidWallUpdate();
  /// Somebody has chosen this heading: it stays until the hero moves.
  void WaitForMove();

 private:
  float FindPullIn(const Vector3& position);
  bool CheckCameraCanAvoidWall() const;
  void Rest();
  Vector3 ChooseWayAround() const;
  Vector3 HeadingClearOfWall(const Vector3& tangent) const;

  const FollowCamera& m_camera;
  const CameraTarget& m_target;
  CameraRig& m_rig;
  const CameraTuning& tuning = CameraTuning::Shared();

  Vector3 m_wallNormal;
  float m_wallDistance = 0;
  /// The pull that the wall asks for, that which the camera has followed, and its rise.
  float m_destCollideWallZoomDis = 0, m_collideWallSmoothZoomDis = 0, m_collideCameraHeight = 0;

  bool m_isAvoidingWall = false, m_avoidWallWaitMove = false, m_avoidWallAfterDrag = false;
  float m_leftAvoidWallDelay = -1, m_leftStopAvoidWallDelay = -1;
  /// Up or down, for one way around or the other; zero until it is chosen.
  Vector3 m_collideChangeAngleRotateUp;
};

}  // namespace brelm
