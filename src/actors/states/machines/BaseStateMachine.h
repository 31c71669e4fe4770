#pragma once
#include <array>

#include "actors/states/machines/BaseState.h"

namespace brelm {

class BaseSceneActor;
class SceneActor;

/// Holds at most one state for each bit, one of them active. Nobody switches states: they send an event, and the guards
/// decide. A refusal is silent.
class BaseStateMachine : public Object {
 public:
  /// How many bits its states can have.
  virtual int StateTypeCount() const = 0;
  virtual void StateCreateHandle();
  virtual void Initialize();
  virtual void UnInitialize();
  /// Never changes the state.
  virtual void Update(float deltaTime);
  /// An ended state hands over to the default state, which has its first update in the same tick.
  virtual void UpdateLogic(VInt deltaTime);
  virtual void SendEvent(const IStateEvent& evt);

  /// A second state for the same bit is logged and ignored.
  void AddState(const Ptr<BaseState>& state);
  /// Nothing when no state has the bit.
  void SetDefaultState(int stateType, std::unique_ptr<IStateEvent> evt);
  BaseState* GetState(int stateType) const;
  BaseState* GetDefaultState() const { return m_DefualtState; }
  BaseState* GetActiveState() const { return m_ActiveState; }
  template <class T>
  bool IsInState() const {
    return m_ActiveState && typeid(*m_ActiveState) == typeid(T);
  }

  /// Enters the default state.
  void Begin(BaseSceneActor* actor);
  /// Leaves the active state. The actor's state word keeps its last bit.
  void End();
  /// Without asking the guards. The next state is active already while it is entered; null stands for the default one.
  void GotoState(BaseState* preState, BaseState* nextState, const IStateEvent& evt);
  /// Without asking the guards. Even the active state is left first, and the next one is active only afterwards.
  void SetState(BaseState* nextState, const IStateEvent& evt);

 protected:
  virtual void OnStateEnd(BaseState* /*state*/) {}
  virtual void OnStateUpdate(BaseState* /*state*/) {}
  virtual void OnSteteUpdateLogic(BaseState* /*state*/, VInt /*deltaTime*/) {}
  virtual void OnPreEnterState(BaseState* /*nextState*/, BaseState* /*preState*/, const IStateEvent& /*evt*/) {}
  virtual void OnPostEnterState(BaseState* /*nextState*/, BaseState* /*preState*/, const IStateEvent& /*evt*/) {}
  virtual void OnPreLeaveState(BaseState* /*activeState*/, BaseState* /*nextState*/) {}
  virtual void OnPostLeaveState(BaseState* /*activeState*/, BaseState* /*nextState*/) {}

  List<Ptr<BaseState>> m_StatesList;
  SceneActor* m_actor = nullptr;

 private:
  void SetActiveState(BaseState* state);
  void Enter(BaseState* nextState, BaseState* preState, const IStateEvent& evt);
  void Leave(BaseState* state, BaseState* nextState);

  /// By the number of their bit.
  std::array<BaseState*, ActorStateType::Count> m_StatesIndex{};
  BaseState* m_DefualtState = nullptr;
  std::unique_ptr<IStateEvent> m_DefualtStateEvent;
  BaseState* m_ActiveState = nullptr;
};

}  // namespace brelm
