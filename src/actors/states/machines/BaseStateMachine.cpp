#include "actors/states/machines/BaseStateMachine.h"

#include <bit>

#include "actors/SceneActor.h"
#include "core/time/LockStep.h"
#include "core/tools/BrelmTools/Diagnostics.h"
#include "engine/base/Log.h"

namespace brelm {
namespace {

constexpr int kLoggedCallers = 15;

size_t numberOfStateBit(int stateType) {
  return static_cast<size_t>(std::countr_zero(static_cast<unsigned>(stateType)));
}

}  // namespace

// ---- The states

void BaseStateMachine::AddState(const Ptr<BaseState>& state) {
  BaseState*& place = m_StatesIndex.at(numberOfStateBit(state->GetStateType()));
  if (place) return Log::error("Register state failed!");
  place = state.raw();
  state->m_StateMachine = this;
  m_StatesList.add(state);
}

BaseState* BaseStateMachine::GetState(int stateType) const {
  const size_t number = numberOfStateBit(stateType);
  return std::has_single_bit(static_cast<unsigned>(stateType)) && number < m_StatesIndex.size() ? m_StatesIndex[number]
                                                                                                : nullptr;
}

void BaseStateMachine::SetDefaultState(int stateType, std::unique_ptr<IStateEvent> evt) {
  if (!GetState(stateType)) return;
  m_DefualtState = GetState(stateType);
  m_DefualtStateEvent = evt ? std::move(evt) : std::make_unique<IStateEvent>();
}

void BaseStateMachine::StateCreateHandle() {
  for (const Ptr<BaseState>& state : m_StatesList) {
    state->Create();
    state->Init();
  }
}

void BaseStateMachine::Initialize() {
  m_ActiveState = nullptr;
  StateCreateHandle();
}

void BaseStateMachine::UnInitialize() {
  for (const Ptr<BaseState>& state : m_StatesList) state->Destroy();
  m_ActiveState = m_DefualtState = nullptr;
  m_StatesIndex = {};
  m_StatesList.clear();
  m_actor = nullptr;
}

// ---- Running

void BaseStateMachine::Begin(BaseSceneActor* actor) {
  m_actor = dynamic_cast<SceneActor*>(actor);
  SetActiveState(m_DefualtState);
  if (m_DefualtState) Enter(m_DefualtState, nullptr, *m_DefualtStateEvent);
}

void BaseStateMachine::End() {
  if (m_ActiveState) Leave(m_ActiveState, nullptr);
  m_ActiveState = nullptr;
}

void BaseStateMachine::Update(float deltaTime) {
  BaseState* state = m_ActiveState;
  if (!state || state->m_isStateEnd) return;
  state->Update(deltaTime);
  OnStateUpdate(state);
}

void BaseStateMachine::UpdateLogic(VInt deltaTime) {
  if (!m_ActiveState) {
    SetActiveState(m_DefualtState);
    if (m_DefualtState) m_DefualtState->EnterState(nullptr, *m_DefualtStateEvent);
    return;
  }
  // Each of these steps may change the state, or end the machine.
  if (m_ActiveState->IsStateEnded(deltaTime) && m_ActiveState) {
    OnStateEnd(m_ActiveState);
    GotoState(m_ActiveState, m_DefualtState, *m_DefualtStateEvent);
  }
  if (m_ActiveState) m_ActiveState->UpdateLogic(deltaTime);
  if (m_ActiveState) OnSteteUpdateLogic(m_ActiveState, deltaTime);
}

// ---- Changes of state

void BaseStateMachine::SendEvent(const IStateEvent& evt) {
  if (!m_ActiveState) return Log::error("current active active state is null");
  m_ActiveState->HandleEvent(evt);
}

void BaseStateMachine::GotoState(BaseState* preState, BaseState* nextState, const IStateEvent& evt) {
  if (preState && preState != nextState) Leave(preState, nextState);
  // A card that steps out of the battle has gone by the end of that skill, and its machine has ended. Only a death finds
  // it all the same.
  if (preState && !m_ActiveState && !(nextState && nextState->GetStateType() == ActorStateType::Dead)) return;
  if (!nextState) nextState = m_DefualtState;
  SetActiveState(nextState);
  Enter(nextState, preState, evt);
  if (m_actor && LockStep::IsLogging() && LockStep::IsInLogicTick()) {
    LockStep::Log(m_actor->m_uniqueID, " GotoState  pre:", preState ? preState->GetStateType() : 0,
                  " next:", nextState->GetStateType(), BrelmTools::GetStackInfo(kLoggedCallers));
  }
}

void BaseStateMachine::SetState(BaseState* nextState, const IStateEvent& evt) {
  if (!nextState) return;
  if (m_ActiveState) Leave(m_ActiveState, nextState);
  Enter(nextState, m_ActiveState, evt);
  SetActiveState(nextState);
}

void BaseStateMachine::SetActiveState(BaseState* state) {
  m_ActiveState = state;
  if (state && m_actor) m_actor->StateType = state->GetStateType();
}

void BaseStateMachine::Enter(BaseState* nextState, BaseState* preState, const IStateEvent& evt) {
  OnPreEnterState(nextState, preState, evt);
  // Its last end must not cost it the frames before its first tick.
  if (nextState != preState) nextState->m_isStateEnd = false;
  nextState->EnterState(preState, evt);
  OnPostEnterState(nextState, preState, evt);
}

void BaseStateMachine::Leave(BaseState* state, BaseState* nextState) {
  OnPreLeaveState(state, nextState);
  state->LeaveState(nextState);
  OnPostLeaveState(state, nextState);
}

}  // namespace brelm
