#pragma once
#include "actors/states/machines/ActorState.h"
#include "math/VInt3.h"

namespace brelm {

/// The roll out of a hit: a short arc, a moment on the ground, and the actor is on its feet. Only a hit leads into it,
/// and only a hit or a clash ends it early. Logic and view each fly the arc by their own clock.
class RollUpState : public ActorState {
 public:
  int GetStateType() const override { return ActorStateType::RollUp; }
  void Create() override;
  void EnterState(BaseState* preState, const IStateEvent& evt) override;
  void LeaveState(BaseState* nextState) override;
  bool IsStateEnded(VInt deltaTime) override;
  void Update(float deltaTime) override;
  void UpdateLogic(VInt deltaTime) override;

  VInt GetCurrentHorizontalSpeed() const;
  VInt GetViewCurrentHorizontalSpeed() const;

 private:
  struct Arc {
    /// Where it is so long after leaving that height.
    void FlyTo(VInt beginHeight, VInt time);
    bool IsDown() const { return height <= VInt::zero && upSpeed < VInt::zero; }

    VInt height, upSpeed;
    bool hasLanded = false;
  };

  VInt3 m_moveDir;
  /// On the actor clock.
  VInt m_rollBeginTime, m_rollEndTime;
  VInt m_beginHeight, m_viewPassTime;
  Arc m_logic, m_view;
};

}  // namespace brelm
