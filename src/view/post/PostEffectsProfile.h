#pragma once
#include "Ground.h"
#include "engine/math/Color.h"
#include "engine/render/Bloom.h"
#include "engine/render/PostEffectStack.h"

namespace brelm {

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
  /// How often the picture is halved, and how far each pixel then spreads.
  int m_Downsample = 0;
  float m_BlurSize = 0;
  /// A fade runs while this is below `m_DownsampleMax`: into the blur, or out of it.
  float m_Process = 0;
  bool m_IsForward = false;
};

class DepthOfFieldModel : public PostEffectModel {
 public:
  enum class KernelSize { Small, Medium, Large, VeryLarge };
  float aperture = 0, focusDistance = 0;
  bool useCameraFov = false;
  KernelSize kernelSize = KernelSize::Small;
};

/// The radial blur; its component keeps the ramp.
class DummyMotionBlurModel : public PostEffectModel {};

class ToneMappingModel : public PostEffectModel {
 public:
  enum class Method { Filmic };
  struct Settings {
    Method method = Method::Filmic;
    float exposure = 1, white = 1.2f, bias = 1;
  } settings;
};

class SunShaftModel : public PostEffectModel {
 public:
  enum class DownSample { Four = 4, Six = 6, Eight = 8 };
  struct Settings {
    DownSample downSampleFactor = DownSample::Four;
    Color sunColor = Color::white;
    float intensity = 1, sunSize = 0.5f, skyDistance = 500, sunDirectionYScale = 1;
  } settings;
};

/// What is wanted of a camera's screen effects.
class PostEffectsProfile : public Object {
 public:
  /// What the quality level affords.
  struct Switches {
    bool bloom = false, skin = false, ambientOcclusion = false, sunShafts = false, colorGrading = false,
         lensFlare = false;
  } switches;
  const Ptr<BloomModel> bloom = make<BloomModel>();
  const Ptr<SunShaftModel> sunShaft = make<SunShaftModel>();
  const Ptr<ToneMappingModel> toneMapping = make<ToneMappingModel>();
  const Ptr<ColorAdjustModel> colorAdjust = make<ColorAdjustModel>();
  const Ptr<DummyBlurModel> blur = make<DummyBlurModel>();
  const Ptr<DepthOfFieldModel> depthOfField = make<DepthOfFieldModel>();
  /// Each of these has the scene's depth drawn once more, see `DepthPictures`.
  const Ptr<PostEffectModel> depthNormals = make<PostEffectModel>(), godRays = make<PostEffectModel>(),
                             directionalOcclusion = make<PostEffectModel>(), customDepth = make<PostEffectModel>();
  const Ptr<DummyMotionBlurModel> radialBlur = make<DummyMotionBlurModel>();
};

}  // namespace brelm
