#pragma once
#include "Ground.h"

namespace brelm {

/// Switches with which a developer finds out what costs the time.
struct PerfDebugTool {
  static PerfDebugTool& Shared() { return processState<PerfDebugTool>(); }

  /// While it is off no behaviour tree is ticked.
  bool SEnableAI = true;
  /// Screen effects of the main camera.
  bool SEnableBloom = true, SEnableSkin = true, SEnableSunShaft = true;
};

}  // namespace brelm
