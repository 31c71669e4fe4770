#include "actors/states/machines/ActorStateMachineComponent.h"

#include "actors/components/ActorAttributeComponent.h"
#include "actors/data/CreatureData.h"
#include "actors/kinds/CardActor.h"
#include "actors/kinds/NPCActor.h"
#include "actors/states/StateEvents.h"
#include "actors/states/machines/ActorState.h"
#include "actors/states/machines/FightStateMachine.h"
#include "battle/teams/BattleTeamMgr.h"
#include "combat/damage/ActorAttackedComponent.h"
#include "core/logging/FileLog.h"
#include "core/settings/Constants.h"
#include "core/time/LockStep.h"
#include "lua/CacheLuaVariable.h"
#include "lua/interface/WrapSys.h"
#include "net/lockstep/LockStepNetMsgLogic.h"
#include "net/lockstep/actions/LockStepData.h"

namespace brelm {
namespace {

LockStepMonsterDeadData newsOfDeath(int64_t dead, const SceneActor* killer) {
  LockStepMonsterDeadData news;
  news.m_mid = dead;
  news.m_killerUid = killer ? killer->m_uniqueID : -1;
  return news;
}

}  // namespace

SceneActor* ActorStateMachineComponent::Owner() const { return static_cast<SceneActor*>(GetBaseOwner()); }

// ---- Life

void ActorStateMachineComponent::SetBaseOwner(BaseSceneActor* actor) {
  ActorComponent::SetBaseOwner(actor);
  for (const auto& machine : m_StateMachines) machine->m_SceneActor = Owner();
}

void ActorStateMachineComponent::Initialize() {
  for (const auto& machine : m_StateMachines) machine->Initialize();
  m_waitDead.reset();
  m_OnUpdateLocgicStateEvent = [this](BaseState* state, VInt) { OnStateUpdateLogicCommon(state); };
}

void ActorStateMachineComponent::OnStartLogic() {
  ActorComponent::OnStartLogic();
  SetActiveStateMachine(Owner()->StateMachineType);
}

void ActorStateMachineComponent::UnInitialize() {
  SetActiveStateMachine(ActorMachineType::NONE);
  for (const auto& machine : std::exchange(m_StateMachines, {})) {
    machine->UnInitialize();
    machine->m_StateMachineComponent = nullptr;
    FightStateMachine::StoreFightStateMachine(machine);
  }
  m_OnUpdateLocgicStateEvent = nullptr;
}

void ActorStateMachineComponent::Update(float deltaTime) {
  if (m_ActiveStateMachine) m_ActiveStateMachine->Update(deltaTime);
}

void ActorStateMachineComponent::UpdateLogic(VInt deltaTime) {
  if (m_ActiveStateMachine) m_ActiveStateMachine->UpdateLogic(deltaTime);
}

// ---- The machines

ActorStateMachine* ActorStateMachineComponent::Find(ActorMachineType type) const {
  for (const auto& machine : m_StateMachines) {
    if (machine->m_machineType == type) return machine.raw();
  }
  return nullptr;
}

ActorStateMachine* ActorStateMachineComponent::GetStateMachine(const std::type_info& type) const {
  for (const auto& held : m_StateMachines) {
    if (ActorStateMachine* machine = held.raw(); typeid(*machine) == type) return machine;
  }
  return nullptr;
}

bool ActorStateMachineComponent::IsContainStateMachineByType(ActorMachineType type) const { return Find(type); }

bool ActorStateMachineComponent::AddStateMachine(const Ptr<ActorStateMachine>& machine) {
  if (!machine || Find(machine->m_machineType)) return false;
  machine->m_StateMachineComponent = this;
  m_StateMachines.add(machine);
  return true;
}

bool ActorStateMachineComponent::RegisterNewStateMachine(const Ptr<ActorStateMachine>& machine) {
  if (!AddStateMachine(machine)) return false;
  machine->m_SceneActor = Owner();
  machine->Initialize();
  return true;
}

void ActorStateMachineComponent::SetActiveStateMachine(ActorMachineType type) {
  ActorStateMachine* next = Find(type);
  if (next == m_ActiveStateMachine || (!next && type != ActorMachineType::NONE)) return;
  if (ActorStateMachine* last = m_ActiveStateMachine) {
    last->End();
    m_OnStateMachineChanged.Invoke(last, false);
  }
  m_ActiveStateMachine = next;
  if (!next) return;
  next->Begin(Owner());
  m_OnStateMachineChanged.Invoke(next, true);
}

ActorState* ActorStateMachineComponent::ActiveState() const {
  return m_ActiveStateMachine ? static_cast<ActorState*>(m_ActiveStateMachine->GetActiveState()) : nullptr;
}

int ActorStateMachineComponent::StateType() const { return ActiveState() ? ActiveState()->GetStateType() : 0; }

void ActorStateMachineComponent::HandleComponentToState(const IStateEvent& evt) {
  if (m_ActiveStateMachine) m_ActiveStateMachine->SendEvent(evt);
}

// ---- Death

void ActorStateMachineComponent::OnStateUpdateLogicCommon(BaseState* state) {
  // Who rolls up dies when he has come to his feet.
  if (Owner()->IsDead() && !(StateType() & (ActorStateType::Dead | ActorStateType::RollUp))) {
    ActorDeadCheck(state);
  } else {
    m_waitDead.reset();
  }
}

void ActorStateMachineComponent::ActorDeadCheck(BaseState* state) {
  SceneActor* owner = Owner();
  if (m_waitDead == LockStepNetMsgLogic::ConnectNumber() || CacheLuaVariable::GetMapTypeState(MapKind::MAINCITY))
    return;
  if (owner->attributeComponent && owner->attributeComponent->IsInCombineSkill) return;
  if (state->GetStateType() == ActorStateType::Damage && !state->m_isStateEnd) return;

  SceneActor* killer = GetKiller();
  if (IsDeathForServer()) {
    // News that the channel has dropped is sent again with the next tick, and what a lost link may have swallowed with
    // the next connect, unless a missed frame brings it. Told out of such a frame, it would kill whoever has been revived
    // since.
    if (LockStepNetMsgLogic::IsCatchingUp()) return;
    if (SendCardDeadInfo(killer) || SendMonsterDeadInfo(killer)) m_waitDead = LockStepNetMsgLogic::ConnectNumber();
  } else if (CacheLuaVariable::GetMapTypeState(MapKind::FREE_PRACTICE)) {
    WrapSys::RebirthActor(owner->m_SerialID);
  } else {
    DeadEvent& death = DeadEvent::Default();
    death.killer = killer;
    owner->TryChangeState(death);
  }
}

bool ActorStateMachineComponent::IsDeathForServer() const {
  if (!LockStep::IsOn() || !Constants::Shared().ENABLE_ASYNC_ACTOR_DEATH) return false;
  const auto* npc = dynamic_cast<NPCActor*>(Owner());
  return npc ? npc->CheckIsEliteOrBoss() : dynamic_cast<CardActor*>(Owner()) != nullptr;
}

SceneActor* ActorStateMachineComponent::GetKiller() const {
  const SceneActor* owner = Owner();
  if (owner->attributeComponent && owner->attributeComponent->IsInCombineSkill) return nullptr;
  return owner->attackedComponent ? owner->attackedComponent->Killer() : nullptr;
}

bool ActorStateMachineComponent::SendCardDeadInfo(SceneActor* killer) {
  const auto* card = dynamic_cast<CardActor*>(Owner());
  if (!card) return false;
  LockStepMonsterDeadData news = newsOfDeath(BattleTeamMgr::Instance()->GetPlayerRIDByCard(card->m_SerialID), killer);
  news.m_cardID = card->m_cardID;
  FileLog::Push(concat("Begin Send ePlayer_Dead[trid,killer]:", news.m_mid, ",", news.m_killerUid));
  return LockStepNetMsgLogic::SendClientAction(LockStepActionType::ePlayer_Dead, news);
}

bool ActorStateMachineComponent::SendMonsterDeadInfo(SceneActor* killer) {
  const auto* npc = dynamic_cast<NPCActor*>(Owner());
  return npc && npc->CheckIsEliteOrBoss() &&
         LockStepNetMsgLogic::SendClientAction(LockStepActionType::eMonster_Dead, newsOfDeath(npc->m_uniqueID, killer));
}

}  // namespace brelm
