#pragma once
#include "engine/scene/Component.h"
#include "view/post/PostEffectsProfile.h"
#include "view/post/RadialBlurType.h"
#include "view/post/SceneTarget.h"

namespace engine {
class CommandBuffer;
}  // namespace engine

namespace brelm {

class DepthPictures;
class DummyBlurComponent;
class DummyMotionBlurComponent;
class SkinRender;

/// Drives the screen effects of the camera beside it, and gives it the target of the size that `ResolutionSys` has
/// chosen. The static operations speak to the driver that was switched on last, and do nothing without one.
///
/// A picture goes through: decals and the grabbed scene (after the opaque things), radial blur (after the transparent
/// ones), skin, smooth edges, the blur behind windows, and one combined pass for all the rest.
class PostEffectsBehaviour : public Component {
 public:
  struct State {
    /// The opaque scene is copied for shaders, as "_GrabSceneTexture". Whoever needs it says so in every frame.
    bool DoGrabSceneTexture = false;
    float GrabSceneResRatio = 1;
  };
  static State& Shared() { return processState<State>(); }

  static Ptr<PostEffectsBehaviour> GetActivePostEffects();
  static bool IsLoaded() { return bool(GetActivePostEffects()); }

  // ---- Effects

  /// Tells whether anybody has listened.
  static bool SwithPostEffects(const PostEffectsProfile::Switches& switches);
  static void HandleDOF(bool enable, float aperture, bool useCameraFov, DepthOfFieldModel::KernelSize kernelSize,
                        float focusDistance);
  static void HandleRadialBlur(RadialBlurType type, float maxBlurDist, float rampUpTime, float rampDownTime,
                               float strength, const Ptr<Transform>& centre);
  static void HandleScreenGray(bool gray);

  // ---- The scene's target. Phones draw into one of the stored size; other machines only when it is asked for.

  /// None while the scene is drawn to the screen.
  static Ptr<SceneColorDepthRT> GetRenderTexture();
  /// Of the scene's target, or of the screen: what the main camera's screen points are measured in.
  static int SceneRTWidth();
  static int SceneRTHeight();
  void SetNeedSceneRT(bool need);
  Ptr<RenderTexture> GetRenderRT() const;
  static void TryReleaseDelayDestroyRTs() { SceneTarget::ReleaseDropped(false); }
  static void ReleaseDelayDestroyRTs() { SceneTarget::ReleaseDropped(true); }

  void onWake() override;
  void onEnable() override;
  void onFrame() override;
  void onBeforeRender() override;
  void onImagePass(const Ptr<RenderTexture>& source, const Ptr<RenderTexture>& destination) override;
  void onDisable() override;
  void onDestroy() override;

  /// Those of the time of waking are the models that count.
  Ptr<PostEffectsProfile> profile = make<PostEffectsProfile>();
  Ptr<DummyBlurComponent> dummyBlurComponent;
  Ptr<DummyMotionBlurComponent> motionBlurComponent;

 private:
  void FitTarget();
  void Publish() const;
  void GrabScene(bool isWanted);

  Ptr<Camera> m_camera;
  Ptr<PostEffectStack> m_stack;
  Ptr<SkinRender> m_skinRender;
  Ptr<DepthPictures> m_depthPictures;
  Ptr<CommandBuffer> m_grab;
  SceneTarget m_target;
  bool m_needSceneRT = false;
};

}  // namespace brelm
