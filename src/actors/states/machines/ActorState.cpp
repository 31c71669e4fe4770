#include "actors/states/machines/ActorState.h"

#include "actors/LockStepRoles.h"
#include "actors/data/CreatureData.h"
#include "actors/kinds/CardActor.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/animation/ActorAnimationComponent.h"
#include "actors/states/machines/ActorStateMachine.h"
#include "battle/statistics/FightInfoReportHelper.h"
#include "combat/skills/CSkill.h"
#include "combat/skills/combos/CCombo.h"
#include "combat/skills/plays/SkillEvent.h"
#include "core/time/ActorClock.h"

namespace brelm {

ActorStateMachine* ActorState::m_ActorStateMachine() const { return dynamic_cast<ActorStateMachine*>(m_StateMachine); }

// Every step of every state asks; the machine's class was settled when it was built.
SceneActor* ActorState::m_Owner() const { return static_cast<ActorStateMachine*>(m_StateMachine)->m_SceneActor; }

ActorAnimationComponent* ActorState::OwnerAnimation() const {
  const Ptr<ActorDisplayComponent>& view = m_Owner()->viewComponent;
  return view ? view->m_animationComponent.raw() : nullptr;
}

bool ActorState::IsOwnerOutOfHealth() const {
  const Ptr<CreatureData>& creature = m_Owner()->GetCreatureData();
  return creature && creature->m_currentHP() < 1;
}

bool ActorState::IsOwnerOnMount() const { return m_Owner()->viewComponent && m_Owner()->viewComponent->m_isOnMount(); }

void ActorState::CountInReport(FightInfoKey count, FightInfoKey shortestInterval) const {
  const auto* card = dynamic_cast<CardActor*>(m_Owner());
  if (!LockStepRoles::IsOwnHere(card)) return;
  const auto& report = FightInfoReportHelper::Instance();
  report->AddReportCardDataValue(count, card->m_cardID, 1);
  report->SetCardTimePoint(shortestInterval, card->m_cardID, ActorClock::Now().scalari());
}

bool ActorState::IsOwnerFreeToCast(const IStateEvent& evt) const {
  const auto* cast = dynamic_cast<const SkillEvent*>(&evt);
  const bool hasSkill = cast && cast->m_Combo() && cast->m_Combo()->m_skill;
  return !m_Owner()->isBuffState(hasSkill ? cast->m_Combo()->m_skill->m_skillPri : -1);
}

}  // namespace brelm
