#include "combat/BuffDataMgr.h"
#include "combat/HitFxMgr.h"

namespace brelm {

void BuffDataMgr::Init() { pending("BuffDataMgr::Init"); }
void BuffDataMgr::Clear() { pending("BuffDataMgr::Clear"); }

void HitFxMgr::Init() { pending("HitFxMgr::Init"); }
void HitFxMgr::Clear() { pending("HitFxMgr::Clear"); }

}  // namespace brelm
