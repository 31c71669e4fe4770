#include "view/camera/follow/CameraModes.h"

#include "actors/SceneActor.h"
#include "actors/data/MonsterData.h"
#include "actors/states/ActorStateType.h"
#include "ai/ActorBehaviorComponent.h"
#include "battle/compete/CompetePlay.h"
#include "battle/statistics/CFightInfoSys.h"
#include "combat/damage/specials/ActorDriveComponent.h"
#include "combat/skills/team/SyncPeerlessSys.h"
#include "core/events/EventSys.h"
#include "core/settings/ConstantsData.h"
#include "engine/scene/Clock.h"
#include "lua/CacheLuaVariable.h"
#include "view/camera/follow/LockArea.h"
#include "view/camera/skills/CameraEntries.h"

namespace brelm {

namespace {

constexpr int kSyncPeerlessRotateSpeed = 2007122, kSyncPeerlessCameraHeight = 2007140;
constexpr float kLowCameraHeight = 1.5f;

bool wantsHighAngleView() {
  const CacheLuaVariable& map = CacheLuaVariable::Shared();
  return map.m_useHighAngleView && !CacheLuaVariable::GetMapTypeState(MapKind::CITY) && !map.m_isInSaftyArea;
}

}  // namespace

// ---- The choice

void CameraModes::RefreshFollowMode() {
  using enum CameraFollowMode;
  const CameraFollowMode last = m_rig.m_lastFollowMode = m_rig.m_currentFollowMode;
  if (CameraRig::IsClashing()) {
    m_rig.m_currentFollowMode = wantsHighAngleView() ? CFM_HighAngleView : m_camera.m_defaultFollowMode;
    return;
  }
  if (m_syncPeerlessFocus) {
    m_rig.m_currentFollowMode = CFM_AroundTarget;
    m_rig.m_currentMoveRadius = SyncPeerlessSys::GetCameraRadius();
  }
  m_rig.m_currentFollowMode = ChooseMode(*m_target.actor());
  if (m_rig.IsIn(last)) return;
  if (last == CFM_LockDir) m_rig.m_cameraHeight = tuning.m_originalCameraHeight;
  if (last != CFM_HighAngleView && !m_rig.IsIn(CFM_HighAngleView)) return;
  tuning.ReadDragSpeed(m_rig.IsIn(CFM_HighAngleView));
  m_rig.CalculateCameraHeight();
}

CameraFollowMode CameraModes::ChooseMode(const SceneActor& owner) {
  if (!approximately(m_recordCameraRotateSpeed, 0)) {
    tuning.m_aroundModeRotateSpeed = m_recordCameraRotateSpeed;
    return CameraFollowMode::CFM_AroundTarget;
  }
  if (m_target.m_isFixPos) return m_camera.m_defaultFollowMode;
  if (owner.GetSceneActorType() != ActorType::Player && !owner.IsVehicle() && !m_target.m_recordCameraTarget)
    return LookFromLow(CameraFollowMode::CFM_LockDir, -m_target.Forward());
  if (owner.IsVehicle() && owner.driveComponent->m_isDriving) return ChooseVehicleMode(owner);
  return wantsHighAngleView() ? CameraFollowMode::CFM_HighAngleView : ChooseFightMode(owner);
}

CameraFollowMode CameraModes::ChooseVehicleMode(const SceneActor& vehicle) {
  const VehicleType type = vehicle.driveComponent->m_vehicleType;
  if (type == VehicleType::NuPao) return LookFromLow(CameraFollowMode::CFM_LockDir, m_target.Forward());
  if (type != VehicleType::TouShiChe) return m_rig.m_currentFollowMode;
  return LookFromLow(CameraFollowMode::CFM_FaceTargetForwardKessun, m_target.Forward());
}

CameraFollowMode CameraModes::LookFromLow(CameraFollowMode mode, const Vector3& direction) {
  m_rig.m_cameraHeight = kLowCameraHeight;
  m_lockDirection = direction;
  return mode;
}

CameraFollowMode CameraModes::ChooseFightMode(const SceneActor& owner) {
  using enum CameraFollowMode;
  const CacheLuaVariable& settings = CacheLuaVariable::Shared();
  const bool blocks = owner.StateType == ActorStateType::Block;
  if (m_target.HasFreeLockTarget() && !(blocks && settings.m_faceBlockDirWhenLock))
    return settings.m_allwaysFaceLockTarget ? CFM_LockAttackTarget : CFM_LockAttackTargetLazy;
  if (blocks) return m_camera.m_defaultBlockFollowMode;
  if (m_rig.IsIn(CFM_NormalKessun) && m_isCurMount1 && !CacheLuaVariable::GetMapTypeState(MapKind::MAINCITY))
    tuning.ReadRidingDistance();
  return m_camera.m_defaultFollowMode;
}

// ---- The modes

void CameraModes::UpdateFollowTarget() {
  using enum CameraFollowMode;
  RefreshFollowMode();
  switch (m_rig.m_currentFollowMode) {
    case CFM_NormalKessun:
      UpdateNormal();
      break;
    case CFM_FaceTargetForwardKessun:
      ChaseFocus(true);
      m_rig.RotateCameraYToDir(m_target.Forward());
      m_rig.m_currentMoveRadius = Vector3::distance(m_rig.m_moveCenter, m_rig.m_focusPosition);
      m_rig.PlaceAnchor();
      break;
    case CFM_LockDir:
      ChaseFocus(true);
      if (!m_rig.m_isRotatingY) m_rig.RotateCameraYToDir(m_lockDirection);
      break;
    case CFM_AroundTarget: {
      ChaseFocus(true);
      // A goal that runs ahead faster than the camera can.
      const float lead = std::copysign(720 * Clock::delta(), tuning.m_aroundModeRotateSpeed);
      m_rig.RotateCameraYToDir(Rotation::angleAxis(lead, Vector3::up) * m_rig.m_heading,
                               std::abs(tuning.m_aroundModeRotateSpeed), true);
      break;
    }
    case CFM_LockAttackTarget:
      UpdateLock();
      break;
    case CFM_LockAttackTargetLazy:
      UpdateLazyLock();
      break;
    case CFM_HighAngleView:
      UpdateHighAngleView();
      break;
    case CFM_QTE:
      UpdateQte();
      break;
  }
  m_rig.m_focusPosition.y = m_rig.m_targetPosition.y;
}

void CameraModes::ChaseFocus(bool mayDip) {
  const SceneActor& owner = *m_target.actor();
  if (CameraRig::IsClashing() && owner.GetMonsterData()) {
    const Vector3 between =
        owner.GetViewPosition() + m_target.Forward() * owner.GetMonsterData()->m_APMfightposition.scalar();
    m_rig.m_focusPosition = {between.x, m_rig.m_focusPosition.y, between.z};
  } else if (m_syncPeerlessFocus) {
    m_rig.m_focusPosition = *m_syncPeerlessFocus;
    m_rig.m_cameraHeight = tuning.m_originalCameraHeight + ConstantsData::GetValue(kSyncPeerlessCameraHeight);
  } else {
    m_rig.UpdateFocusPosition(mayDip && !m_glide);
  }
}

void CameraModes::UpdateNormal() {
  ChaseFocus(true);
  if (m_rig.IsHeadingLocked()) m_rig.PlaceAnchor();
  if (m_rig.m_lastFollowMode == CameraFollowMode::CFM_LockAttackTarget)
    m_heightSmoothSpeedCurRecoverTime = tuning.m_heightSmoothSpeedRecoverTime;
  if (m_rig.m_heightSmoothSpeedAdd != 0 && (m_heightSmoothSpeedCurRecoverTime -= m_rig.m_deltaTime) < 0)
    m_rig.m_heightSmoothSpeedAdd = 0;
}

/// Tells whether the lock may turn the camera now.
bool CameraModes::BeginLockFrame(bool setsHeight) {
  ChaseFocus(false);
  if (setsHeight) m_rig.m_cameraHeight = tuning.m_originalCameraHeight + tuning.m_lockTargetCameraHeightAdd;
  m_rig.m_heightSmoothSpeedAdd = tuning.m_lockTargetHeightSmoothSpeedAdd;
  if (m_rig.m_lastFollowMode == CameraFollowMode::CFM_FaceTargetForwardKessun) {
    m_rig.LockHeadingFor(tuning.m_dragLockDirTime);
  } else if (!m_rig.IsIn(m_rig.m_lastFollowMode)) {
    m_rig.m_dragLockEndTime = 0;
  }
  if (m_rig.IsHeadingLocked() && !m_glide) m_rig.StopRotateYCameraDir();
  return !m_rig.IsHeadingLocked();
}

void CameraModes::UpdateLock() {
  if (!BeginLockFrame(!CameraRig::IsClashing())) return;
  const Vector3 heading = FlatDirection(m_rig.m_focusPosition - m_rig.m_moveCenter);
  Vector3 way = m_target.LockTargetPosition() - m_rig.m_focusPosition;
  way.y = 0;
  const Vector3 goal = LockArea::GoalFor(tuning, way, heading);
  if (goal == Vector3::zero) return;
  const float byAngle = lerp(1, tuning.m_lockTargetRotateSpeedReduction,
                             ShareBetween(tuning.m_lockTargetMaxAngleCos, tuning.m_lockTargetMinAngleCos,
                                          Vector3::dot(way.normalized(), heading) + 1));
  const float byDistance =
      lerp(tuning.m_lockTargetMinRotateSpeed, tuning.m_lockTargetMaxRotateSpeed,
           ShareBetween(tuning.m_lockTargetRotateSpeedMinDis, tuning.m_lockTargetRotateSpeedMaxDis, way.length()));
  m_rig.RotateCameraYToDir(goal, byAngle * CacheLuaVariable::Shared().m_cameraLockTargetRotateSpeed * byDistance,
                           false);
}

void CameraModes::UpdateLazyLock() {
  const bool mayTurn = BeginLockFrame(true), stands = m_target.IsInState(ActorStateType::Idle);
  const bool rests = stands && m_rig.m_nowTime > m_lockTargetStopingTime;
  if (rests) m_rig.StopRotateYCameraDir();
  if (!stands) m_lockTargetStopingTime = m_rig.m_nowTime + m_camera.m_lockTargetStopTime;
  const Vector3 way = m_target.LockTargetPosition() - m_rig.m_focusPosition;
  if (rests || !mayTurn || way.length() <= std::max(0.0f, tuning.m_lockTargetEnableDistance)) {
    m_curLockTargetLimitRotateSpeed = tuning.m_lockTargetStartupRotateSpeed;
    return;
  }

  m_curLockTargetLimitRotateSpeed += m_rig.m_deltaTime * tuning.m_lockTargetStartupRotateSpeedAdd;
  const float byAngle = lerp(tuning.m_lockTargetLazyMaxRotateSpeed, tuning.m_lockTargetLazyMinRotateSpeed,
                             ShareBetween(tuning.m_lockTargetLazyMaxAngleCos, tuning.m_lockTargetLazyMinAngleCos,
                                          Vector3::dot(way.normalized(), m_rig.m_heading)));
  const float fading = ShareBetween(0, m_camera.m_lockTargetStopTime, static_cast<float>(m_lockTargetStopingTime - m_rig.m_nowTime));
  m_rig.RotateCameraYToDir(way, std::min(m_curLockTargetLimitRotateSpeed, byAngle * fading), true);
}

void CameraModes::UpdateHighAngleView() {
  const bool locks = m_target.HasFreeLockTarget();
  if (!locks) {
    ChaseFocus(false);
  } else if (CacheLuaVariable::Shared().m_allwaysFaceLockTarget) {
    UpdateLock();
  } else {
    UpdateLazyLock();
  }
  if (!CameraRig::IsClashing()) {
    m_rig.m_focusPosition = m_rig.m_targetPosition;
    m_rig.m_cameraHeight = tuning.m_originalCameraHeight + (locks ? tuning.m_highAngleViewLockTargetHeightOffset : 0);
  }
  if (!m_rig.m_isRotatingY) m_rig.PlaceAnchor();
}

void CameraModes::UpdateQte() {
  const Ptr<ActorBehaviorComponent>& mind = m_target.actor()->behaviorComponent;
  const SceneActor* other = mind ? mind->GetCurTarget() : nullptr;
  if (!other) return;
  Vector3 way = other->GetPosition() - m_rig.m_targetPosition;
  way.y = 0;
  m_rig.m_focusPosition = m_rig.m_targetPosition + way / 2;
  m_rig.m_heading = -RightOf(way.normalized());
  m_rig.PlaceAnchor();
}

void CameraModes::ForgetRequests() {
  m_glide.reset();
  m_syncPeerlessFocus.reset();
  m_recordCameraRotateSpeed = m_inputAngle = m_inputRadius = m_inputDecreasedHeight = 0;
  HoldRadius();
}

// ---- From one actor to another

void CameraModes::CheckIfNeedUpdateChangeTarget(bool force) {
  if (!force && !CacheLuaVariable::Shared().m_isMultiActorGame) return;
  m_target.ForgetFocusPoint();
  m_rig.SetTargetPosition(m_target.FocusPoint());
  const Vector3 way = m_rig.m_targetPosition - m_rig.m_focusPosition;
  m_glide = Glide{m_rig.m_focusPosition, std::hypot(way.x, way.z)};
  m_rig.LockHeadingFor(1);
  if (!LosesLockTargetFromView() && m_glide->distanceLeft <= tuning.ms_changeTargetHardMoveJudgeDis) return;

  m_glide = Glide{m_glide->focus, tuning.ms_changeTargetHardMoveMaxDis, tuning.ms_changeTargetHardMoveSpeedScale, 0.1f};
  m_rig.m_cameraPosition.y = m_rig.m_targetPosition.y + m_rig.m_cameraHeight + m_rig.m_dragCameraHeight;
  m_rig.StopRotateYCameraDir();
  if (m_target.m_lockTarget) m_rig.m_heading = FlatDirection(m_target.LockTargetPosition() - m_rig.m_targetPosition);
  EventSys::AddEventNow(
      EEventType::RadialBlur, box(RadialBlurType::vary),
      make<CameraRadialBlur>(0, tuning.ms_changeTargetRadialBlurTime, tuning.ms_changeTargetRadialBlurDist,
                             tuning.ms_changeTargetRadialBlurStrength));
}

bool CameraModes::LosesLockTargetFromView() {
  if (!m_rig.IsInLockMode()) return false;
  if (m_target.m_lockTarget && CFightInfoSys::Instance()->JudgeIsInOutOfFight(m_target.m_lockTarget, true)) {
    EventSys::AddEventNow(EEventType::UI_Msg_SetUnLockAllTarget);
    return false;
  }
  const Vector3 anchor = m_rig.m_targetPosition - m_rig.m_heading * m_rig.m_currentMoveRadius;
  const Vector3 way = m_target.LockTargetPosition() - anchor;
  const float cone = m_rig.IsIn(CameraFollowMode::CFM_LockAttackTarget) ? tuning.ms_changeTargetMaxDiffAngleCosVal
                                                                        : tuning.ms_changeTargetMaxDiffAngleCosValLazy;
  return Vector3::dot(FlatDirection(way), m_rig.m_heading) <= cone ||
         std::hypot(way.x, way.z) <= m_rig.m_currentMoveRadius;
}

void CameraModes::UpdateChangeTarget() {
  if (!m_glide) return;
  Glide& glide = *m_glide;
  const float speed = lerp(tuning.ms_changeTargetMinFocusSpeed, tuning.ms_changeTergetMaxFocusSpeed,
                           ShareBetween(0, tuning.ms_changeTargetHardMoveJudgeDis, glide.distanceLeft));
  glide.distanceLeft = std::max(0.0f, glide.distanceLeft - speed * m_rig.m_deltaTime * glide.speedScale);
  glide.focus = m_rig.m_targetPosition - FlatDirection(m_rig.m_targetPosition - glide.focus) * glide.distanceLeft;
  m_rig.m_focusPosition = glide.focus;
  m_rig.PlaceAnchor();
  if ((glide.timeUntilTurn -= m_rig.m_deltaTime) <= 0) TurnToLockTargetInGlide();
  if (glide.distanceLeft > 0) return m_rig.LockHeadingFor(1);
  m_glide.reset();
  m_rig.m_dragLockEndTime = 0;
}

void CameraModes::TurnToLockTargetInGlide() {
  const Vector3 heading = m_rig.m_heading;
  if (m_rig.IsIn(CameraFollowMode::CFM_LockAttackTargetLazy)) {
    const Vector3 way = FlatDirection(m_target.LockTargetPosition() - m_rig.m_moveCenter);
    const float cosine = Vector3::dot(way, heading), enough = tuning.ms_changeTargetMaxRotateEndAngleCosValLazy;
    if (cosine > enough) return;
    const float rest = tuning.ms_changeTargetMaxRotateEndAngleLazy * (Vector3::dot(way, RightOf(heading)) > 0 ? -1 : 1);
    const float speed = lerp(tuning.ms_changeTargetMaxRotateSpeedLazy, tuning.ms_changeTargetMinRotateSpeedLazy,
                             ShareBetween(tuning.ms_changeTargetMaxDiffAngleCosValLazy, enough, cosine));
    m_rig.RotateCameraYToDir(Rotation::angleAxis(rest, Vector3::up) * way, speed, true);
  } else if (m_rig.IsIn(CameraFollowMode::CFM_LockAttackTarget)) {
    const Vector3 way = m_target.LockTargetPosition() - m_rig.m_focusPosition;
    const Vector3 goal = LockArea::GoalFor(tuning, way, heading);
    if (goal == Vector3::zero) return;
    const float cone = tuning.ms_changeTargetMaxDiffAngleCosVal;
    const float speed = lerp(tuning.ms_changeTargetMaxRotateSpeed, tuning.ms_changeTargetMinRotateSpeed,
                             ShareBetween(cone, 2 * cone, Vector3::dot(FlatDirection(way), heading)));
    m_rig.RotateCameraYToDir(goal, speed, true);
  }
}

// ---- The flight around a team's Peerless

void CameraModes::StartSyncPeerlessRotation(const Vector3& focus) {
  m_syncPeerlessFocus = focus;
  m_recordCameraRotateSpeed = static_cast<float>(ConstantsData::GetIntValue(kSyncPeerlessRotateSpeed));
  HoldRadius();
}

bool CameraModes::UpdateSyncPeerlessCamera() {
  if (!m_syncPeerlessFocus) return false;
  const Ptr<SyncPeerlessSys>& team = SyncPeerlessSys::Instance();
  if (team->m_isCameraRotating || team->m_isSlowSate) return false;
  m_syncPeerlessFocus.reset();
  m_recordCameraRotateSpeed = 0;
  HoldRadius();
  return true;
}

// ---- The clash

void CameraModes::InputCameraMoveAngle(const Vector3& input) {
  // The clash is over. A horse that has gone in it has left the height of a low view.
  if (input == Vector3::zero) m_rig.CalculateCameraHeight();
  m_inputAngle = input.x;
  m_inputRadius = input.y != 0 ? input.y : tuning.m_defaultMoveRadius;
  m_inputDecreasedHeight = input.z != 0 ? input.z : tuning.m_originalCameraHeight;
  HoldRadius();
}

void CameraModes::UpdateCompeteInputParam() {
  const CompetePlay::Tuning& clash = CompetePlay::Shared();
  const auto stepAt = [this](VInt speed) { return speed.scalar() * m_rig.m_deltaTime; };
  if (m_inputAngle != 0) {
    const float left = moveTowards(m_inputAngle, 0, stepAt(clash.m_cameraAngularSpeed));
    return m_rig.TurnHeading(std::exchange(m_inputAngle, left) - left);
  }

  if (m_inputDecreasedHeight != 0) {
    const bool isHigh = m_rig.IsIn(CameraFollowMode::CFM_HighAngleView);
    const float step = stepAt(isHigh ? clash.m_cameraHighViewLinearSpeed : clash.m_cameraLinearSpeed);
    m_rig.m_cameraHeight = moveTowards(m_rig.m_cameraHeight, m_inputDecreasedHeight, step);
    if (m_rig.m_cameraHeight == m_inputDecreasedHeight) m_inputDecreasedHeight = 0;
  }
  if (m_inputRadius > 0 && m_inputRadius != m_rig.m_currentMoveRadius) {
    m_rig.m_currentMoveRadius =
        moveTowards(m_rig.m_currentMoveRadius, m_inputRadius, stepAt(clash.m_cameraLinearSpeed));
    m_rig.PlaceAnchor();
  } else if (m_inputRadius != 0 && !CameraRig::IsClashing()) {
    // The radius belongs to the modes and the player's setting again.
    m_inputRadius = 0;
    HoldRadius();
  }
}

}  // namespace brelm
