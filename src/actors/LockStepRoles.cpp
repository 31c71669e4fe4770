#include "actors/LockStepRoles.h"

#include "actors/SceneActor.h"
#include "core/time/LockStep.h"
#include "engine/base/SharedLogic.h"
#include "lua/CacheLuaVariable.h"

namespace brelm {

bool LockStepRoles::IsSteeredByPlayer(const SceneActor& actor) {
  return LockStep::IsOn() && actor.GetSceneActorType() == ActorType::Player && !actor.UsingAI1();
}

bool LockStepRoles::AreCampsRelative() {
  return LockStep::IsOn() && (CacheLuaVariable::GetMapTypeState(MapKind::BATTLEPVP) ||
                              CacheLuaVariable::GetMapTypeState(MapKind::GUILD_GBK3v3));
}

bool LockStepRoles::IsHeroHere(const BaseSceneActor* actor) {
  const SharedLogic::ForTheView onlyHere;
  return actor && actor->m_isHero();
}

}  // namespace brelm
