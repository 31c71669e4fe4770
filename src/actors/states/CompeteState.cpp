#include "actors/states/CompeteState.h"

#include "actors/SceneActor.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/presentation/animation/ActorAnimationComponent.h"
#include "actors/states/StateEvents.h"
#include "battle/compete/CompetePlay.h"
#include "core/time/ActorClock.h"

namespace brelm {

void CompeteState::Create() {
  using Type = ActorStateType;
  StateEnterTransit(Type::Damage | Type::Dead, &Never);
  StateLeaveTransit(Type::Damage, [this](BaseState*, const IStateEvent&) { return m_endState; });
  StateLeaveTransit(Type::All & ~Type::Damage, [this](BaseState*, const IStateEvent&) {
    const auto& tuning = CompetePlay::Shared();
    return m_endState && TimeSinceResult() > (m_isWinner ? tuning.m_winnerInputTime : tuning.m_loserInputTime);
  });
}

VInt CompeteState::TimeSinceResult() const { return ActorClock::Now() - m_endTime; }

void CompeteState::HoldInvincibility(bool holds) {
  if (std::exchange(m_holdsInvincibility, holds) != holds) m_Owner()->attributeComponent->SetIsInvincible(holds);
}

void CompeteState::EnterState(BaseState*, const IStateEvent& evt) {
  const auto& clash = dynamic_cast<const CompeteEvent&>(evt);
  m_endState = !clash.m_start;
  if (clash.m_start) {
    HoldInvincibility(true);
    if (!OwnerAnimation()) return;
    OwnerAnimation()->m_AnimationContext()->PlayCompeteAnimator(1, weakly(this, &CompeteState::OnStartAnimationEnd));
  } else {
    m_isWinner = clash.m_winner;
    m_endTime = ActorClock::Now();
    if (OwnerAnimation()) OwnerAnimation()->PlayCompeteEndAnimator(m_isWinner);
  }
}

void CompeteState::OnStartAnimationEnd() {
  OwnerAnimation()->m_AnimationContext()->PlayCompeteLoopAnimator();
  if (m_Owner()->m_isHero()) CompetePlay::Instance()->StartBattle();
}

void CompeteState::UpdateLogic(VInt) {
  const auto& tuning = CompetePlay::Shared();
  if (m_endState && TimeSinceResult() > (m_isWinner ? tuning.m_winnerInputTime : tuning.m_loserDamageTime)) {
    HoldInvincibility(false);
  }
}

bool CompeteState::IsStateEnded(VInt) {
  return m_endState && (!OwnerAnimation() || OwnerAnimation()->GetNormalizedTime() >= VInt::One);
}

void CompeteState::LeaveState(BaseState*) {
  if (!m_endState) CompetePlay::Instance()->ForceEndCompete(m_Owner());
  m_endTime = VInt::zero;
  m_isWinner = m_endState = false;
  HoldInvincibility(false);
}

}  // namespace brelm
