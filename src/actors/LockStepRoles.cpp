#include "actors/LockStepRoles.h"

#include "actors/SceneActor.h"
#include "lua/CacheLuaVariable.h"
#include "net/lockstep/LockStep.h"

namespace brelm {

bool LockStepRoles::IsSteeredByPlayer(const SceneActor& actor) {
  return LockStep::IsOn() && actor.GetSceneActorType() == ActorType::Player && !actor.UsingAI1();
}

bool LockStepRoles::AreCampsRelative() {
  return LockStep::IsOn() && (CacheLuaVariable::GetMapTypeState(MapKind::BATTLEPVP) ||
                              CacheLuaVariable::GetMapTypeState(MapKind::GUILD_GBK3v3));
}

}  // namespace brelm
