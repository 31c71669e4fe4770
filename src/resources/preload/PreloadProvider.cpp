/*
 * Judges guide level by the account and the default enabling by map type; neither reads the
 * context's fields.
 */
#include "resources/preload/PreloadProvider.h"

#include "lua/CacheLuaVariable.h"
#include "sdk/account/CAccMgr.h"

namespace brelm {

bool PreloadContext::IsGuideLevel() const { return !CAccMgr::Instance()->isRealUserInfo; }

bool PreloadProvider::IsEnable(const PreloadContext&) const {
  return !CacheLuaVariable::GetMapTypeState(MapKind::CITY);
}

}  // namespace brelm
