/*
 * Turns a head or eye bone towards a target, on top of the pose that it has, with angles measured
 * from the bone's left axis. The turn so far is kept in m_curRotate and moves to its goal, or back
 * to none, at a limited speed. It is the whole turn and not a step, so the bone needs its own pose
 * anew before each UpdateLookAt, or the turns pile up.
 */
#include "view/effects/BoneLookAt.h"

#include <algorithm>

#include "engine/scene/Transform.h"

namespace brelm {
namespace {

/// A turn beyond this many degrees is made in so many seconds, a smaller one in a second.
constexpr float kWideHeadTurn = 10, kWideHeadTurnSeconds = 0.3f;

}  // namespace

Vector3 BoneLookAtBase::WorldRotateAxis() const { return lookAtBone->rotation() * Vector3::left; }
Vector3 BoneLookAtBase::LocalRotateAxis() const { return lookAtBone->localRotation() * Vector3::left; }

void HeadLookAt::UpdateLookAt(const Vector3& target, float deltaTime) {
  if (!lookAtBone) return;
  const Vector3 way = target - lookAtBone->position(), axis = WorldRotateAxis();
  const float angle = Vector3::angle(axis, way);
  // With limits of 60, 120 and 150 to start, stay and recover, an angle of 100 aims at a turn of
  // 40, one of 130 at 60, and one of 150 goes back to none.
  if (angle < startLookAtAngle || angle >= recoverLookAtAngle) {
    lookAtState = angle >= recoverLookAtAngle ? eLookAtState::recover : eLookAtState::none;
    m_curRotate = Rotation::rotateTowards(m_curRotate, Rotation::identity, recoverSpeed * deltaTime);
  } else {
    lookAtState = angle > stayLookAtAngle ? eLookAtState::stay : eLookAtState::following;
    const float turn = std::min(angle, stayLookAtAngle) - startLookAtAngle;
    // A turn of 30 degrees runs at 100 degrees a second, one of 6 at only 6.
    const float speed = std::abs(turn) > kWideHeadTurn ? std::abs(turn) / kWideHeadTurnSeconds : turn;
    const Rotation goal = Rotation::angleAxis(turn, Vector3::cross(axis, way).normalized());
    m_curRotate = Rotation::rotateTowards(m_curRotate, goal, speed * deltaTime);
  }
  lookAtBone->setRotation(m_curRotate * lookAtBone->rotation());
}

void EyeLookAt::UpdateLookAt(const Vector3& target, float deltaTime) {
  if (!lookAtBone) return;
  // The state is only read here, so it has to be set elsewhere for the eye to recover.
  m_curRotate = lookAtState == eLookAtState::recover
                    ? Rotation::rotateTowards(m_curRotate, Rotation::identity, recoverSpeed * deltaTime)
                    : Rotation::rotateTowards(m_curRotate, GoalFor(target), followSpeed * deltaTime);
  lookAtBone->setLocalRotation(m_curRotate * lookAtBone->localRotation());
}

Rotation EyeLookAt::GoalFor(const Vector3& target) const {
  const Rotation intoParent = lookAtBone->parent() ? lookAtBone->parent()->rotation().inverse() : Rotation::identity;
  // All is worked out in the parent's space because the result is applied to the local rotation.
  const Vector3 way = intoParent * (target - lookAtBone->position()), forward = intoParent * lookAtBone->forward();
  const Vector3 about = Vector3::cross(LocalRotateAxis(), way);
  const float t = clamp01(std::abs(Vector3::dot(about.normalized(), forward.normalized())));
  // The limit blends smoothly by the axis of the turn: with 30 for X and 20 for Y, a t of 0.25
  // gives about 28.4.
  const float limit = lerp(maxLookAtAngleX, maxLookAtAngleY, t * t * (3 - 2 * t));
  return Rotation::angleAxis(std::min(Vector3::angle(way, LocalRotateAxis()), limit), about);
}

}  // namespace brelm
