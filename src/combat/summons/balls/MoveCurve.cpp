/*
 * Computes the paths of moving summons step by step in fixed point. Start sets a curve's state,
 * UpdateLogic advances the logic position, and Update copies that position for display, taking the
 * step itself outside lockstep battles. The curves differ in how they change direction or speed
 * between steps.
 */
#include "combat/summons/balls/MoveCurve.h"

#include "core/time/LockStep.h"

namespace brelm {

void MoveCurve::Restart(const VInt3& dir, VInt speed) {
  m_curDir = dir;
  m_curSpeed = speed;
  m_curPos = VInt3::zero;
  m_curViewPos = {};
}

void MoveCurve::Update(float deltaTime) {
  if (!LockStep::IsOn()) UpdateLogic(VInt(deltaTime));
  m_curViewPos = m_curPos.vec3();
}

void LinerCurve::UpdateLogic(VInt deltaTime) { m_curPos += m_curDir * deltaTime * m_curSpeed; }

void RandomReflectCurve::Start(const VInt3& dir, const VInt3& normal, VInt speed) {
  Restart(VInt3::Reflect(dir, normal).normalized(), speed);
}

void RandomReflectCurve::UpdateLogic(VInt deltaTime) {
  // At this angle to the normal or less it grazes the surface, or is leaving it already.
  constexpr int kGrazing = 110;
  VInt3 normal;
  // Without a check, or when it reports no surface, the path stays straight. Meeting a surface
  // head-on gives 180 degrees and bounces; 100 degrees does not.
  if (m_rcheck && m_rcheck(normal) && VInt3::Angle(m_curDir, normal) > kGrazing)
    m_curDir = VInt3::Reflect(m_curDir, normal).normalized();
  m_curPos += m_curDir * deltaTime * m_curSpeed;
}

void LeftRightCurve::Start(bool isLeft, const VInt3& dir, const VInt3& leftNormal, VInt cycle_t, VInt speed) {
  Restart(dir, speed);
  m_cycle = cycle_t;
  // Half a cycle first centres the zigzag on the starting line: with a cycle of 2 it turns after
  // 1, then after every 2.
  m_leftTime = cycle_t / 2;
  m_leftNormal = leftNormal;
  m_beCurLeft = isLeft;
}

void LeftRightCurve::UpdateLogic(VInt deltaTime) {
  m_leftTime -= deltaTime;
  m_curPos += m_curDir * (deltaTime * m_curSpeed);
  if (m_leftTime > VInt::zero) return;
  m_curDir = VInt3::Reflect(m_curDir, m_beCurLeft ? m_leftNormal : -m_leftNormal);
  m_beCurLeft = !m_beCurLeft;
  m_leftTime = m_cycle;
}

void ParabolaCurve::Start(VInt vSpeed, VInt hSpeed, const VInt3& dir, VInt verticalAcc) {
  Restart(VInt3::zero, VInt::zero);
  m_horizonDir = VInt3(dir.x, VInt::zero, dir.z).normalized();
  m_verticalSpeed = vSpeed;
  m_horizonSpeed = hSpeed;
  m_verticalAcc = verticalAcc;
}

void ParabolaCurve::UpdateLogic(VInt deltaTime) {
  // The move uses the speeds from before this step. With both speeds and the acceleration at 10
  // and a step of 0.1, it goes 1 up and 1 along, then both speeds fall to about 9.
  m_curPos += VInt3::up * (m_verticalSpeed * deltaTime) + m_horizonDir * (m_horizonSpeed * deltaTime);
  m_verticalSpeed -= m_verticalAcc * deltaTime;
  // The loss is a share of the speed, so a step longer than a second would turn it negative
  // without the floor at zero.
  if (m_horizonSpeed > VInt::zero) m_horizonSpeed = VInt::Max(VInt::zero, m_horizonSpeed - m_horizonSpeed * deltaTime);
}

void CirleFollowCurve::Start(const VInt3& center, const VInt3& forward, VInt radius, VInt speed) {
  m_center = center;
  m_sForward = forward;
  m_radius = radius;
  m_curAngle = VInt::zero;
  m_active = true;
  UpdateSpeed(speed);
  m_curPos = m_center + m_sForward * m_radius;
  m_curViewPos = m_curPos.vec3();
}

void CirleFollowCurve::UpdateSpeed(VInt speed) {
  m_curSpeed = speed;
  // Speed over circumference gives turns per second: radius 2 and speed 12.57 make about one, or
  // 36 degrees in a step of 0.1.
  m_angleSpeed = speed == VInt::zero ? VInt::zero : speed / (VInt::Two * m_radius * VInt::PI);
}

void CirleFollowCurve::UpdateLogic(VInt deltaTime) {
  if (!m_active) return;
  m_curAngle += m_angleSpeed * deltaTime * 360;
  // Turned from the starting direction each time, so rounding in one step's position does not
  // carry into the next.
  const VInt3 outwards = m_sForward.RotateY(m_curAngle.scalari());
  m_curDir = VInt3::Cross(VInt3::up, outwards);
  m_curPos = m_center + outwards.normalized() * m_radius;
}

void CirleFollowCurve::Update(float deltaTime) {
  if (m_active) MoveCurve::Update(deltaTime);
}

}  // namespace brelm
