/*
 * Draws one switch for the AI and one for each screen effect, and writes changes into the shared
 * state. Effects need a refresh to take up a change; the AI switch is only stored.
 */
#include "tools/PerfDebugTool.h"

#include "engine/device/DebugGui.h"
#include "view/camera/effects/CameraEffect.h"

namespace brelm {

void PerfDebugTool::onDebugGui() {
  const DebugGui::Group window(DebugGui::Kind::Window, "Performance");
  State& state = Shared();
  state.SEnableAI = DebugGui::toggle("AI", state.SEnableAI);
  const std::pair<const char*, bool&> effects[] = {
      {"Bloom", state.SEnableBloom}, {"Skin", state.SEnableSkin}, {"Sun shafts", state.SEnableSunShaft}};
  // The pairs hold references, so flipping isOn changes the shared state itself.
  for (const auto& [name, isOn] : effects) {
    if (DebugGui::toggle(name, isOn) == isOn) continue;
    isOn = !isOn;
    CameraEffect::RefreshQualitySet();
  }
}

}  // namespace brelm
