#pragma once
#include "actors/states/machines/ActorState.h"

namespace brelm {

/// Where every state that ends leads to. It never ends by itself.
class IdleState : public ActorState {
 public:
  /// Who comes from one of these stays on guard.
  static constexpr int PlayFightIdleMask = ActorStateType::Move | ActorStateType::Block;

  int GetStateType() const override { return ActorStateType::Idle; }
  void Create() override;
  void Init() override;
  void EnterState(BaseState* preState, const IStateEvent& evt) override;
  void LeaveState(BaseState* nextState) override;
  bool IsStateEnded(VInt) override { return m_isStateEnd = false; }
  bool isStateEndedLogic(VInt) override { return false; }
  void UpdateLogic(VInt deltaTime) override;

 private:
  void PlayIdleAnimation();
  void HoldStill(bool holds);

  int m_preState = ActorStateType::Idle;
  /// A card lets the animation of its skill play out.
  bool m_isWaitingSkillAnimEnd = false;
  /// Frozen in mid-motion.
  bool m_isHeldStill = false;
};

}  // namespace brelm
