#include "sdk/Sdk.h"

#include "core/systems/RegisterSystem.h"
#include "engine/scene/ComponentClass.h"
#include "sdk/AuthSys.h"
#include "sdk/LoginSys.h"
#include "sdk/NativeMsgReceiver.h"
#include "sdk/SDKMono.h"
#include "sdk/ServersListMgr.h"

namespace brelm {

void registerSdk() {
  RegisterSystem<LoginSys>();
  RegisterSystem<AuthSys>();
  ServersListMgr::Register();
  registerComponent<SDKMono>("SDKMono").function("OnBeforeSceneLoadRuntimeMethod",
                                                 &SDKMono::OnBeforeSceneLoadRuntimeMethod);
  registerComponent<NativeMsgReceiver>("NativeMsgReceiver");
}

}  // namespace brelm
