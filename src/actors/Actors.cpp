#include "actors/Actors.h"

#include "actors/GameActorMgr.h"
#include "core/systems/RegisterSystem.h"

namespace brelm {

void registerActors() { RegisterSystem<GameActorMgr>(); }

}  // namespace brelm
