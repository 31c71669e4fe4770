#include "tools/TolkuoBotTool.h"

namespace brelm {

void TolkuoBotTool::PushFileNoZip(const std::string&, const std::string&) { pending("TolkuoBotTool::PushFileNoZip"); }

}  // namespace brelm
