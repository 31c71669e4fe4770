#include "engine/scene/SceneObject.h"
#include "update/FileSizeChecker.h"
#include "update/SmallPkgManager.h"
#include "update/Version.h"
#include "update/VersionUpdateManager.h"

namespace brelm {

void FileSizeChecker::SetMaxConcurrent(int) { pending("FileSizeChecker::SetMaxConcurrent"); }

void SmallPkgManager::StartFetch(const Delegate<void()>& endCallback, const Ptr<Component>&) {
  pending("SmallPkgManager::StartFetch");
  endCallback();
}

const Ptr<Version>& Version::Instance() {
  struct Slot {
    Ptr<Version> instance = make<Version>();
  };
  return processState<Slot>().instance;
}
bool Version::CheckIsPrePublish() {
  pending("Version::CheckIsPrePublish");
  return false;
}
bool Version::CheckIsHalvern() {
  pending("Version::CheckIsHalvern");
  return false;
}
void Version::SetPlatformID() { pending("Version::SetPlatformID"); }
void Version::SetPackageVersion(const std::string&) { pending("Version::SetPackageVersion"); }
void Version::SetOpenID(const std::string&) { pending("Version::SetOpenID"); }
void Version::SetIDFA(const std::string&) { pending("Version::SetIDFA"); }
void Version::AddSkipUpdateVersion(const std::string&) { pending("Version::AddSkipUpdateVersion"); }
bool Version::CheckSkipUpdateVersion(const std::string&) const {
  pending("Version::CheckSkipUpdateVersion");
  return false;
}

void VersionUpdateManager::StartUpdate(const Delegate<void(bool)>& endCallback, const Ptr<Component>&) {
  pending("VersionUpdateManager::StartUpdate");
  endCallback(false);
}
void VersionUpdateManager::LoadVerUpdateSplashWindow(const Ptr<SplashParameter>& parameter) {
  pending("VersionUpdateManager::LoadVerUpdateSplashWindow");
  parameter->endCallback();
}

}  // namespace brelm
