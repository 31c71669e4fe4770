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
  TypeBuilder<Version>("Version")
      .staticProperty("Instance", &Version::Instance)
      .method("SetPlatformID", &Version::SetPlatformID)
      .method("SetPackageVersion", &Version::SetPackageVersion);
  registerService<VersionUpdateManager, TSingleton>("VersionUpdateManager")
      .method("StartUpdate", &VersionUpdateManager::StartUpdate);
  registerService<SmallPkgManager, TSingleton>("SmallPkgManager").method("StartFetch", &SmallPkgManager::StartFetch);
}

}  // namespace brelm
