#include "actors/Actors.h"

#include "actors/ActorScripts.h"
#include "actors/GameActorMgr.h"
#include "actors/components/ActorComponents.h"
#include "actors/presentation/Presentation.h"
#include "core/systems/RegisterSystem.h"

namespace brelm {

void registerActors() {
  RegisterSystem<GameActorMgr>();
  registerActorComponents();
  registerActorPresentation();
  registerActorsForScripts();
}

}  // namespace brelm
