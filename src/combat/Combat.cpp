#include "combat/Combat.h"

#include "combat/damage/HitFxMgr.h"
#include "combat/skills/team/CombineSkillMgr.h"
#include "core/systems/RegisterSystem.h"

namespace brelm {

void registerCombat() {
  RegisterSystem<HitFxMgr>();
  RegisterSystem<CombineSkillMgr>();
}

}  // namespace brelm
