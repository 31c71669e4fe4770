#pragma once
#include "actors/states/machines/ActorState.h"

namespace brelm {

/// One side of a clash between the hero and a monster. It is entered at the start and again with the result. The actor
/// is invincible meanwhile, and free again a little after the result, the winner sooner than the loser.
class CompeteState : public ActorState {
 public:
  int GetStateType() const override { return ActorStateType::Compete; }
  void Create() override;
  void EnterState(BaseState* preState, const IStateEvent& evt) override;
  /// Left before the result, it ends the clash.
  void LeaveState(BaseState* nextState) override;
  bool IsStateEnded(VInt deltaTime) override;
  void UpdateLogic(VInt deltaTime) override;

  /// The result is there.
  bool m_endState = false;

 private:
  void OnStartAnimationEnd();
  VInt TimeSinceResult() const;
  /// Invincibility is counted, and the clash gives back its own hold only.
  void HoldInvincibility(bool holds);

  VInt m_endTime;
  bool m_isWinner = false, m_holdsInvincibility = false;
};

}  // namespace brelm
