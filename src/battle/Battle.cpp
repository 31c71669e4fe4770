#include "battle/Battle.h"

#include "battle/compete/AutoBattleSys.h"
#include "core/systems/RegisterSystem.h"

namespace brelm {

void registerBattle() { RegisterSystem<AutoBattleSys>(); }

}  // namespace brelm
