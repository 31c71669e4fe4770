#include "sdk/SDKManager.h"

namespace brelm {

void SDKManager::SetTrevlyUserId(const std::string&) { pending("SDKManager::SetTrevlyUserId"); }

}  // namespace brelm
