#pragma once
#include <optional>

#include "actors/components/ActorComponent.h"
#include "actors/states/machines/ActorMachineType.h"
#include "core/events/FastEvent.h"

namespace brelm {

class ActorState;
class ActorStateMachine;
class BaseState;
class SceneActor;
struct IStateEvent;

/// Hosts an actor's state machines, at most one of them active, and lets the actor die when its health has run out.
///
/// Death is checked after every logic update of a state. In a lockstep battle cards, elites and bosses do not die by
/// themselves: they tell the server, and die with the frame that brings the news to everybody.
class ActorStateMachineComponent : public ActorComponent {
 public:
  void SetBaseOwner(BaseSceneActor* actor) override;
  /// After the combos, before all else.
  int UpdatePriority() const override { return 10; }
  void Initialize() override;
  /// Gives the machines back to their pools.
  void UnInitialize() override;
  void OnStartLogic() override;
  void Update(float deltaTime) override;
  void UpdateLogic(VInt deltaTime) override;

  /// False when there is one of its type already.
  bool AddStateMachine(const Ptr<ActorStateMachine>& machine);
  /// Adds and initialises it.
  bool RegisterNewStateMachine(const Ptr<ActorStateMachine>& machine);
  bool IsContainStateMachineByType(ActorMachineType type) const;
  /// `NONE` stops the active one. Nothing happens for its own type, and for one that is not there.
  void SetActiveStateMachine(ActorMachineType type);
  ActorStateMachine* GetActiveStateMachine() const { return m_ActiveStateMachine; }
  template <class T>
  T* GetStateMachine() const {
    return static_cast<T*>(GetStateMachine(typeid(T)));
  }

  /// 0 and null without an active state.
  int StateType() const;
  ActorState* ActiveState() const;
  /// Dropped while no machine is active.
  void HandleComponentToState(const IStateEvent& evt);

  SceneActor* GetKiller() const;
  /// Whether the owner is a card, or an elite or boss, and the news of its death is on its way.
  bool SendCardDeadInfo(SceneActor* killer);
  bool SendMonsterDeadInfo(SceneActor* killer);

  /// Called after each logic update of the active state.
  Delegate<void(BaseState* state, VInt deltaTime)> m_OnUpdateLocgicStateEvent;
  FastEvent<Delegate<void(ActorStateMachine* machine, bool isActive)>> m_OnStateMachineChanged;

 private:
  SceneActor* Owner() const;
  ActorStateMachine* Find(ActorMachineType type) const;
  ActorStateMachine* GetStateMachine(const std::type_info& type) const;
  void OnStateUpdateLogicCommon(BaseState* state);
  void ActorDeadCheck(BaseState* state);
  bool IsDeathForServer() const;

  List<Ptr<ActorStateMachine>> m_StateMachines;
  ActorStateMachine* m_ActiveStateMachine = nullptr;
  /// The server has been told in that connect, and its frame is awaited.
  std::optional<int> m_waitDead;
};

}  // namespace brelm
