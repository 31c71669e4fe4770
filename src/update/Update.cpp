#include "update/Update.h"

#include "core/systems/ByName.h"
#include "engine/scene/Component.h"
#include "update/RestartMgr.h"
#include "update/SmallPkgManager.h"
#include "update/Version.h"
#include "update/VersionUpdateManager.h"
#include "update/launcher/KVconfig.h"
#include "update/launcher/Launcher.h"

namespace brelm {

void registerUpdate() {
  TypeBuilder<RestartMgr>("RestartMgr")
      .function("ReStart", &RestartMgr::ReStart)
      .function("HasLogout", &RestartMgr::HasLogout)
      .staticProperty("Restarting", &RestartMgr::Restarting);
  registerEnum<VersionType>("VersionType", {"PackageVersion", "Resource", "Count"});
  TypeBuilder<Version>("Version")
      .staticProperty("Instance", &Version::Instance)
      .method("CheckIsPLIX", &Version::Asked<&Version::CheckIsPLIX>)
      .method("CheckIsBRELMDebug", &Version::Asked<&Version::CheckIsBRELMDebug>)
      .method("CheckIsQV", &Version::Asked<&Version::CheckIsQV>)
      .method("CheckIsPrePublish", &Version::Asked<&Version::CheckIsPrePublish>)
      .method("CheckIsHalvern", &Version::Asked<&Version::CheckIsHalvern>)
      .method("CheckIsHalvernRelease", &Version::Asked<&Version::CheckIsHalvernRelease>)
      .method("GetCurrentSdkPlatform", &Version::Asked<&Version::GetCurrentSdkPlatform>)
      .method("GetCurrentSdkPlatformEnum", &Version::Asked<&Version::GetCurrentSdkPlatformEnum>)
      .function("GetOSName", &Version::GetOSName)
      .method("SetPlatformID", &Version::SetPlatformID)
      .method("SetPackageVersion", &Version::SetPackageVersion);
  using Text = const std::string&;
  TypeBuilder<KVconfig>("KVconfig")
      .function(
          "GetStrById", +[](int id) { return KVconfig::GetStrById(id); })
      .function(
          "GetStrById", +[](int id, Text first) { return KVconfig::GetStrById(id, {first}); })
      .function(
          "GetStrById", +[](int id, Text first, Text second) { return KVconfig::GetStrById(id, {first, second}); });
  Launcher::Register();
  registerService<VersionUpdateManager, TSingleton>("VersionUpdateManager")
      .method("StartUpdate", &VersionUpdateManager::StartUpdate)
      .method("GetUpdateTxt", &VersionUpdateManager::GetUpdateTxt);
  registerService<SmallPkgManager, TSingleton>("SmallPkgManager").method("StartFetch", &SmallPkgManager::StartFetch);
}

}  // namespace brelm
