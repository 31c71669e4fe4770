#pragma once
#include <optional>

#include "core/systems/TSingleton.h"
#include "view/water/WaterRenderer.h"

namespace brelm {

/// Slows the game down while nobody plays: after a minute without a press it lowers the frame rate, the resolution and
/// all that is dear to draw. The next press, or the loading of a scene, brings everything back as it was.
class PowerSavingSys : public TSingleton<PowerSavingSys> {
 public:
  /// In seconds.
  static constexpr double MaxInputInterval = 60;
  static constexpr int PowerSavingFPS = 20, PowerSavingUpdateFrameInterval = 5;

  struct State {
    /// Off on emulators, which have no battery.
    bool EnableAutoSavePower = true;
  };
  static State& Shared() { return processState<State>(); }

  PowerSavingSys();
  bool IsPowerSaving() const { return m_powerSavingContext.has_value(); }
  void SetPowerSaving(bool isSaving);
  /// The player is there.
  void StopPowerSaving();
  bool IsCanUpdateLogicFrame() const;
  void OnLateUpdate();
  void Dispose() override;

 private:
  struct PowerSavingContext {
    int gamefps, uifps;
    WaterRenderer::ReflectMethod waterReflectMethod;
    WaterRenderer::RenderDepthMethod waterRenderDepthMethod;
    bool enableFxaa, enableSkin, enableBloom, enableSoftShadow;
    float shadowDistance;
  };
  /// Puts the settings in force, and tells those that were.
  static PowerSavingContext Exchange(const PowerSavingContext& wanted);

  double m_lastInputTime;
  /// What is to come back.
  std::optional<PowerSavingContext> m_powerSavingContext;
};

}  // namespace brelm
