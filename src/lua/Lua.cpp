#include "lua/Lua.h"

#include "core/RegisterSystem.h"
#include "lua/CLuaSys.h"

namespace brelm {

void registerLua() { RegisterSystem<CLuaSys>(); }

}  // namespace brelm
