#pragma once
#include "core/systems/TSingleton.h"

namespace brelm {

/// Chooses the size at which the scene is drawn: a share of the screen, by its width and the device's rating. The size
/// reaches `PostEffectsBehaviour` through the preferences.
class ResolutionSys : public TSingleton<ResolutionSys> {
 public:
  static constexpr char WidthKey[] = "_SceneRTWidth", HeightKey[] = "_SceneRTHeight";

  ResolutionSys() { Init(); }
  /// Does nothing while the screen stands upright, or once it has succeeded.
  void Init();
  bool IsInited() const { return m_bInited; }
  /// A scaled size is stored.
  bool IsApplied() const { return m_bApplied; }
  int RenderWidth() const { return m_renderWidth; }
  int RenderHeight() const { return m_renderHeight; }

  void InitResolutionScale();
  /// Back to the share that suits the device.
  void ScalingRenderResolution() { DoScaleResolution(m_contentScale); }
  static void UpdateRenderResolution() { Instance()->ScalingRenderResolution(); }
  /// Always of the full size; never below 1024 by 576 nor above the screen.
  void DoScaleResolution(float scale);
  /// Stores the full size.
  void ResetRenderResolution();

 private:
  /// The screen, taken once in a process.
  struct State {
    int m_orgRenderWidth = 0, m_orgRenderHeight = 0;
  };
  static State& Shared() { return processState<State>(); }

  bool m_bInited = false, m_bApplied = false;
  int m_renderWidth = 0, m_renderHeight = 0;
  float m_contentScale = 1;
};

}  // namespace brelm
