#include "tools/LogUIMgr.h"
#include "engine/scene/Component.h"

namespace brelm {

void LogUIMgr::Init(const Ptr<Component>&, bool) { pending("LogUIMgr::Init"); }

}  // namespace brelm
