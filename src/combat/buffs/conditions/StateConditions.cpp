#include "combat/buffs/conditions/StateConditions.h"

#include <utility>

#include "actors/LockStepRoles.h"
#include "actors/SceneActor.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/movement/MoveTypes.h"
#include "actors/data/CreatureData.h"
#include "actors/kinds/CardActor.h"
#include "actors/states/ActorStateType.h"
#include "combat/buffs/BuffEvents.h"
#include "combat/buffs/BuffKinds.h"
#include "combat/damage/Fighter.h"
#include "combat/damage/reactions/DamageState.h"
#include "net/lockstep/LockStepManager.h"
#include "net/lockstep/actions/PlayerActions.h"

namespace brelm {
namespace {

/// As all clients see it: a card that its player steers is ahead of that on his own.
bool isSprinting(const SceneActor& actor) {
  if (LockStepRoles::IsSteeredByPlayer(actor))
    return LockStepManager::Instance()->m_move->IsSprinting(static_cast<const CardActor&>(actor).Rid());
  return actor.attributeComponent->m_moveData.m_moveType() == EMoveType::FullSpeedRun;
}

}  // namespace

bool StateWatchingCondition::IsIn(BuffWatchedState state) const {
  const DamageState* damage = DamageState::Of(m_targetActor);
  switch (state) {
    case BuffWatchedState::FullSpeedRun:
      return isSprinting(Target());
    case BuffWatchedState::BeatenDown:
      return damage && damage->IsBeatenDown();
    case BuffWatchedState::BlockValue:
      return Target().GetCreatureData()->m_blockValue() < Target().GetCreatureData()->m_maxBlockValue();
    case BuffWatchedState::Blocking:
      return IsInState(ActorStateType::Block);
    case BuffWatchedState::Recovery:
      return damage && damage->m_process() == DamageState::EHardProcess::H_ReCovering;
    case BuffWatchedState::Floating:
      return damage && damage->IsFloating();
    case BuffWatchedState::RollUp:
      return IsInState(ActorStateType::RollUp);
    case BuffWatchedState::Moving:
      return LockStepRoles::StateOf(Target()) == ActorStateType::Move;
    default:
      return false;
  }
}

void BuffEnterStateCondition::Init() {
  using enum BuffWatchedState;
  StateWatchingCondition::Init();
  // These two fire for a carrier that is in them already.
  m_wasIn =
      m_stateType != BeatenDown && m_stateType != Moving && IsIn(m_stateType == Recovery ? Floating : m_stateType);
}

bool BuffEnterStateCondition::Check() {
  using enum BuffWatchedState;
  if (m_stateType == BlockSuccess) return StateWatchingCondition::Check();
  if (m_stateType == Recovery) {
    const bool wasFloating = m_wasIn;
    m_wasIn = wasFloating ? IsInState(ActorStateType::Damage) : IsIn(Floating);
    return wasFloating && !m_wasIn && !IsIn(RollUp);
  }

  const bool isIn = IsIn(m_stateType);
  if (m_stateType == BlockValue || (m_stateType == Blocking && !m_wasIn)) return isIn;
  return !std::exchange(m_wasIn, isIn) && isIn;
}

bool BuffEnterStateCondition::Matches(const BuffTriggerEvent& event) const {
  return event.Is(TriggerBuffType::EnterState, 1) &&
         BuffWatchedState{event.m_conditions[0]} == BuffWatchedState::BlockSuccess;
}

void BuffExitStateCondition::Init() {
  StateWatchingCondition::Init();
  m_wasIn = IsIn(m_stateType);
}

bool BuffExitStateCondition::Check() {
  using enum BuffWatchedState;
  const bool isIn = IsIn(m_stateType);
  if (m_stateType == BlockValue) return isIn;
  if (m_stateType == FullSpeedRun || m_stateType == BeatenDown || m_stateType == Floating)
    return std::exchange(m_wasIn, isIn) && !isIn;
  if (m_stateType != Blocking && m_stateType != Recovery) return true;
  if (m_stateType == Recovery && !IsInState(ActorStateType::Damage)) return false;
  m_wasIn = m_wasIn || isIn;
  return m_wasIn && !isIn;
}

}  // namespace brelm
