/*
 * Reports the splash window as pending and calls endCallback directly, so both parameter and
 * callback must be set.
 */
#include "engine/base/Pending.h"
#include "update/VersionUpdateManager.h"

namespace brelm {

void VersionUpdateManager::LoadVerUpdateSplashWindow(const Ptr<SplashParameter>& parameter) {
  pending("VersionUpdateManager::LoadVerUpdateSplashWindow");
  parameter->endCallback();
}

}  // namespace brelm
