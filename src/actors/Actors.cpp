#include "actors/Actors.h"

#include "actors/ActorScripts.h"
#include "actors/GameActorMgr.h"
#include "actors/components/ActorComponents.h"
#include "actors/equipment/DropEquipCollider.h"
#include "actors/equipment/LoopChangeWeaponController.h"
#include "actors/equipment/MonoMountController.h"
#include "actors/presentation/Presentation.h"
#include "core/systems/RegisterSystem.h"
#include "engine/scene/ComponentClass.h"

namespace brelm {

void registerActors() {
  RegisterSystem<GameActorMgr>();
  registerActorComponents();
  registerActorPresentation();
  registerActorsForScripts();
  registerComponent<DropEquipCollider>("DropEquipCollider");
  registerComponent<LoopChangeWeaponController>("LoopChangeWeaponController");
  registerComponent<MonoMountController>("MonoMountController");
}

}  // namespace brelm
