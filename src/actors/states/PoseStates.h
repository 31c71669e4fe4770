#pragma once
#include "actors/states/machines/ActorState.h"

namespace brelm {

/// A monster's entrance. It lasts until the animation "appear" is over, or the next event comes.
class AppearState : public ActorState {
 public:
  int GetStateType() const override { return ActorStateType::Appear; }
  void EnterState(BaseState* preState, const IStateEvent& evt) override;
  bool IsStateEnded(VInt deltaTime) override;
};

/// The winner's pose. The hero's tells the battle that it is over, and again when his animation has stopped.
class VictoryState : public ActorState {
 public:
  int GetStateType() const override { return ActorStateType::Victory; }
  void EnterState(BaseState* preState, const IStateEvent& evt) override;
  void LeaveState(BaseState* nextState) override;
  bool IsStateEnded(VInt) override { return false; }
  void Update(float deltaTime) override;

  /// Tells the battle that the hero has won, also where nobody is left to pose.
  static void ReportVictory();

 private:

  bool m_isFinish = false;
};

/// The loser's pose, which is left for idle only.
class FailState : public ActorState {
 public:
  int GetStateType() const override { return ActorStateType::Fail; }
  void Create() override { StateLeaveTransit(ActorStateType::All & ~ActorStateType::Idle, &Never); }
  void EnterState(BaseState* preState, const IStateEvent& evt) override;
  bool IsStateEnded(VInt) override { return false; }

  void HideOwnWeapon(bool hide);
};

}  // namespace brelm
