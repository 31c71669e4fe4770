#include "engine/scene/Component.h"
#include "tools/LogUIMgr.h"
#include "tools/TolkuoBotTool.h"

namespace brelm {

void LogUIMgr::Init(const Ptr<Component>&, bool) { pending("LogUIMgr::Init"); }

void TolkuoBotTool::PushFileNoZip(const std::string&, const std::string&) { pending("TolkuoBotTool::PushFileNoZip"); }

}  // namespace brelm
