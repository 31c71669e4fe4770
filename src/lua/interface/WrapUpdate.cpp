#include "core/settings/ClientConfig.h"
#include "lua/interface/Families.h"
#include "lua/interface/Forward.h"
#include "update/Version.h"
#include "update/VersionManager.h"

namespace brelm {

void registerWrapUpdate(WrapBuilder& wrapSys) {
  wrapSys.function("RequsetUpdateConfig", forwarded<&VersionManager::RequsetUpdateConfigEnterMainCity>)
      .function("IsPreRelease", &PreReleaseConstants::IsPreRelease)
      .staticProperty("Constants_IsBrelmIos", +[] { return ClientConfig::Shared().IsBrelmIos(); });
}

}  // namespace brelm
