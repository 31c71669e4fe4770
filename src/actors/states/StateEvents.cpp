#include "actors/states/StateEvents.h"

#include "actors/SceneActor.h"
#include "map/props/climbing/SceneClimbPoint.h"

namespace brelm {

void NavEvent::ResetValue() {
  m_IsMutiPos = m_isAStarNav = false;
  m_desPosList.clear();
  m_curdesPosIndex = 0;
  m_speedAdd = VInt::zero;
  m_navType = SceneNavType::None;
}

VInt3 NavEvent::GetCurDesPos() const {
  const bool isOnPath = m_IsMutiPos && m_curdesPosIndex >= 0 && m_curdesPosIndex < m_desPosList.count();
  return isOnPath ? m_desPosList[m_curdesPosIndex] : m_desPos;
}

DeadEvent& DeadEvent::Forced(SceneActor* killer) {
  DeadEvent& death = Default();
  death.killer = killer;
  death.m_isForce = true;
  return death;
}

void JumpEvent::SendJumpEvent(SceneActor* actor, const Vector3& endPos, int jumpID, float speed) {
  JumpEvent& jump = Default();
  jump.m_jumpEndPos = endPos;
  jump.m_jumpID = jumpID;
  jump.m_speed = speed;
  if (actor) actor->TryChangeState(jump);
}

void ClimbEvent::SendClimbEvent(SceneActor* actor, const Ptr<SceneClimbPoint>& climbPoint) {
  if (!actor || !climbPoint) return;
  ClimbEvent& climb = Default();
  climb.m_curClimb = climbPoint;
  actor->TryChangeState(climb);
  climb.m_curClimb = nullptr;
}

}  // namespace brelm
