#include "actors/states/machines/FightStateMachine.h"

#include "actors/states/BlockState.h"
#include "actors/states/ClimbState.h"
#include "actors/states/CollapseState.h"
#include "actors/states/CompeteState.h"
#include "actors/states/DeadState.h"
#include "actors/states/IdleState.h"
#include "actors/states/JumpState.h"
#include "actors/states/MoveState.h"
#include "actors/states/PoseStates.h"
#include "actors/states/RollUpState.h"
#include "actors/states/StateEvents.h"
#include "actors/states/UnControlState.h"
#include "combat/damage/reactions/DamageState.h"
#include "combat/skills/plays/SkillState.h"
#include "core/pools/ObjectPool.h"

namespace brelm {
namespace {

struct MachinePools {
  static constexpr int kLimit = 124;
  ObjectPool<FightStateMachine> cards{5, kLimit, &FightStateMachine::CreateFightStateMachine<CardFightStateMachine>};
  ObjectPool<FightStateMachine> staticMonsters{
      5, kLimit, &FightStateMachine::CreateFightStateMachine<StaticMonsterFightStateMachine>};
  ObjectPool<FightStateMachine> monsters{kLimit, kLimit,
                                         &FightStateMachine::CreateFightStateMachine<MonsterFightStateMachine>};

  static ObjectPool<FightStateMachine>* Of(ActorMachineType type) {
    auto& pools = processState<MachinePools>();
    switch (static_cast<ActorMachineType>(FightStateMachine::GetActorMachineTypePoolID(type))) {
      case ActorMachineType::MONSTER_MACHINE:
        return &pools.monsters;
      case ActorMachineType::CARDACTOR_MACHINE:
        return &pools.cards;
      case ActorMachineType::STATIC_MONSTER_MACHINE:
        return &pools.staticMonsters;
      default:
        return nullptr;
    }
  }
};

}  // namespace

// ---- The pools

int FightStateMachine::GetActorMachineTypePoolID(ActorMachineType type) {
  return static_cast<int>(type < ActorMachineType::NPC_STAND_MACHINE ? type : ActorMachineType::MONSTER_MACHINE);
}

Ptr<ActorStateMachine> FightStateMachine::CreateFightStateMachineByType(ActorMachineType type) {
  return GetFightStateMachineFromPool(type);
}

Ptr<FightStateMachine> FightStateMachine::GetFightStateMachineFromPool(ActorMachineType type) {
  auto* pool = MachinePools::Of(type);
  if (!pool) return nullptr;
  const Ptr<FightStateMachine> machine = pool->Fetch();
  machine->m_machineType = type;
  return machine;
}

void FightStateMachine::StoreFightStateMachine(const Ptr<ActorStateMachine>& machine) {
  const Ptr<FightStateMachine> pooled = as<FightStateMachine>(machine);
  if (auto* pool = pooled ? MachinePools::Of(pooled->m_machineType) : nullptr) pool->Store(pooled);
}

// ---- The states

void FightStateMachine::StateCreateHandle() {
  for (const Ptr<BaseState>& state : m_StatesList) state->Create();
}

void FightStateMachine::Initialize() {
  for (const Ptr<BaseState>& state : m_StatesList) state->Init();
}

void FightStateMachine::UnInitialize() {
  for (const Ptr<BaseState>& state : m_StatesList) {
    state->Destroy();
    // Timers and animations that would call it back were the last actor's.
    state->endLife();
  }
}

template <class... States>
void FightStateMachine::Build() {
  (AddState(make<States>()), ...);
  SetDefaultState(ActorStateType::Idle, std::make_unique<IdleEvent>());
  StateCreateHandle();
}

MonsterFightStateMachine::MonsterFightStateMachine() {
  Build<IdleState, MoveState, SkillState, DamageState, DeadState, AppearState, UnControlState, CollapseState,
        BlockState, RollUpState, CompeteState, VictoryState, FailState>();
}

CardFightStateMachine::CardFightStateMachine() {
  Build<IdleState, MoveState, SkillState, DamageState, DeadState, UnControlState, VictoryState, FailState, ClimbState,
        BlockState, RollUpState, JumpState, CompeteState>();
}

StaticMonsterFightStateMachine::StaticMonsterFightStateMachine() {
  Build<IdleState, DamageState, DeadState, UnControlState>();
}

}  // namespace brelm
