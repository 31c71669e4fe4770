#pragma once
#include <array>

#include "actors/states/ActorStateType.h"
#include "actors/states/machines/IStateEvent.h"
#include "math/VInt.h"

namespace brelm {

class BaseState;
class BaseStateMachine;

/// May this state be entered from that one?
using StateEnterTransitDelegate = Delegate<bool(BaseState* preState, const IStateEvent& evt)>;
/// May this state be left for that one?
using StateLeaveTransitDelegate = Delegate<bool(BaseState* nextState, const IStateEvent& evt)>;

/// One state of a BaseStateMachine. It is made once and serves one actor after the other:
///
///   Create, (Init, (EnterState, updates, LeaveState)*, Destroy)*
///
/// `Create` registers the guards, as lambdas over `this` (a bound delegate would hold its own owner for ever). A change
/// happens when the leave guard of the active state and then the enter guard of the wanted one agree; a missing guard
/// agrees. Guards only answer, and anybody may ask them: what is to come of an answer is done in `OnAccepted`,
/// `OnRefused` and `OnHeld`.
class BaseState : public Object {
 public:
  virtual void Create() {}
  virtual void Init() {}
  virtual void Destroy() {}
  /// `preState` is null when the machine starts. An accepted event for the active state enters it again without leaving
  /// it: `preState` then is the state itself.
  virtual void EnterState(BaseState* /*preState*/, const IStateEvent& /*evt*/) {}
  /// Both guards have agreed to enter this state. The other one has yet to be left.
  virtual void OnAccepted(BaseState* /*preState*/, const IStateEvent& /*evt*/) {}
  /// This state's own guard has kept the actor out, or in.
  virtual void OnRefused(BaseState* /*preState*/, const IStateEvent& /*evt*/) {}
  virtual void OnHeld(BaseState* /*nextState*/, const IStateEvent& /*evt*/) {}
  /// `nextState` is null when the machine ends.
  virtual void LeaveState(BaseState* /*nextState*/) {}
  virtual void LeaveStateLogic(BaseState* /*nextState*/) {}
  /// Asked before every logic update; an ended state gives way to the default state, whatever the guards say.
  virtual bool IsStateEnded(VInt /*deltaTime*/) { return true; }
  virtual bool isStateEndedLogic(VInt /*deltaTime*/) { return true; }
  virtual void Update(float /*deltaTime*/) {}
  virtual void UpdateLogic(VInt /*deltaTime*/) {}
  /// Its bit of ActorStateType.
  virtual int GetStateType() const = 0;
  /// The active state gets every event.
  virtual void HandleEvent(const IStateEvent& evt);

  /// One guard for all states of the mask. A second one for the same state throws InvalidOperation.
  void StateEnterTransit(int mask, const StateEnterTransitDelegate& guard);
  void StateLeaveTransit(int mask, const StateLeaveTransitDelegate& guard);
  bool TryTransitState(BaseState* nextState, const IStateEvent& evt);

  BaseStateMachine* m_StateMachine = nullptr;
  /// Kept by the state's own `IsStateEnded`. While it is set the state gets no frame update.
  bool m_isStateEnd = false;

 protected:
  // Guards that need no thought.
  static bool Always(BaseState*, const IStateEvent&) { return true; }
  static bool Never(BaseState*, const IStateEvent&) { return false; }

 private:
  /// By the number of the other state's bit.
  using Guards = std::array<StateEnterTransitDelegate, ActorStateType::Count>;
  void AddGuard(Guards& guards, int mask, const StateEnterTransitDelegate& guard);
  static bool Agrees(const Guards& guards, BaseState* other, const IStateEvent& evt);

  Guards m_StateEnterTransit, m_StateLeaveTransit;
};

}  // namespace brelm
