/*
 * Makes the resource layer known to the engine: three systems first, then two component classes
 * under the names given as text, the second with two of its members bound to field names.
 */
#include "resources/Resources.h"

#include "core/systems/RegisterSystem.h"
#include "engine/scene/ComponentClass.h"
#include "resources/LoadingSys.h"
#include "resources/ResourceMgr.h"
#include "resources/instances/GBInstanceComponent.h"
#include "resources/instances/PrefabRef.h"
#include "resources/preload/PreLoadSys.h"

namespace brelm {

void registerResources() {
  RegisterSystem<ResourceMgr>();
  RegisterSystem<LoadingSys>();
  RegisterSystem<PreLoadSys>();
  registerComponent<GBInstanceComponent>("GBInstanceComponent");
  registerComponent<PrefabRef>("PrefabRef")
      .field("resourcePath", &PrefabRef::resourcePath)
      .field("isPrefabDisabled", &PrefabRef::isPrefabDisabled);
}

}  // namespace brelm
