#pragma once
#include "Ground.h"
#include "engine/math/Color.h"
#include "engine/render/PostEffectStack.h"
#include "engine/scene/Component.h"
#include "view/camera/skills/CameraEntries.h"

namespace brelm {

class SceneColorDepthRT;

class ColorAdjustModel : public PostEffectModel {
 public:
  struct Settings {
    bool setColorCorrect = false;
    float brightness = 1, saturation = 1, contrast = 1;
    bool setGray = false;
    Color grayColor = Color::white;
    float grayItensity = 1;
  } settings;
};

/// The blur behind windows.
class DummyBlurModel : public PostEffectModel {
 public:
  int m_Downsample = 0;
  float m_BlurSize = 0, m_Process = 0;
  bool m_IsForward = false;
};

class DepthOfFieldModel : public PostEffectModel {
 public:
  enum class KernelSize { Small, Medium, Large, VeryLarge };
  float aperture = 0, focusDistance = 0;
  bool useCameraFov = false;
  KernelSize kernelSize = KernelSize::Small;
};

class RadialBlurModel : public PostEffectModel {
 public:
  RadialBlurType type = RadialBlurType::vary;
  float maxBlurDist = 0, strength = 0, rampUpTime = 0, rampDownTime = 0;
  Ptr<Transform> centre;
};

/// What is wanted of a camera's screen effects.
class PostEffectsProfile : public Object {
 public:
  struct Switches {
    bool bloom = false, skin = false, ambientOcclusion = false, sunShafts = false, colorGrading = false,
         lensFlare = false;
  } switches;
  const Ptr<ColorAdjustModel> colorAdjust = make<ColorAdjustModel>();
  const Ptr<DummyBlurModel> blur = make<DummyBlurModel>();
  const Ptr<DepthOfFieldModel> depthOfField = make<DepthOfFieldModel>();
  const Ptr<RadialBlurModel> radialBlur = make<RadialBlurModel>();
};

/// Keeps the settings of the screen effects of the camera beside it. The static operations speak to the one that was
/// switched on last, and do nothing without one.
class PostEffectsBehaviour : public Component {
 public:
  static Ptr<SceneColorDepthRT> GetRenderTexture();
  static bool IsLoaded() { return bool(Current()); }
  /// Tells whether anybody has listened.
  static bool SwithPostEffects(const PostEffectsProfile::Switches& switches);
  static void HandleDOF(bool enable, float aperture, bool useCameraFov, DepthOfFieldModel::KernelSize kernelSize,
                        float focusDistance);
  static void HandleRadialBlur(RadialBlurType type, float maxBlurDist, float rampUpTime, float rampDownTime,
                               float strength, const Ptr<Transform>& centre);
  static void HandleScreenGray(bool gray);

  void onEnable() override;
  void onDisable() override;

  Ptr<PostEffectsProfile> profile = make<PostEffectsProfile>();

 private:
  static Ptr<PostEffectsBehaviour>& Current();
};

}  // namespace brelm
