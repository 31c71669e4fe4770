/*
 * Moves its object after a target in the late frame update, running one state handler per frame,
 * so a change of state takes effect a frame later. The first frame with a target picks waiting or
 * walking by distance; after that the two states hand over to each other at different distances.
 * Distances are measured to the target's offset point and leave height out.
 */
#include "actors/components/movement/FollowComponent.h"

#include "core/tools/BrelmTools/Scene.h"
#include "engine/scene/Clock.h"
#include "engine/scene/Transform.h"
#include "math/geometry/MathUtil.h"

namespace brelm {

Ptr<FollowComponent> FollowComponent::AddFollowComponent(const Ptr<SceneObject>& follower,
                                                         const Ptr<SceneObject>& target, float baseFollowSpeed,
                                                         float speedBonus, const Vector3& offset, float maxIdleDistance,
                                                         float minFollowDistance, float maxFollowDistance,
                                                         const Callback& fromIdleToFollow,
                                                         const Callback& fromFollowToIdle) {
  const auto follow = BrelmTools::GetOrAddComponent<FollowComponent>(follower);
  if (follow) {
    // A component that was there already keeps its current state, since `Init` does not reset it.
    follow->Init(target, baseFollowSpeed, speedBonus, offset, maxIdleDistance, minFollowDistance, maxFollowDistance,
                 fromIdleToFollow, fromFollowToIdle);
  }
  return follow;
}

void FollowComponent::Init(const Ptr<SceneObject>& target, float baseFollowSpeed, float speedBonus,
                           const Vector3& offset, float maxIdleDistance, float minFollowDistance,
                           float maxFollowDistance, const Callback& fromIdleToFollow,
                           const Callback& fromFollowToIdle) {
  m_targetGB = target;
  m_followSpeed = baseFollowSpeed * speedBonus;
  m_offset = offset;
  m_maxIdleDistance = maxIdleDistance;
  m_minFollowDistance = minFollowDistance;
  m_maxFollowDistance = maxFollowDistance;
  m_fromIdleToFollow = fromIdleToFollow;
  m_fromFollowToIdle = fromFollowToIdle;
}

void FollowComponent::onLateFrame() {
  if (!CheckLegal()) return;
  switch (m_currentState) {
    case EnumCurrentState::ECT_None:
      return UpdateNoneState();
    case EnumCurrentState::ECT_Idle:
      return UpdateIdleState();
    case EnumCurrentState::ECT_Follow:
      return UpdateFollowState();
  }
}

void FollowComponent::ChangeToIdle() {
  ChangeState(EnumCurrentState::ECT_Idle);
  if (m_fromIdleToFollow) m_fromIdleToFollow();
}

void FollowComponent::ChangeToFollow() {
  ChangeState(EnumCurrentState::ECT_Follow);
  if (m_fromFollowToIdle) m_fromFollowToIdle();
}

Vector3 FollowComponent::TargetPoint() const { return m_targetGB->transform()->toWorldPoint(m_offset); }
// A velocity rather than a unit vector, so the caller scales it by the frame time.
Vector3 FollowComponent::GetMoveDir() const { return transform()->forward() * m_followSpeed; }

float FollowComponent::GetDistance() const {
  return MathUtil::Get2DDistance(transform()->position(), TargetPoint(), MathUtil::AxleType::y);
}

void FollowComponent::UpdateNoneState() {
  ChangeState(GetDistance() <= m_maxIdleDistance ? EnumCurrentState::ECT_Idle : EnumCurrentState::ECT_Follow);
}

void FollowComponent::UpdateIdleState() {
  // Starting here and stopping at a shorter distance prevents flicker: with 3 and 1, an object 2
  // away keeps doing what it did. Were the stopping distance the larger, the states would
  // alternate each frame in between.
  if (GetDistance() >= m_maxIdleDistance) ChangeState(EnumCurrentState::ECT_Follow);
}

void FollowComponent::UpdateFollowState() {
  const float distance = GetDistance();
  if (distance <= m_minFollowDistance) return ChangeState(EnumCurrentState::ECT_Idle);

  Transform& self = *transform();
  const Vector3 here = self.position(), target = TargetPoint();
  // Must come before either move, since both read the new forward direction. The zero height keeps
  // the walk level.
  self.setForward({target.x - here.x, 0, target.z - here.z});
  if (distance >= m_maxFollowDistance) {
    // Lands short of the target by the idle distance: from 25 away, with limits of 20 and 3, it
    // ends 3 away, still in the follow state, and walks on from there. The jump keeps the object's
    // own height, while a walking step takes the target's.
    self.setPosition(Vector3(target.x, here.y, target.z) - self.forward() * m_maxIdleDistance);
  } else {
    self.setPosition(Vector3(here.x, target.y, here.z) + GetMoveDir() * Clock::delta());
  }
}

}  // namespace brelm
