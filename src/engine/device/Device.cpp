#include "engine/device/Device.h"

#include "engine/device/DebugGui.h"
#include "engine/device/Input.h"
#include "engine/scene/FrameLoop.h"

namespace engine {

void registerDevice() {
  // Before anybody who sends touches on their way in the same step.
  FrameLoop::add(FrameStep::Input, &Input::beginFrame, -100);
  FrameLoop::add(FrameStep::Panels, &DebugGui::beginFrame);
}

}  // namespace engine
