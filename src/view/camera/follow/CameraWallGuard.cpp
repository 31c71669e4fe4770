#include "view/camera/follow/CameraWallGuard.h"

#include "actors/states/ActorStateType.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/scene/Transform.h"
#include "lua/CacheLuaVariable.h"
#include "view/camera/CameraWalls.h"

namespace brelm {

namespace {

/// Walls are felt so far behind the camera.
constexpr float kWallLookBehind = 2;
constexpr int kMaxWallHits = 8;
/// Of 30 degrees: anything flatter is a slope.
constexpr float kSlopeCosine = 0.866f;

}  // namespace

float CameraWallGuard::FindPullIn(const Vector3& position) {
  const Vector3 start = m_target.ToWorld(m_rig.m_cameraLookPosition);
  const Vector3 end = m_target.ToWorld(position - m_rig.m_cameraForward * kWallLookBehind);
  const float length = Vector3::distance(start, end);
  const Vector3 way = (end - start).normalized();
  const List<PhysicsHit> hits =
      PhysicsQuery::boxCast(start, {0.3f, 0.3f, 0.001f}, way, Rotation::between(Vector3::forward, way), length,
                            {CameraWalls::Mask(), true}, kMaxWallHits);
  const PhysicsHit* nearest = nullptr;
  for (const PhysicsHit& hit : hits) {
    // What the box is in from the start has no point.
    if (!CameraWalls::IsTagged(hit) || hit.point == Vector3::zero) continue;
    if (!nearest || hit.distance < nearest->distance) nearest = &hit;
  }
  if (!nearest) return 0;
  m_wallNormal = nearest->normal;
  m_wallDistance = nearest->distance;
  const float pull = Vector3::distance(nearest->point, end) - kWallLookBehind;
  const float most = CameraWalls::IsGround(*nearest) ? pull : length - kWallLookBehind + tuning.m_cameraOutSize;
  return std::max(0.0f, std::min(pull, most));
}

void CameraWallGuard::CameraCollideWallUpdate(float zoom) {
  const Vector3 position = m_rig.m_cameraPosition + m_rig.m_cameraForward * zoom;
  const bool touchedBefore = std::exchange(m_destCollideWallZoomDis, FindPullIn(position)) > 0;
  // A wall that only brushes the view for a frame moves nothing, nor does one that the camera swings away from.
  const bool pulls = touchedBefore && (!m_isAvoidingWall || m_avoidWallAfterDrag);
  m_collideWallSmoothZoomDis = lerp(m_collideWallSmoothZoomDis, pulls ? m_destCollideWallZoomDis : 0,
                                    tuning.m_rotateCameraYFocusSpeed * m_rig.m_deltaTime);

  const float rise =
      m_rig.IsInLockMode() ? tuning.ms_collideWallHeightChangeCoef0 : tuning.ms_collideWallHeightChangeCoef1;
  m_collideCameraHeight = lerp(m_collideCameraHeight, m_collideWallSmoothZoomDis * rise * m_target.m_targetHeightOffset,
                               7 * m_rig.m_deltaTime);
  m_rig.m_cameraActuallyPosition =
      position + m_rig.m_cameraForward * m_collideWallSmoothZoomDis + Vector3::up * m_collideCameraHeight;
}

void CameraWallGuard::WaitForMove() {
  m_avoidWallWaitMove = true;
  m_leftAvoidWallDelay = tuning.ms_avoidWallDelayWhenDrag;
}

bool CameraWallGuard::CheckCameraCanAvoidWall() const {
  return m_avoidWallWaitMove ||
         (m_destCollideWallZoomDis > 0 && m_camera.m_enableAvoidWall && m_wallNormal.y < kSlopeCosine &&
          !m_rig.m_isDragCamera && m_rig.IsIn(CameraFollowMode::CFM_NormalKessun) &&
          !CacheLuaVariable::GetMapTypeState(MapKind::MAINCITY));
}

void CameraWallGuard::CameraAvoidWallUpdate() {
  if (!CheckCameraCanAvoidWall()) return Rest();
  const bool moves = m_target.IsInState(ActorStateType::Move);
  m_isAvoidingWall = moves || !m_avoidWallWaitMove;
  if (!m_isAvoidingWall) return;
  m_avoidWallWaitMove = false;
  if ((m_leftAvoidWallDelay -= m_rig.m_deltaTime) > 0) return;

  if (m_collideChangeAngleRotateUp == Vector3::zero) m_collideChangeAngleRotateUp = ChooseWayAround();
  const Vector3 tangent = Vector3::cross(m_wallNormal, m_collideChangeAngleRotateUp);
  const float speed =
      std::max(m_destCollideWallZoomDis * tuning.ms_avoidWallRotateSpeedCoef, tuning.ms_avoidWallRotateSpeedMin);
  m_rig.RotateCameraYToDir(moves ? -tangent - m_wallNormal * 0.01f : HeadingClearOfWall(tangent),
                           moves ? speed : speed * tuning.ms_avoidWallSpeedCoef, false);
  m_rig.UpdateRotateYCameraDir(true);
}

/// The shorter one, unless only the other side is open.
Vector3 CameraWallGuard::ChooseWayAround() const {
  const Vector3 axis = Vector3::cross(m_wallNormal, m_rig.m_heading).y < 0 ? Vector3::down : Vector3::up;
  const Vector3 side = Vector3::cross(m_rig.m_heading, axis) * m_camera.m_avoidWallBulgeJudegeDis;
  const auto isBlocked = [this](const Vector3& offset) {
    const Vector3 place = m_rig.m_cameraActuallyPosition + offset;
    return bool(PhysicsQuery::line(m_rig.m_cameraLookPosition, place, {CameraWalls::Mask(), true}).collider);
  };
  return isBlocked(side) && !isBlocked(-side) ? -axis : axis;
}

/// That in which the camera, at its full distance, stands just before the wall.
Vector3 CameraWallGuard::HeadingClearOfWall(const Vector3& tangent) const {
  const float toWall = std::max(0.0001f, m_wallDistance * Vector3::dot(m_rig.m_cameraForward, m_rig.m_heading) *
                                             Vector3::dot(m_rig.m_heading, m_wallNormal));
  const float reach = m_rig.m_currentMoveRadius - tuning.m_moveCenterToCameraDistance;
  const float along = std::sqrt(std::max(0.0f, reach * reach - toWall * toWall));
  return m_wallNormal * (toWall + 0.05f) - tangent * along;
}

void CameraWallGuard::Rest() {
  const Ptr<Camera>& lens = FollowCamera::Shared().m_Camera;
  m_avoidWallAfterDrag = m_rig.m_isDragCamera || m_rig.IsIn(CameraFollowMode::CFM_FaceTargetForwardKessun) ||
                         (lens && lens->transform()->parent() != m_camera.transform());
  m_leftAvoidWallDelay = m_avoidWallAfterDrag ? tuning.ms_avoidWallDelayWhenDrag : tuning.ms_avoidWallDelay;
  if (m_leftStopAvoidWallDelay > 0 && (m_leftStopAvoidWallDelay -= m_rig.m_deltaTime) <= 0)
    m_rig.StopRotateYCameraDir();
  if (std::exchange(m_isAvoidingWall, false)) m_leftStopAvoidWallDelay = m_camera.m_stopAvoidWallDelay;
  m_avoidWallWaitMove = m_rig.m_isDragCamera && m_camera.m_moveAvoidAfterDrag;
  m_collideChangeAngleRotateUp = Vector3::zero;
}

}  // namespace brelm
