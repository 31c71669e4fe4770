#pragma once
#include "engine/math/Rotation.h"
#include "view/camera/follow/CameraTarget.h"
#include "view/camera/follow/CameraTuning.h"
#include "view/camera/follow/FollowCamera.h"

namespace brelm {

/// The direction on the ground, or zero.
inline Vector3 FlatDirection(const Vector3& way) { return Vector3(way.x, 0, way.z).normalized(); }
inline Vector3 RightOf(const Vector3& heading) { return {heading.z, 0, -heading.x}; }
/// How far the value is from one bound to the other.
inline float ShareBetween(float from, float to, float value) { return from == to ? 0 : (value - from) / (to - from); }

/// The geometry of the follow camera, on which all its parts work.
///
/// A focus chases the followed point. An anchor is dragged behind the focus as on a rod, so that the heading swings by
/// itself into the direction of a run; whoever wants another heading puts the anchor elsewhere. The camera stands above
/// the rod and looks at the focus.
class CameraRig {
 public:
  explicit CameraRig(const CameraTarget& target) : m_target(target) {}

  // ---- Steps of a frame
  void SetTargetPosition(Vector3 point);
  /// The first frame: everything is put behind the actor, and nothing eases.
  void Snap(CameraFollowMode mode);
  /// The actor has stepped on a platform or off it: the view stays what it is in the new space.
  void Reanchor(const Transform& root);
  /// With `mayDip` the camera feels a long run.
  void UpdateFocusPosition(bool mayDip);
  /// Eases radius, field of view and focus height, and takes the heading from the anchor.
  void CalculateCameraParameter();
  void CalculateCameraPositionAndRotation(float sideways, float dragCameraDisCoef);
  void CalculateCameraHeight();

  // ---- The heading
  void PlaceAnchor() { m_moveCenter = m_focusPosition - m_heading * m_currentMoveRadius; }
  void TurnHeading(float degrees);
  void RotateCameraYToDir(const Vector3& direction, float speed, bool smoothStop);
  void RotateCameraYToDir(const Vector3& direction);
  /// A drag ends the turn, unless it is forced.
  void UpdateRotateYCameraDir(bool force);
  void StopRotateYCameraDir() { m_isRotatingY = false; }
  /// To the place at this angle from the actor's front: 180 is behind it.
  void FocusActorAngle(float angle, bool atOnce);
  /// The modes leave the heading alone for so many seconds.
  void LockHeadingFor(float seconds) { m_dragLockEndTime = m_nowTime + seconds; }
  bool IsHeadingLocked() const { return m_dragLockEndTime >= m_nowTime; }

  bool IsIn(CameraFollowMode mode) const { return m_currentFollowMode == mode; }
  bool IsInLockMode() const;
  static bool IsClashing();

  CameraTuning& tuning = CameraTuning::Shared();
  float m_deltaTime = 0;
  double m_nowTime = 0;
  bool m_first = true;
  CameraFollowMode m_currentFollowMode = CameraFollowMode::CFM_NormalKessun, m_lastFollowMode = m_currentFollowMode;

  Vector3 m_targetPosition, m_lastTargetPosition, m_focusPosition, m_moveCenter, m_heading;
  float m_currentMoveRadius = 6;
  /// A clash or a flight around the team says what the radius is.
  bool m_isRadiusHeld = false;
  /// Above the anchor: by the mode, by drags, and by the panel.
  float m_cameraHeight = 2, m_dragCameraHeight = 0, m_recordCameraHeightOffset = 0;
  float m_heightSmoothSpeedAdd = 0;

  /// Before walls and effects.
  Vector3 m_cameraPosition, m_cameraLookPosition, m_cameraForward = Vector3::forward;
  /// And with them.
  Vector3 m_cameraActuallyPosition;
  Rotation m_cameraRotation;

  bool m_isRotatingY = false;
  double m_dragLockEndTime = 0;
  /// The camera is dragged; the stick is held.
  bool m_isDragCamera = false, m_isAnyTouch = false;

 private:
  bool ShowsHighAngle() const { return IsIn(CameraFollowMode::CFM_HighAngleView) && !IsClashing(); }
  float HeightSmoothing() const { return (tuning.m_smoothHeightSpeed + m_heightSmoothSpeedAdd) * m_deltaTime; }

  const CameraTarget& m_target;
  bool m_accelerateFeeling = false;
  double m_acclerateFeelingStartTime = 0;
  Vector3 m_goalHeading = Vector3::forward;
  float m_cameraRotateYSpeed = 720;
  bool m_smoonthStop = false;
};

}  // namespace brelm
