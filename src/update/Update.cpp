#include "update/Update.h"

#include "core/systems/ByName.h"
#include "engine/scene/Component.h"
#include "update/RestartMgr.h"
#include "update/SmallPkgManager.h"
#include "update/Version.h"
#include "update/VersionUpdateManager.h"

namespace brelm {

void registerUpdate() {
  TypeBuilder<RestartMgr>("RestartMgr")
      .function("ReStart", &RestartMgr::ReStart)
      .function("HasLogout", &RestartMgr::HasLogout)
      .staticProperty("Restarting", &RestartMgr::Restarting);
  registerEnum<VersionType>("VersionType", {"PackageVersion", "Resource", "Count"});
  TypeBuilder<Version>("Version")
      .staticProperty("Instance", &Version::Instance)
      .function("CheckIsPLIX", &Version::CheckIsPLIX)
      .function("CheckIsBRELMDebug", &Version::CheckIsBRELMDebug)
      .function("CheckIsQV", &Version::CheckIsQV)
      .function("CheckIsPrePublish", &Version::CheckIsPrePublish)
      .function("CheckIsHalvern", &Version::CheckIsHalvern)
      .function("CheckIsHalvernRelease", &Version::CheckIsHalvernRelease)
      .function("GetCurrentSdkPlatform", &Version::GetCurrentSdkPlatform)
      .function("GetCurrentSdkPlatformEnum", &Version::GetCurrentSdkPlatformEnum)
      .function("GetOSName", &Version::GetOSName)
      .method("SetPlatformID", &Version::SetPlatformID)
      .method("SetPackageVersion", &Version::SetPackageVersion);
  registerService<VersionUpdateManager, TSingleton>("VersionUpdateManager")
      .method("StartUpdate", &VersionUpdateManager::StartUpdate);
  registerService<SmallPkgManager, TSingleton>("SmallPkgManager").method("StartFetch", &SmallPkgManager::StartFetch);
}

}  // namespace brelm
