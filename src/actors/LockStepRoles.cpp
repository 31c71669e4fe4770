#include "actors/LockStepRoles.h"

#include "actors/SceneActor.h"
#include "actors/kinds/CardActor.h"
#include "actors/states/ActorStateType.h"
#include "core/time/LockStep.h"
#include "engine/base/SharedLogic.h"
#include "lua/CacheLuaVariable.h"
#include "net/lockstep/actions/PlayerActions.h"

namespace brelm {

bool LockStepRoles::IsSteeredByPlayer(const SceneActor& actor) {
  return LockStep::IsOn() && actor.GetSceneActorType() == ActorType::Player && !actor.UsingAI1();
}

bool LockStepRoles::AreCampsRelative() {
  return LockStep::IsOn() && !isOnMap(MapKind::TEAMPVE_MJ, MapKind::GUILDBOSS, MapKind::CARDCOMPETE);
}

int LockStepRoles::StateOf(const SceneActor& actor) {
  constexpr int kOnFoot = ActorStateType::Idle | ActorStateType::Move;
  const auto* card = actor.StateType & kOnFoot ? dynamic_cast<const CardActor*>(&actor) : nullptr;
  if (!card || !IsSteeredByPlayer(*card)) return actor.StateType;
  return LockStepMoveDir::IsMoving(card->Rid()) ? ActorStateType::Move : ActorStateType::Idle;
}

bool LockStepRoles::IsHeroHere(const BaseSceneActor* actor) {
  const SharedLogic::ForTheView onlyHere;
  return actor && actor->m_isHero();
}

bool LockStepRoles::IsOwnHere(const BaseSceneActor* actor) {
  const SharedLogic::ForTheView onlyHere;
  return actor && (actor->m_isMyCard || actor->m_isHero());
}

}  // namespace brelm
