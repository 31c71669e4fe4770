#include "actors/states/IdleState.h"

#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/ActorController.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/kinds/CardActor.h"
#include "actors/presentation/animation/ActorAnimationComponent.h"
#include "lua/CacheLuaVariable.h"

namespace brelm {

void IdleState::Create() {
  StateEnterTransit(ActorStateType::Dead, [this](BaseState*, const IStateEvent&) { return !IsOwnerOutOfHealth(); });
  StateLeaveTransit(ActorStateType::Skill,
                    [this](BaseState*, const IStateEvent& evt) { return IsOwnerFreeToCast(evt); });
}

void IdleState::Init() {
  m_preState = ActorStateType::Idle;
  m_isWaitingSkillAnimEnd = m_isHeldStill = false;
}

void IdleState::EnterState(BaseState* preState, const IStateEvent&) {
  if (preState) m_preState = preState->GetStateType();
  m_isWaitingSkillAnimEnd =
      m_preState == ActorStateType::Skill && OwnerAnimation() && dynamic_cast<CardActor*>(m_Owner());
  if (!m_isWaitingSkillAnimEnd) PlayIdleAnimation();
}

void IdleState::PlayIdleAnimation() {
  const SceneActor* owner = m_Owner();
  if (!owner->m_ActorController || m_preState == ActorStateType::Idle || !OwnerAnimation()) return;
  if (IsOwnerOutOfHealth() && !CacheLuaVariable::Shared().m_isStateSync) return;
  bool isOnGuard = m_preState & PlayFightIdleMask;
  if (IsOwnerOnMount()) {
    isOnGuard =
        (isOnGuard || m_preState == ActorStateType::Skill) && owner->attributeComponent->m_moveData.TransitToStop();
  }
  OwnerAnimation()->PlayIdleAnim(isOnGuard, m_preState);
}

void IdleState::LeaveState(BaseState*) { HoldStill(false); }

void IdleState::HoldStill(bool holds) {
  if (std::exchange(m_isHeldStill, holds) == holds || !OwnerAnimation()) return;
  holds ? OwnerAnimation()->PauseAnimation() : OwnerAnimation()->ResumeAnimation();
}

void IdleState::UpdateLogic(VInt deltaTime) {
  const SceneActor* owner = m_Owner();
  // A jump has taken him out of his own state before he had thawed.
  if (owner->attributeComponent)
    HoldStill(owner->attributeComponent->m_actorStateSnapshot.CheckInControll(EActorControllState::C_Frozen));
  if (owner->attributeComponent && owner->attributeComponent->m_moveData.TransitToStop()) {
    const VInt speed = owner->attributeComponent->m_moveData.CurrentMoveSpeed();
    owner->moveComponent->AddDeltaPosition((owner->GetLogicForward() * speed * deltaTime).vec3());
  }
  if (!m_isWaitingSkillAnimEnd || OwnerAnimation()->GetNormalizedTime() < VInt::One) return;
  m_isWaitingSkillAnimEnd = false;
  const bool isAboutToRide =
      IsOwnerOnMount() && owner->m_ActorController && owner->m_ActorController->m_MoveDir != VInt3::zero;
  if (!isAboutToRide) PlayIdleAnimation();
}

}  // namespace brelm
