#pragma once
#include "actors/states/JumpCurve.h"
#include "actors/states/TraversalState.h"

namespace brelm {

/// A card jumps from a jump point of the map to its landing point.
class JumpState : public TraversalState {
 public:
  enum class EJumpState { None, Start, Fly, Land, End };

  int GetStateType() const override { return ActorStateType::Jump; }
  void EnterState(BaseState* preState, const IStateEvent& evt) override;
  void LeaveState(BaseState* nextState) override;
  bool IsStateEnded(VInt) override { return m_isStateEnd; }
  void Update(float deltaTime) override;

 private:
  void Finish();
  void TouchGround();

  JumpCurve m_jumpCurve;
  Vector3 m_endPos;
  int m_jumpID = 0;
  float m_speed = 0, m_takeOffTime = 0;
  EJumpState m_jumpState = EJumpState::None;
};

}  // namespace brelm
