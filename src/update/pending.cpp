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

void VersionUpdateManager::CloseVerUpdateUIWindow() { pending("VersionUpdateManager::CloseVerUpdateUIWindow"); }

void VersionUpdateManager::StartUpdate(const Delegate<void(bool)>& endCallback, const Ptr<Component>&) {
  pending("VersionUpdateManager::StartUpdate");
  endCallback(false);
}
void VersionUpdateManager::LoadVerUpdateSplashWindow(const Ptr<SplashParameter>& parameter) {
  pending("VersionUpdateManager::LoadVerUpdateSplashWindow");
  parameter->endCallback();
}

}  // namespace brelm
