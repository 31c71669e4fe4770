/*
 * Offers scripts facts about the build, the device and the language, and a few actions that go
 * with them. registerWrapBuild enters everything into WrapSys; the helpers above it serve entries
 * that need more than one call or a choice. Registering only stores function pointers, which is
 * why the lambdas carry a plus sign, and each value is worked out when a script asks for it.
 */
#include "battle/display/ShowOptimizeSys.h"
#include "core/files/FilePathTool.h"
#include "core/settings/ClientConfig.h"
#include "core/settings/Constants.h"
#include "core/settings/IGameStart.h"
#include "core/text/LocationManager.h"
#include "core/tools/M2Util.h"
#include "engine/device/DeviceFacts.h"
#include "engine/device/FileStore.h"
#include "engine/script/ScriptTable.h"
#include "lua/CLuaSys.h"
#include "lua/interface/Families.h"
#include "sdk/ServersListMgr.h"
#include "sdk/device/NativeUtils.h"
#include "tools/LogUIMgr.h"
#include "update/Version.h"
#include "update/VersionManager.h"
#include "view/input/ThirdInputMgr.h"

namespace brelm {

/// What kind of build runs, in which version, on which device and in which language.
namespace {

Ptr<ScriptTable> GetMobileInfo() {
  const Ptr<ScriptTable> info = CLuaSys::Instance()->NewLuaTable();
  info->set("mobile_carrier", NativeUtils::GetTeleCom());
  info->set("mobile_type", Version::Instance()->GetPhoneVersion());
  return info;
}

void ChangeLanguage(int lan) {
  // The language is switched first, so that ChangeServerName runs with the new one already set.
  LocationManager::ChangeLanguage(lan);
  ServersListMgr::Instance()->ChangeServerName();
}

void SwitchToHandle() {
  // On a PLIX build the call has no effect, and scripts are not told.
  if (!Version::CheckIsPLIX()) ThirdInputMgr::Instance()->SwitchInput(THIRD_INPUT_TYPE::FLYDIGI);
}

std::string LuaPersistPath() {
  // Mobile devices use the cache folder, all others the folder of the package.
  return DeviceFacts::current().isMobile() ? FilePathTool::CachePath() : FileStore::folder(FileStore::Folder::Package);
}

bool isInEditor() { return DeviceFacts::current().isEditor(); }

}  // namespace

void registerWrapBuild(WrapBuilder& wrapSys) {
  // Constants_ShowGMBtn is true in every build that is not a release; only a release consults
  // m_pre_isShowGM.
  wrapSys.staticProperty("Constants_RELEASE", &Constants::RELEASE)
      .staticProperty(
          "IsRunWithDll", +[] { return Constants::GameStart_Instance().IsRunWithDll(); })
      .staticProperty(
          "Constants_ShowGMBtn", +[] { return !Constants::RELEASE() || Constants::Shared().m_pre_isShowGM; })
      .staticProperty(
          "Constants_IsBrelmIos", +[] { return ClientConfig::Shared().IsBrelmIos(); })
      .staticProperty(
          "Constants_IsLowMemoryDevice", +[] { return M2Util::IsLowMemoryDevice(/*includeEditor=*/true); })
      .function("ENGINE_EDITOR", &isInEditor)
      .function(
          "ENGINE_EDITOR_OR_BRELM_DEBUG", +[] { return isInEditor() || Version::CheckIsBRELMDebug(); })
      .function(
          "IsIntrannet", +[] { return LogUIMgr::IsIntrannet(); })
      .function("IsPreRelease", &PreReleaseConstants::IsPreRelease)
      .function(
          "IsIgnoreGuide", +[] { return Constants::GameStart_Instance().IgnoreGuide(); })
      .function("StopShowFps", +[](bool) {});

  // forwarded fetches the service's Instance() inside each call, so none of these services has to
  // exist yet at registration.
  wrapSys.function("Version_GetVersionWithType", forwarded<&Version::GetVersion>)
      .function("RequsetUpdateConfig", forwarded<&VersionManager::RequsetUpdateConfigEnterMainCity>)
      .function("GetOpenId", forwarded<&Version::GetOpenID>);

  // GetCachePath ends in a slash that LuaPersistPath does not add: with the cache at "/a", a
  // mobile device gives "/a/" for the first and "/a" for the second. Scripts that join file names
  // must know which one they hold.
  wrapSys.function("GetMobileInfo", &GetMobileInfo)
      .function(
          "GetBatteryLevelPercent", +[] { return DeviceFacts::current().batteryLevel; })
      .function(
          "GetMaxShowPlayerNum", +[] { return ShowOptimizeSys::Shared().MaxShowPlayerNum; })
      .function("GetChargePoint", &LocationManager::GetChargePoint)
      .function("ChangeLanguage", &ChangeLanguage)
      .function("SwitchToHandle", &SwitchToHandle)
      .staticProperty("LuaPersistPath", &LuaPersistPath)
      .function("GetCachePath", +[] { return FilePathTool::CachePath() + "/"; });
}

}  // namespace brelm
