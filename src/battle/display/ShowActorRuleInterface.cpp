/*
 * Turns a kind of map into its rule and keeps the bookkeeping that the rules share. A caller gets
 * a rule from Create, binds the lists with Init, moves actors in and out of view, and lets go of
 * the lists with Clear. The in-view mark on an actor and its place in the list for its type change
 * together here, so the mark alone answers whether it is in view.
 */
#include "battle/display/ShowActorRuleInterface.h"
#include "battle/Fight.h"
#include "battle/display/CommonLockStepShowActorRule.h"
#include "battle/display/MultiPlayerShowActorRule.h"
#include "battle/display/SinglePlayerShowActorRule.h"
#include "core/settings/ConstantsData.h"

namespace brelm {

namespace {

constexpr int kViewRadius = 2000160, kViewHeight = 2000162;

Ptr<ShowActorRuleInterface> constructRule(ShowActorRuleEnum kind) {
  switch (kind) {
    case ShowActorRuleEnum::MainCity:
      return make<MainCityShowActorRule>();
    case ShowActorRuleEnum::Single:
      return make<SinglePlayerShowActorRule>();
    case ShowActorRuleEnum::SingleAllInSight:
      return make<SinglePlayerAllInSightShowActorRule>();
    case ShowActorRuleEnum::CommonLockStep:
      return make<CommonLockStepShowActorRule>();
    case ShowActorRuleEnum::FivePlayer:
      return make<FivePlayerShowActorRule>();
    case ShowActorRuleEnum::TwoPlayer:
      return make<TwoPlayerShowActorRule>();
  }
  return nullptr;
}

}  // namespace

Ptr<ShowActorRuleInterface> ShowActorRuleInterface::Create(ShowActorRuleEnum kind) {
  const Ptr<ShowActorRuleInterface> rule = constructRule(kind);
  // InitParams is virtual and runs only after construction; called from a base constructor, it
  // would miss the overrides, such as the main city's own radius.
  rule->InitParams();
  return rule;
}

void ShowActorRuleInterface::Init(ActorViewLists& inView, ActorViewLists&, ActorViewLists& viewTyped,
                                  const ActorPolicies&, ActorViewLists&, const DestroyOnlyGameObjectDelegate&) {
  m_InViewActors = &inView;
  m_ViewTypedActors = &viewTyped;
}

void ShowActorRuleInterface::Clear() { m_InViewActors = m_ViewTypedActors = nullptr; }

bool ShowActorRuleInterface::AddActorToInViewActors(EnumActorViewType type, BaseSceneActor* actor) {
  // The mark stands in for a search of the list and keeps an actor from being listed twice.
  if (actor->ActorIsInViewList()) return false;
  actor->AddInViewFlag();
  (*m_InViewActors)[type].add(actor);
  return true;
}

bool ShowActorRuleInterface::RemoveActorFromInViewActors(EnumActorViewType type, BaseSceneActor* actor) {
  if (!actor->ActorIsInViewList()) return false;
  actor->RemoveInViewFlag();
  return (*m_InViewActors)[type].remove(actor);
}

int ShowActorRuleInterface::GetInViewActorsNum() const { return CountAll(*m_InViewActors); }

int ShowActorRuleInterface::CountAll(const ActorViewLists& lists) {
  int count = 0;
  for (const Actors& actors : lists) count += actors.count();
  return count;
}

void ShowActorRuleInterface::InitHeightParam() { m_heightDis = ConstantsData::GetValue(kViewHeight); }

void ShowActorRuleInterface::InitSectorViewRadius() { m_sectorViewRadius = SquaredRadius(kViewRadius); }

float ShowActorRuleInterface::SquaredRadius(int constant) {
  // A row of 5000 thousandths becomes 5, and the result 25 compares directly with squared
  // distances.
  const float radius = ConstantsData::GetThousandths(constant);
  return radius * radius;
}

}  // namespace brelm
