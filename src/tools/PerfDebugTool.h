#pragma once
#include "Ground.h"
#include "engine/scene/Component.h"

namespace brelm {

/// Switches with which a developer finds out what costs the time. The component is a panel that shows them.
class PerfDebugTool : public Component {
 public:
  struct State {
    /// While it is off no behaviour tree is ticked.
    bool SEnableAI = true;
    /// Screen effects of the main camera.
    bool SEnableBloom = true, SEnableSkin = true, SEnableSunShaft = true;
  };
  static State& Shared() { return processState<State>(); }

  void onDebugGui() override;
};

}  // namespace brelm
