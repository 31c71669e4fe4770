#include "actors/Actors.h"

#include "actors/ActorScripts.h"
#include "actors/GameActorMgr.h"
#include "core/systems/RegisterSystem.h"

namespace brelm {

void registerActors() {
  RegisterSystem<GameActorMgr>();
  registerActorsForScripts();
}

}  // namespace brelm
