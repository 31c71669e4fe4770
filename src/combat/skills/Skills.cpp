#include "combat/skills/Skills.h"

#include "combat/skills/adjustments/SkillAdjustorMgr.h"
#include "combat/skills/combos/SkillSys.h"
#include "combat/skills/team/CombineSkillMgr.h"
#include "combat/skills/team/SyncPeerlessSys.h"
#include "core/systems/RegisterSystem.h"

namespace brelm {

void registerSkills() {
  RegisterSystem<CombineSkillMgr>();
  RegisterSystem<SkillAdjustorMgr>();
  RegisterSystem<SkillSys>();
  RegisterSystem<SyncPeerlessSys>();
}

}  // namespace brelm
