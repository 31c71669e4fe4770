#include "sdk/Sdk.h"

#include "core/systems/ByName.h"
#include "core/systems/RegisterSystem.h"
#include "engine/scene/ComponentClass.h"
#include "sdk/AuthSys.h"
#include "sdk/LoginSys.h"
#include "sdk/SDKManager.h"
#include "sdk/SDKMono.h"
#include "sdk/ServersListMgr.h"
#include "sdk/account/BrSDKMgr.h"
#include "sdk/account/CAccMgr.h"
#include "sdk/channels/HalvernServices.h"
#include "sdk/channels/OverSeaSDKMgr.h"
#include "sdk/device/NativeMsgReceiver.h"
#include "sdk/device/WebViewBehavior.h"
#include "sdk/text/SensitiveSys.h"
#include "sdk/voice/VoiceSys.h"

namespace brelm {

void registerSdk() {
  RegisterSystem<PLIXTrackDataMgr>();
  RegisterSystem<OverSeaMgr>();
  RegisterSystem<SkyvaneMgr>();
  RegisterSystem<LoginSys>();
  RegisterSystem<AuthSys>();
  registerService<AuthSys, TCoreSystem>("AuthSys")
      .method("IsLogin", &AuthSys::IsLogin)
      .method("IsLoginToSvr", &AuthSys::IsLoginToSvr);
  registerComponent<SDKMono>("SDKMono").function("OnBeforeSceneLoadRuntimeMethod",
                                                 &SDKMono::OnBeforeSceneLoadRuntimeMethod);
  TypeBuilder<SensitiveSys>("SensitiveSys").function("FixTxt", &SensitiveSys::FixTxt);
  CAccMgr::Register();
  SDKManager::Register();
  BrSDKMgr::Register();
  ServersListMgr::Register();
  NativeMsgReceiver::Register();
  WebViewBehavior::Register();
  VoiceSys::Register();
}

}  // namespace brelm
