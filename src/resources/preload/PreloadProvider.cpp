#include "resources/preload/PreloadProvider.h"

#include "core/settings/CAccMgr.h"
#include "lua/CacheLuaVariable.h"

namespace brelm {

bool PreloadContext::IsGuideLevel() const { return !CAccMgr::Instance()->isRealUserInfo; }

bool PreloadProvider::IsEnable(const PreloadContext&) const {
  return !CacheLuaVariable::GetMapTypeState(MapKind::CITY);
}

}  // namespace brelm
