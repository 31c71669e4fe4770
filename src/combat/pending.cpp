#include "combat/BuffDataMgr.h"
#include "combat/HitFxMgr.h"
<<<<<<< HEAD
#include "combat/SkillSys.h"
=======
#include "combat/SummonItemManager.h"
>>>>>>> next

namespace brelm {

void BuffDataMgr::Init() { pending("BuffDataMgr::Init"); }
void BuffDataMgr::Clear() { pending("BuffDataMgr::Clear"); }

void HitFxMgr::Init() { pending("HitFxMgr::Init"); }
void HitFxMgr::Clear() { pending("HitFxMgr::Clear"); }

<<<<<<< HEAD
void SkillSys::Init() { pending("SkillSys::Init"); }
void SkillSys::Clear() { pending("SkillSys::Clear"); }
=======
void SummonItemManager::Init() { pending("SummonItemManager::Init"); }
void SummonItemManager::Clear() { pending("SummonItemManager::Clear"); }
>>>>>>> next

}  // namespace brelm
