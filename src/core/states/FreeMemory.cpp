#include "core/states/FreeMemory.h"

#include "engine/assets/AssetStore.h"
#include "lua/CLuaSys.h"

namespace brelm {

void FreeUnusedMemory() {
  AssetStore::unloadUnused();
  if (const auto& scripts = CLuaSys::InstanceIfExists()) scripts->LuaFullGC();
}

}  // namespace brelm
