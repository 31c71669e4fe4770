#include "view/camera/follow/CameraRig.h"

#include "actors/SceneActor.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/states/ActorStateType.h"
#include "battle/compete/CompetePlay.h"
#include "engine/render/Camera.h"
#include "engine/scene/Clock.h"
#include "engine/scene/Transform.h"
#include "lua/CacheLuaVariable.h"

namespace brelm {

namespace {

constexpr float kSameHeading = 0.9999999f;
/// No more than this of a step in height is smoothed.
constexpr float kMaxSmoothedHeight = 1;
/// Of what is left, in each frame.
constexpr float kFramingEase = 0.2f;
constexpr float kLockDirMoveRadius = 6;

}  // namespace

bool CameraRig::IsClashing() { return CompetePlay::Instance()->m_state(); }

bool CameraRig::IsInLockMode() const {
  return IsIn(CameraFollowMode::CFM_LockAttackTarget) || IsIn(CameraFollowMode::CFM_LockAttackTargetLazy);
}

void CameraRig::SetTargetPosition(Vector3 point) {
  if (IsIn(CameraFollowMode::CFM_LockAttackTarget)) point.y += tuning.m_lockTargetTargetHeightAdd;
  m_lastTargetPosition = m_first ? point : m_targetPosition;
  if (m_first || m_target.HasChangedSpace()) {
    m_targetPosition = point;
    return;
  }

  const Vector3 way = point - m_targetPosition;
  const SceneActor* actor = m_target.actor();
  if (actor && actor->attributeComponent && actor->attributeComponent->m_isInHorseSkill) {
    const float share = 10 * m_deltaTime;
    m_targetPosition += {lerp(0, way.x, share), lerp(0, way.y, HeightSmoothing()), lerp(0, way.z, share)};
    return;
  }
  const float jump = way.y - std::clamp(way.y, -kMaxSmoothedHeight, kMaxSmoothedHeight);
  m_targetPosition = {point.x, m_targetPosition.y + jump + lerp(0, way.y, 3 * HeightSmoothing()), point.z};
}

void CameraRig::Snap(CameraFollowMode mode) {
  m_dragCameraHeight = 0;
  m_currentFollowMode = m_lastFollowMode = mode;
  m_focusPosition = m_lastTargetPosition = m_targetPosition;
  m_moveCenter = m_targetPosition - m_target.Forward() * m_currentMoveRadius;
  CalculateCameraHeight();
  CalculateCameraParameter();
  m_currentMoveRadius = tuning.m_defaultMoveRadius;
  FollowCamera::Shared().m_curFieldOfView = tuning.m_fieldOfView;
  tuning.m_curCameraFocusHeight = tuning.m_cameraFocusHeight;
}

void CameraRig::Reanchor(const Transform& root) {
  const Rotation& rotation = m_target.m_isPendant ? root.localRotation() : root.rotation();
  const Vector3 heading = FlatDirection(rotation * Vector3::forward);
  m_focusPosition = m_targetPosition - Rotation::between(m_heading, heading) * (m_lastTargetPosition - m_focusPosition);
  m_heading = heading;
  PlaceAnchor();
  StopRotateYCameraDir();
}

void CameraRig::UpdateFocusPosition(bool mayDip) {
  const float lag = Vector3::distance(m_targetPosition, m_focusPosition), maxLag = tuning.m_maxFocusBehandDis;
  const Vector3 way = lag > 0 ? (m_targetPosition - m_focusPosition) / lag : Vector3::zero;
  const float step =
      lerp(tuning.m_minFocusFollowSpeed, tuning.m_maxFocusFollowSpeed, ShareBetween(0, maxLag, lag)) * m_deltaTime;
  if (lag > step + maxLag) {
    m_focusPosition = m_targetPosition - way * maxLag;
    if (!std::exchange(m_accelerateFeeling, true))
      m_acclerateFeelingStartTime = m_nowTime + tuning.m_acclerateFeelingDelayTime;
  } else {
    m_focusPosition = lag > step ? m_focusPosition + way * step : m_targetPosition;
    if (!m_isAnyTouch || !m_target.IsInState(ActorStateType::Move)) m_accelerateFeeling = false;
  }
  if (m_isDragCamera) return;

  const bool dips = mayDip && m_accelerateFeeling && m_nowTime >= m_acclerateFeelingStartTime;
  if (dips && lag <= 0) return;
  m_cameraHeight = tuning.m_originalCameraHeight;
  if (dips && !CacheLuaVariable::Shared().m_isInCity)
    m_cameraHeight -= Vector3::dot(way, m_cameraForward) * tuning.m_acclerateFeelingCoef;
}

void CameraRig::CalculateCameraParameter() {
  const bool high = ShowsHighAngle();
  const float radius = high                                  ? tuning.m_highAngleViewMoveRadius
                       : IsIn(CameraFollowMode::CFM_LockDir) ? kLockDirMoveRadius
                                                             : tuning.m_defaultMoveRadius;
  const auto ease = [](float& value, float aim) { value = lerp(value, aim, kFramingEase); };
  FollowCamera::State& shared = FollowCamera::Shared();
  if (!m_isRadiusHeld) ease(m_currentMoveRadius, radius);
  ease(shared.m_curFieldOfView, high ? tuning.m_highAngleViewFov : tuning.m_fieldOfView);
  ease(tuning.m_curCameraFocusHeight, high ? tuning.m_highAngleViewFocusHeight : tuning.m_cameraFocusHeight);

  m_heading = FlatDirection(m_focusPosition - m_moveCenter);
  if (m_heading == Vector3::zero) m_heading = m_target.Forward();
  PlaceAnchor();

  if (!shared.m_Camera) return;
  // While another rig holds the camera, that one has the say.
  if (shared.m_Camera->transform()->parent() == shared.m_currentTrans) {
    shared.m_Camera->fieldOfView = shared.m_curFieldOfView;
  } else {
    shared.m_curFieldOfView = shared.m_Camera->fieldOfView;
  }
}

void CameraRig::CalculateCameraPositionAndRotation(float sideways, float dragCameraDisCoef) {
  const float ahead = tuning.m_moveCenterToCameraDistance - m_dragCameraHeight * dragCameraDisCoef;
  Vector3 wanted = m_moveCenter + m_heading * ahead + RightOf(m_heading) * sideways;
  wanted.y += m_cameraHeight + m_dragCameraHeight + m_recordCameraHeightOffset;
  if (!m_first && !m_target.HasChangedSpace())
    wanted.y = lerp(m_cameraPosition.y, wanted.y, m_isDragCamera ? 15 * m_deltaTime : HeightSmoothing());
  m_cameraPosition = wanted;
  m_cameraLookPosition = m_focusPosition + Vector3::up * tuning.m_curCameraFocusHeight;
  m_cameraForward = (m_cameraLookPosition - m_cameraPosition).normalized();
  m_cameraRotation = Rotation::look(m_cameraForward);
}

void CameraRig::CalculateCameraHeight() {
  const auto heightFor = [this](float focusHeight, float radius, float pitch) {
    return focusHeight + (radius - tuning.m_moveCenterToCameraDistance) * std::tan(pitch * kDegreesToRadians);
  };
  tuning.m_originalCameraHeight =
      ShowsHighAngle()
          ? heightFor(tuning.m_highAngleViewFocusHeight, tuning.m_highAngleViewMoveRadius, tuning.m_highAngleViewEulerX)
          : heightFor(tuning.m_cameraFocusHeight, tuning.m_defaultMoveRadius,
                      tuning.m_pitch + m_target.m_rideFocusAngleOffset);
}

void CameraRig::TurnHeading(float degrees) {
  m_heading = Rotation::angleAxis(degrees, Vector3::up) * m_heading;
  PlaceAnchor();
}

void CameraRig::RotateCameraYToDir(const Vector3& direction, float speed, bool smoothStop) {
  m_cameraRotateYSpeed = speed;
  m_smoonthStop = smoothStop;
  m_goalHeading = FlatDirection(direction);
  m_isRotatingY = Vector3::dot(m_goalHeading, m_heading) < kSameHeading;
}

void CameraRig::RotateCameraYToDir(const Vector3& direction) {
  RotateCameraYToDir(direction, tuning.m_defaultCameraRotateYSpeed, true);
}

void CameraRig::UpdateRotateYCameraDir(bool force) {
  if (m_isDragCamera && !force) StopRotateYCameraDir();
  if (!m_isRotatingY) return;
  const float closeness = 0.5f * (Vector3::dot(m_goalHeading, m_heading) + 1);
  const float speed = m_cameraRotateYSpeed * (m_smoonthStop ? 1 - closeness * tuning.m_rotateSpeedReduction : 1);
  m_heading =
      Rotation::rotateTowards(Rotation::look(m_heading), Rotation::look(m_goalHeading), speed * Clock::delta()) *
      Vector3::forward;
  PlaceAnchor();
  if (Vector3::dot(m_heading, m_goalHeading) >= kSameHeading) StopRotateYCameraDir();
}

void CameraRig::FocusActorAngle(float angle, bool atOnce) {
  const Vector3 goal = Rotation::angleAxis(angle, Vector3::up) * -m_target.Forward();
  if (!atOnce) return RotateCameraYToDir(goal);
  m_focusPosition = m_targetPosition;
  m_cameraPosition.y = m_cameraHeight + m_targetPosition.y;
  m_heading = goal;
  PlaceAnchor();
}

}  // namespace brelm
