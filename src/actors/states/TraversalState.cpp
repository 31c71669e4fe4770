#include "actors/states/TraversalState.h"

#include "actors/GameActorMgr.h"
#include "actors/SceneActor.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/data/MonsterData.h"
#include "actors/presentation/ActorDisplayComponent.h"
#include "actors/presentation/animation/ActorAnimationComponent.h"
#include "combat/skills/plays/SpecialPlays.h"
#include "engine/animation/Animator.h"

namespace brelm {
namespace {

constexpr float kFollowerSpacing = 3;

}  // namespace

void TraversalState::Dismount() {
  // Also off one that is still loading.
  RideSwitchPlay::RideSwitch(m_Owner(), 0, -1);
  m_Owner()->moveComponent->RotationComponent->DisableLerpRotation();
}

void TraversalState::HideShadow() {
  m_isShadowHidden = true;
  m_Owner()->viewComponent->HideShadow(true);
}

void TraversalState::ShowShadow() {
  if (std::exchange(m_isShadowHidden, false) && m_Owner()->viewComponent) m_Owner()->viewComponent->ShowShadow();
}

void TraversalState::CrossFade(std::string_view state, float transition) {
  m_askedState = state;
  if (const Ptr<Animator>& animator = OwnerAnimation()->m_animator()) animator->crossFade(state, transition);
}

void TraversalState::Play(std::string_view state, float fade) {
  m_askedState = state;
  OwnerAnimation()->PlayAnimator(state, 1, {.fade = fade});
}

bool TraversalState::IsShowing(std::string_view state) const {
  const Ptr<Animator>& animator = OwnerAnimation()->m_animator();
  return animator && animator->currentState().isName(state);
}

bool TraversalState::HasPlayed(std::string_view state, float progress) const {
  if (IsShowing(state)) return OwnerAnimation()->m_animator()->currentState().normalizedTime >= progress;
  return state == m_askedState && !(OwnerAnimation()->m_animator() && OwnerAnimation()->HasState(state));
}

void TraversalState::PlaceFollowers(float ahead) {
  const SceneActor* owner = m_Owner();
  const Vector3 middle = owner->GetPosition() + owner->GetViewForward() * ahead;
  int placed = 0;
  for (SceneActor* follower :
       GameActorMgr::Actors(GameActorMgr::Instance()->GetFriendsByCampType(owner->attrCompCamp()))) {
    if (follower->m_isHero() || !follower->GetMonsterData() || !follower->GetMonsterData()->m_followType) continue;
    ++placed;
    const int column = placed % 2 == 0 ? placed / 2 : -(placed / 2);
    follower->SetPosition(middle + owner->GetViewRight() * (kFollowerSpacing * static_cast<float>(column)));
    if (follower->m_isInView()) follower->viewComponent->SyncTransformPositionAndRotation();
  }
}

}  // namespace brelm
