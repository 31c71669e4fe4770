#pragma once
#include <optional>

#include "view/camera/follow/CameraRig.h"

namespace brelm {

/// Chooses in each frame how the camera behaves, and moves focus and heading as that mode wants.
class CameraModes {
 public:
  CameraModes(const FollowCamera& camera, CameraTarget& target, CameraRig& rig)
      : m_camera(camera), m_target(target), m_rig(rig) {}

  void UpdateFollowTarget();
  /// Glides, flights and turns that somebody has asked for.
  void ForgetRequests();

  // ---- From one actor to another
  /// Unless forced, only where several cards fight at once.
  void CheckIfNeedUpdateChangeTarget(bool force);
  void UpdateChangeTarget();

  // ---- The flight around a team's Peerless
  void StartSyncPeerlessRotation(const Vector3& focus);
  /// Tells whether it has just ended.
  bool UpdateSyncPeerlessCamera();

  // ---- The clash
  /// A turn, a radius and a height to go to; 0 for the last two means the usual.
  void InputCameraMoveAngle(const Vector3& input);
  void UpdateCompeteInputParam();

  /// Other than 0: the camera circles at this speed.
  float m_recordCameraRotateSpeed = 0;
  /// The hero rode when the camera last looked.
  bool m_isCurMount1 = false;

 private:
  struct Glide {
    Vector3 focus;
    float distanceLeft, speedScale = 1, timeUntilTurn = 0;
  };

  void RefreshFollowMode();
  CameraFollowMode ChooseMode(const SceneActor& owner);
  CameraFollowMode ChooseVehicleMode(const SceneActor& vehicle);
  CameraFollowMode ChooseFightMode(const SceneActor& owner);
  CameraFollowMode LookFromLow(CameraFollowMode mode, const Vector3& direction);
  void ChaseFocus(bool mayDip);
  void UpdateNormal();
  bool BeginLockFrame(bool setsHeight);
  void UpdateLock();
  void UpdateLazyLock();
  void UpdateHighAngleView();
  void UpdateQte();
  bool LosesLockTargetFromView();
  void TurnToLockTargetInGlide();
  void HoldRadius() { m_rig.m_isRadiusHeld = m_inputRadius != 0 || m_syncPeerlessFocus; }

  const FollowCamera& m_camera;
  CameraTarget& m_target;
  CameraRig& m_rig;
  CameraTuning& tuning = CameraTuning::Shared();

  Vector3 m_lockDirection = Vector3::forward;
  double m_lockTargetStopingTime = 0;
  float m_curLockTargetLimitRotateSpeed = 0, m_heightSmoothSpeedCurRecoverTime = 0;
  std::optional<Glide> m_glide;
  std::optional<Vector3> m_syncPeerlessFocus;
  /// What is left of the turn; 0 where nothing is asked for.
  float m_inputAngle = 0, m_inputRadius = 0, m_inputDecreasedHeight = 0;
};

}  // namespace brelm
