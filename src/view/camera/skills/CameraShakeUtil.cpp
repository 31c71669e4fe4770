/*
 * Runs camera shakes as swings from side to side and sums them into offsets. StartShake splits a
 * shake into up to three entries, one for each motion. On every update each entry moves along its
 * swing, adds its value to the position or the rotation, and drops out once its time is over.
 */
#include "view/camera/skills/CameraShakeUtil.h"

#include "view/camera/skills/ShakeCamera.h"

namespace brelm {

void CameraShakeUtil::StartShake(const Ptr<ShakeCamera>& shake, double timeNow) {
  StartShake(shake, Motion::Translate, shake->m_Strength, timeNow);
  StartShake(shake, Motion::Zoom, shake->m_frontStrength, timeNow);
  StartShake(shake, Motion::Roll, shake->m_rollAngle, timeNow);
}

void CameraShakeUtil::StartShake(const Ptr<ShakeCamera>& shake, Motion motion, float strength, double timeNow) {
  for (CameraShakeData& running : m_shakeDataList) {
    if (running.m_shakeCfg != shake || running.m_motion != motion) continue;
    running.m_passTime = 0;
    running.m_lastUpdateTime = timeNow;
    // The new strength takes the side that the swing is heading for: a swing towards -0.1, renewed
    // with 0.5, now leads to -0.5.
    running.m_curEndValue = running.m_curEndValue >= 0 ? std::abs(strength) : -std::abs(strength);
    return;
  }
  if (approximately(strength, 0)) return;
  const VInt duration = shake->m_timeOnHit == VInt::zero ? shake->m_time.y - shake->m_time.x : shake->m_timeOnHit;
  // A frame ahead, so that the frame of the blow shows something already.
  constexpr float kHeadStart = 0.033f;
  // A shake with swings of 0.07 seconds thus stands at 0.47 of its first swing in the same frame.
  // The lead counts towards its duration as well.
  m_shakeDataList.add({shake, motion, duration.scalar(), timeNow - kHeadStart, strength});
}

void CameraShakeUtil::CameraShakeData::Update(double timeNow) {
  const auto elapsed = static_cast<float>(timeNow - std::exchange(m_lastUpdateTime, timeNow));
  if (elapsed <= 0) return;
  m_passTime += elapsed;
  m_curLerpValue += elapsed / m_shakeCfg->m_Duraction;
  if (m_curLerpValue < 1) return;
  // Time left over is dropped, so an update ends at most one swing and the peak is shown even
  // after a long frame.
  m_curLerpValue = 0;
  m_curStartValue = m_curEndValue;
  // A strength of 0.4 with a factor of 0.5 gives swings that end at 0.4, -0.2, 0.1 and so on.
  m_curEndValue *= -m_shakeCfg->m_strengthDesc;
}

float CameraShakeUtil::CameraShakeData::Value() const {
  const float value = lerp(m_curStartValue, m_curEndValue, m_curLerpValue);
  const float gain = m_shakeCfg->m_strengthOffset;
  // A gain of -0.5 halves only the negative side: -0.4 becomes -0.2, while 0.4 stays.
  return value * gain > 0 ? value * std::abs(gain) : value;
}

void CameraShakeUtil::UpdateShake(double timeNow) {
  Vector3 offset;
  Rotation roll;
  UpdateAndGetShakeResult(Vector3::forward, timeNow, offset, roll);
}

bool CameraShakeUtil::UpdateAndGetShakeResult(const Vector3& cameraForward, double timeNow, Vector3& positionOffset,
                                              Rotation& rotationOffset) {
  if (IsEmpty()) return false;
  for (CameraShakeData& shake : m_shakeDataList) {
    shake.Update(timeNow);
    switch (shake.m_motion) {
      case Motion::Translate: {
        const float angle = static_cast<float>(shake.m_shakeCfg->m_StartAngle) * kDegreesToRadians;
        positionOffset += Rotation::look(cameraForward) * Vector3(std::sin(angle), std::cos(angle), 0) * shake.Value();
        break;
      }
      case Motion::Zoom:
        positionOffset += cameraForward * shake.Value();
        break;
      case Motion::Roll:
        rotationOffset = rotationOffset * Rotation::angleAxis(shake.Value(), Vector3::forward);
        break;
    }
  }
  m_shakeDataList.removeIf([](const CameraShakeData& shake) { return shake.m_passTime >= shake.m_duration; });
  return true;
}

}  // namespace brelm
