#pragma once
#include "actors/states/machines/ActorStateMachine.h"

namespace brelm {

/// The machines of fights are built once, with all their states, and go from actor to actor. So a state's `Init` sets
/// up all that depends on the actor, and forgets the last one.
class FightStateMachine : public ActorStateMachine {
 public:
  /// None for a type without machines.
  static Ptr<ActorStateMachine> CreateFightStateMachineByType(ActorMachineType type);
  static Ptr<FightStateMachine> GetFightStateMachineFromPool(ActorMachineType type);
  static void StoreFightStateMachine(const Ptr<ActorStateMachine>& machine);
  static int GetActorMachineTypePoolID(ActorMachineType type);
  template <class T>
  static Ptr<FightStateMachine> CreateFightStateMachine() {
    return make<T>();
  }

  int StateTypeCount() const override { return ActorStateType::Count; }
  void StateCreateHandle() override;
  void Initialize() override;
  /// Keeps the states.
  void UnInitialize() override;

 protected:
  /// For constructors. The default state is idle.
  template <class... States>
  void Build();
};

/// Only monsters appear and are routed.
class MonsterFightStateMachine : public FightStateMachine {
 public:
  MonsterFightStateMachine();
};

/// Only cards climb and jump.
class CardFightStateMachine : public FightStateMachine {
 public:
  CardFightStateMachine();
};

/// Neither moves nor casts.
class StaticMonsterFightStateMachine : public FightStateMachine {
 public:
  StaticMonsterFightStateMachine();
};

}  // namespace brelm
