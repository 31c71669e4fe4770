#include "sdk/SDKMono.h"

#include "core/logging/Debugger.h"
#include "sdk/channels/QVSDKMgr.h"

namespace brelm {

void SDKMono::OnBeforeSceneLoadRuntimeMethod() {
  Debugger::Log("InitSDK start OnBeforeSceneLoadRuntimeMethod");
  QVSDKMgr::InitSDK();
}

}  // namespace brelm
