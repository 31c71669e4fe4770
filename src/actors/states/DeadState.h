#pragma once
#include "actors/states/machines/ActorState.h"

namespace brelm {

/// From an actor's death to its removal. A card is not removed: it waits to be revived, or for the next card.
class DeadState : public ActorState {
 public:
  int GetStateType() const override { return ActorStateType::Dead; }
  void Create() override;
  void Init() override;
  void OnAccepted(BaseState* preState, const IStateEvent& evt) override;
  void EnterState(BaseState* preState, const IStateEvent& evt) override;
  bool IsStateEnded(VInt) override { return m_isStateEnd = m_stateEnd; }
  bool isStateEndedLogic(VInt) override { return m_stateEnd; }
  void UpdateLogic(VInt deltaTime) override;

  /// In a lockstep battle the card begins to wait after two seconds, if it has not by then.
  void TimerRevive();

 private:
  bool CanEnterDeath(const IStateEvent& evt) const;
  void PlayDeathAnimation();
  void Shatter();
  void HandleDrop();
  void TellComponents();
  void AddDeathFx();
  void AnnounceFall(SceneActor* killer);
  void HandleWaitForRevive();
  bool HandleDeath();

  /// What is left of the time for which the body lies after its animation.
  VInt m_floatDownTime;
  bool m_waitForRevive = false;
  /// The death has been handled, and the actor stays all the same.
  bool m_isBodyKept = false;
  bool m_stateEnd = false;
  bool m_isForceDead = false;
};

}  // namespace brelm
