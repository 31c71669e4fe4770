#pragma once
#include "Ground.h"
#include "engine/scene/Component.h"

namespace brelm {

/// The colour and depth into which the scene is drawn.
class SceneColorDepthRT : public Object {
 public:
  Ptr<RenderTexture> gammaRT, depthRT;
};

/// Draws the names that stand in the scene, right after the scene's camera, with its view and into its targets.
class Scene3DUICamera : public Component {
 public:
  /// The screen effects of the main camera publish these.
  struct State {
    Ptr<SceneColorDepthRT> _SceneRTGamma;
    Ptr<Camera> _SceneCamera;
  };
  static State& Shared() { return processState<State>(); }

  void onEnable() override;
  void onBeforeCull() override;
  void onBeforeRender() override { SetRenderTarget(); }
  void onDisable() override;
  void onDestroy() override;

 private:
  void SetRenderTarget();

  Ptr<Camera> camera;
  /// Stands in for the game's last pass when a scene runs by itself.
  Ptr<SceneObject> gammaCamera;
};

}  // namespace brelm
