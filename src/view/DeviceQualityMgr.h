#pragma once
#include "core/systems/TSingleton.h"

namespace brelm {

/// Finds out how much the device can draw.
class DeviceQualityMgr : public TSingleton<DeviceQualityMgr> {
 public:
  /// Calls back when the score is known, at once or after a test run.
  void CheckQuality(const Delegate<void()>& done);
};

}  // namespace brelm
