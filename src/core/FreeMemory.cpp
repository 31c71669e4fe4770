/*
 * Unloads unused assets, then collects script garbage if CLuaSys exists.
 */
#include "core/FreeMemory.h"

#include "lua/CLuaSys.h"

namespace brelm {

void FreeUnusedMemory() {
  UnloadUnusedAssets();
  if (const auto& scripts = CLuaSys::InstanceIfExists()) scripts->LuaFullGC();
}

}  // namespace brelm
