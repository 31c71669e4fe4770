/*
 * The quality check calls back before it returns, without waiting.
 */
#include "view/DeviceQualityMgr.h"

namespace brelm {

void DeviceQualityMgr::CheckQuality(const Delegate<void()>& done) {
  pending("DeviceQualityMgr::CheckQuality");
  done();
}

}  // namespace brelm
