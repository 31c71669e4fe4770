/*
 * Passes the name LogUIMgr::Init to pending and does nothing else.
 */
#include "engine/scene/Component.h"
#include "tools/LogUIMgr.h"

namespace brelm {

void LogUIMgr::Init(const Ptr<Component>&, bool) { pending("LogUIMgr::Init"); }


}  // namespace brelm
