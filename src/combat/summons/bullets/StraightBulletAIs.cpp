/*
 * Moves the bullets that are thrown on a parabola and those that chase a target. Thrown ones fix
 * their launch speeds in InitLogic and then get each place from the start and the time in flight.
 * The chasing one keeps no such path: it steps from its last place towards where the target is
 * now.
 */
#include "combat/summons/bullets/StraightBulletAIs.h"

#include "actors/SceneActor.h"

namespace brelm {
namespace {

std::optional<Vector3> placeUnder(SceneActor* target) {
  if (!target) return std::nullopt;
  return target->GetLogicPosition().vec3();
}

}  // namespace

// Gravity is added, so it pulls down when negative: with speed 10, upward speed 5 and gravity -10,
// one second leads 10 ahead and back to the starting height.
VInt3 ThrownBulletAI::Offset(const VInt3& dir, VInt time) const {
  const VInt way = m_speed * time;
  return {dir.x * way, m_startVSpeed * time + m_gravity * time * time / 2, dir.z * way};
}

void ThrownBulletAI::FaceAlong(const VInt3& dir) {
  // This is the velocity that belongs to Offset, so the bullet tips over as it begins to fall.
  m_forward = VInt3(dir.x * m_speed, m_startVSpeed + m_gravity * m_lifeTime(), dir.z * m_speed).normalized();
}

void ThrownBulletAI::UpdateBulletPos(VInt deltaTime) {
  MoveAlong(deltaTime, [&](VInt time) { return GetOffsetEndPos(Offset(m_moveDir, time), true); });
  FaceAlong(m_moveDir);
}

// ---- Without a target

void NoTargetBulletAI::SetTargetAndEndPos() { m_endPos = ReferencePosition() + m_forward * 10.0f; }

void NoTargetBulletAI::InitLogic() {
  ThrownBulletAI::InitLogic();
  // Forward, turned by the elevation, is its sine and its cosine.
  const VInt3 elevation = VInt3::forward.RotateY(m_launchAngle[0]);
  // The upward part must be taken first, since the next line reduces m_speed to the part over the
  // ground. Speed 10 at 30 degrees gives 5 and about 8.66.
  m_startVSpeed = elevation.x * m_speed;
  m_speed = elevation.z * m_speed;
  m_moveDir = m_moveDir.RotateY(m_launchAngle[1]);
}

void NoTargetBulletAI::UpdateBulletPos(VInt deltaTime) {
  if (!m_followRotation) return ThrownBulletAI::UpdateBulletPos(deltaTime);
  // Only the direction turns with the shooter; the start stays where it is.
  const VInt3 dir = m_moveDir.RotateEuler(SummonerPose().euler - m_startEulerAngel);
  MoveAlong(deltaTime, [&](VInt time) { return GetOffsetFollowPosition(Offset(dir, time)); });
  FaceAlong(dir);
}

// ---- At a target

void HasTargetBulletAI::InitLogic() {
  // The aim was taken at the shot: a target that has gone since changes nothing.
  if (!m_hadTarget || !CalculateVerticalSpeed()) return EndAtOnce();
  ThrownBulletAI::InitLogic();
}

bool HasTargetBulletAI::CalculateVerticalSpeed() {
  const VInt3 way = m_endPos - m_startPos;
  const VInt time = m_speed == VInt::zero ? VInt::zero : way.magnitude2D() / m_speed;
  // Guards the division below: a target straight above or below gives no time either.
  if (time == VInt::zero) return false;
  // Solves Offset's height for the upward speed. For 10 over the ground at speed 5, level, with
  // gravity -10, the time is 2 and the result 10.
  m_startVSpeed = (way.y - m_gravity * time * time / 2) / time;
  return true;
}

std::optional<Vector3> HasTargetBulletAI::InitWarningPos() { return placeUnder(TargetActor()); }

// ---- After a target

void FollowTargetBulletAI::InitLogic() {
  if (!m_hadTarget) return EndAtOnce();
  FlyBulletAI::InitLogic();
}

void FollowTargetBulletAI::UpdateBulletPos(VInt deltaTime) {
  if (SceneActor* target = TargetActor(); !target || target->IsDead()) {
    AddDisappearFx();
    return EndAtOnce();
  }
  // Kept before the move, because SetFollowSplitPos measures its places from here.
  m_lastLogicPos = m_logicPos;
  SetEndPos();
  const VInt3 line = m_endPos - m_logicPos, dir = line.normalized();
  const VInt distance = line.magnitude(), step = deltaTime * m_speed;
  // Landing exactly on the end avoids overshooting, and the old direction stays because the line
  // may have no length.
  if (step >= distance) {
    m_logicPos = m_endPos;
  } else {
    m_logicPos += dir * step;
    m_forward = dir;
  }
  SetFollowSplitPos(deltaTime, distance, dir);
}

// If the limit were 0.02, a step of 0.05 would give places at 0.02 and 0.04, then the final one.
// Places at or beyond maxDis are left out, but the list is not empty even for the shortest step.
void FollowTargetBulletAI::SetFollowSplitPos(VInt deltaTime, VInt maxDis, const VInt3& dir) {
  m_tempFramePosList.clear();
  for (VInt time = FRAME_SPLIT_LIMIT; time < deltaTime && m_speed * time < maxDis; time += FRAME_SPLIT_LIMIT)
    m_tempFramePosList.add(m_lastLogicPos + dir * (m_speed * time));
  m_tempFramePosList.add(m_logicPos);
}

std::optional<Vector3> FollowTargetBulletAI::InitWarningPos() { return placeUnder(TargetActor()); }

}  // namespace brelm
