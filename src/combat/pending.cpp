#include "combat/AttackComboMgr.h"
#include "combat/BuffDataMgr.h"
#include "combat/CombineSkillMgr.h"
#include "combat/HitFxMgr.h"
#include "combat/SkillSys.h"

namespace brelm {

void AttackComboMgr::Clear() { pending("AttackComboMgr::Clear"); }

void BuffDataMgr::Init() { pending("BuffDataMgr::Init"); }
void BuffDataMgr::Clear() { pending("BuffDataMgr::Clear"); }

void CombineSkillMgr::Init() { pending("CombineSkillMgr::Init"); }
void CombineSkillMgr::Clear() { pending("CombineSkillMgr::Clear"); }

void HitFxMgr::Init() { pending("HitFxMgr::Init"); }
void HitFxMgr::Clear() { pending("HitFxMgr::Clear"); }

void SkillSys::Init() { pending("SkillSys::Init"); }
void SkillSys::Clear() { pending("SkillSys::Clear"); }

}  // namespace brelm
