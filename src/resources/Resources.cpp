#include "resources/Resources.h"

#include "core/systems/RegisterSystem.h"
#include "resources/LoadingSys.h"

namespace brelm {

void registerResources() { RegisterSystem<LoadingSys>(); }

}  // namespace brelm
