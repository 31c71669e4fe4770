#pragma once
#include "Ground.h"

namespace brelm {

/// An object that takes part in one state of a StateMachine.
class IState : public Object {
 public:
  virtual void Enter() = 0;
  virtual void Execute() = 0;
  virtual void Exit() = 0;
};

/// A small state machine for general use, declared as it reads:
///
///   machine.In(Ball::Circling).Execute([this] { Circle(); }).On(Signal::Throw).GoTo(Ball::Flying);
///   machine.Initialize(Ball::Circling);
///   machine.Start();
///   machine.Fire(Signal::Throw, box(direction));
///
/// A state is there as soon as it is named. Its actions run before those of its attached object.
template <class StateId, class EventId>
class StateMachine {
  struct InnerState;
  struct Transition {
    EventId EventToTrigger;
    InnerState* Target;
  };

 public:
  using Action = Delegate<void()>;
  using MessageAction = Delegate<void(const Ptr<Object>& message)>;

  /// Declares one state. An action replaces the one that was given before.
  class StateBuilder {
   public:
    StateBuilder& ExecuteOnEnter(Action action) { return Set(m_state.ExecuteOnEnterAction, std::move(action)); }
    StateBuilder& Execute(Action action) { return Set(m_state.ExecuteAction, std::move(action)); }
    StateBuilder& ExecuteOnExit(Action action) { return Set(m_state.ExecuteOnExitAction, std::move(action)); }
    StateBuilder& HandleMsgAction(MessageAction action) { return Set(m_state.HandleMsgAction, std::move(action)); }
    StateBuilder& Attach(Ptr<IState> object) { return Set(m_state.AttachedState, std::move(object)); }
    StateBuilder& On(EventId event) { return Set(m_event, event); }
    StateBuilder& GoTo(StateId target) {
      m_state.transitions.add({m_event, &m_machine.StateOf(target)});
      return *this;
    }

   private:
    friend StateMachine;
    StateBuilder(StateMachine& machine, InnerState& state) : m_machine(machine), m_state(state) {}
    template <class T>
    StateBuilder& Set(T& place, T value) {
      place = std::move(value);
      return *this;
    }

    StateMachine& m_machine;
    InnerState& m_state;
    EventId m_event{};
  };

  StateMachine() = default;
  StateMachine(const StateMachine&) = delete;
  StateMachine& operator=(const StateMachine&) = delete;

  StateBuilder In(StateId state) { return {*this, StateOf(state)}; }
  /// Applies in every state, wins over the state's own transitions, and passes no parameter.
  void AddGlobalTransition(EventId event, StateId target) { m_globalTrans.add({event, &StateOf(target)}); }
  void Initialize(StateId initial) { InitialState = &StateOf(initial); }

  void Start() {
    isRuning = true;
    if (!_currentState) SetCurrentState(InitialState);
  }
  /// The next start enters the initial state afresh.
  void Stop() {
    isRuning = false;
    SetCurrentState(nullptr);
  }
  bool IsStarted() const { return isRuning; }

  /// Throws InvalidOperation unless the machine is initialised and running, as `Fire` does.
  void Execute() {
    CheckRunning();
    if (!_currentState) SetCurrentState(InitialState);
    Run(*_currentState, &InnerState::ExecuteAction, &IState::Execute);
  }

  /// Of several transitions for the event the last wins; all their targets get the parameter.
  void Fire(EventId event, const Ptr<Object>& parameter = nullptr) {
    CheckRunning();
    for (const Transition& transition : m_globalTrans) {
      if (transition.EventToTrigger == event) return SetCurrentState(transition.Target);
    }
    InnerState* next = nullptr;
    for (const Transition& transition : Current().transitions) {
      if (transition.EventToTrigger != event) continue;
      next = transition.Target;
      next->Evtparams = parameter;
    }
    if (next) SetCurrentState(next);
  }

  /// To the current state; with `needAccordant` only if that is the given one.
  void SendMsg(const Ptr<Object>& message, bool needAccordant = false, StateId state = {}) {
    if (!_currentState || (needAccordant && _currentState->Id != state)) return;
    if (_currentState->HandleMsgAction) _currentState->HandleMsgAction(message);
  }

  // These throw NullReference while no state is current.
  StateId CurrentStateId() const { return Current().Id; }
  const Ptr<IState>& CurrentStateObject() const { return Current().AttachedState; }
  /// The parameter of the event that led here.
  const Ptr<Object>& CurrentStateEvtParams() const { return Current().Evtparams; }

 private:
  struct InnerState {
    StateId Id{};
    List<Transition> transitions;
    Ptr<IState> AttachedState;
    Ptr<Object> Evtparams;
    Action ExecuteOnEnterAction, ExecuteAction, ExecuteOnExitAction;
    MessageAction HandleMsgAction;
  };

  InnerState& StateOf(StateId id) {
    InnerState& state = stateDict[id];
    state.Id = id;
    return state;
  }
  InnerState& Current() const {
    if (!_currentState) throw NullReference("The state machine has no current state");
    return *_currentState;
  }
  void CheckRunning() const {
    if (!InitialState) throw InvalidOperation("Cannot execute before state machine is initialized");
    if (!isRuning) throw InvalidOperation("Cannot execute before state machine is running");
  }
  static void Run(InnerState& state, Action InnerState::* action, void (IState::*step)()) {
    if (state.*action) (state.*action)();
    if (const Ptr<IState> object = state.AttachedState) (object.raw()->*step)();
  }
  void SetCurrentState(InnerState* next) {
    if (InnerState* left = _currentState) {
      Run(*left, &InnerState::ExecuteOnExitAction, &IState::Exit);
      left->Evtparams = nullptr;
    }
    _currentState = next;
    if (next) Run(*next, &InnerState::ExecuteOnEnterAction, &IState::Enter);
  }

  OrderedMap<StateId, InnerState> stateDict;
  List<Transition> m_globalTrans;
  InnerState* InitialState = nullptr;
  InnerState* _currentState = nullptr;
  bool isRuning = false;
};

}  // namespace brelm
