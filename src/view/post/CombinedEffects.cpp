/*
 * Writes the settings of several post effects into one combined material, so that a single pass
 * can apply them. Each prepare turns its model's settings into keywords and shader parameters. The
 * sun shafts need more: they first draw a smaller picture of their own in several passes and hand
 * it over as a texture.
 */
#include "view/post/CombinedEffects.h"

#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/RenderTexture.h"
#include "engine/scene/Transform.h"
#include "view/lighting/AtmosFogSunShaftCommon.h"
#include "view/post/PostEffectsProfile.h"
#include "view/post/PostShaders.h"
#include "view/shaders/ShaderKeywords.h"
#include "view/shaders/ShaderPropertyIDs.h"

namespace brelm {
namespace {

// The cast is to a reference, so a model of the wrong type throws std::bad_cast instead of
// yielding null.
template <class Model>
const Model& modelAs(const Ptr<PostEffectModel>& model) {
  return dynamic_cast<const Model&>(*model);
}

// The view matrix stands on the right: a point goes from the world to the camera first and is
// projected after that.
Matrix4 viewProjectionOf(const Camera& camera) { return camera.projection() * camera.worldToCamera(); }

}  // namespace

void ColorAdjustComponent::prepare(const Ptr<Texture>&, const Ptr<Material>& combined) {
  const auto& settings = modelAs<ColorAdjustModel>(model()).settings;
  // Both keywords are set either way each time, so switching a setting off reaches a material that
  // still had it on. The values are written in both cases.
  combined->setKeyword(ShaderKeywords::ScreenColorCorrect_On, settings.setColorCorrect);
  combined->setVector(ShaderPropertyIDs::ScreenColorCorrectParam,
                      {settings.brightness, settings.saturation, settings.contrast});
  combined->setKeyword(ShaderKeywords::ScreenGray_On, settings.setGray);
  combined->setColor(ShaderPropertyIDs::GrayColor, settings.grayColor);
  combined->setFloat(ShaderPropertyIDs::GrayItensity, settings.grayItensity);
}

void ToneMappingComponent::prepare(const Ptr<Texture>&, const Ptr<Material>& combined) {
  const auto& settings = modelAs<ToneMappingModel>(model()).settings;
  combined->enableKeyword("TONEMAPPING_FILMIC");
  combined->setVector("_ToneMappingParams", {settings.exposure, settings.white, settings.bias});
}

void DepthOfFieldComponent::prepare(const Ptr<Texture>&, const Ptr<Material>& combined) {
  const auto& lens = modelAs<DepthOfFieldModel>(model());
  combined->enableKeyword(ShaderKeywords::UseSceneDepth_On);
  // The third number doubles as a switch: with a field of view of 60 it is 60 if the camera's is
  // to be used, and 0 if not.
  combined->setVector("_DepthOfFieldParams",
                      {lens.focusDistance, lens.aperture, lens.useCameraFov ? context()->camera->fieldOfView : 0,
                       static_cast<float>(lens.kernelSize)});
}

bool SunShaftComponent::isActive() const {
  // The base is asked first, so the camera is not consulted for an effect that is off.
  if (!PostEffect::isActive()) return false;
  const Camera& camera = *context()->camera;
  return AtmosFogSunShaftCommon::ShouldRenderSunShaft(camera.transform()->position(), viewProjectionOf(camera),
                                                      modelAs<SunShaftModel>(model()).settings.sunDirectionYScale);
}

void SunShaftComponent::prepare(const Ptr<Texture>& source, const Ptr<Material>& combined) {
  constexpr int kMaskPass = 0, kBlurPass = 1, kBlurs = 2;
  const Ptr<Material> material = context()->materials.get(PostShaders::SunShaft);
  // Leaves before the combined material is touched, so the keyword is not enabled without a
  // texture to go with it.
  if (!material) return;
  const auto& shafts = modelAs<SunShaftModel>(model());
  const Camera& camera = *context()->camera;
  AtmosFogSunShaftCommon::SetSunShaftParameters(*material, shafts, viewProjectionOf(camera),
                                                camera.transform()->position(), source->width(), source->height());
  // The fraction is cut off, and the factor must be at least 1 since it divides. At 4, a source of
  // 1920 by 1080 gives 480 by 270; a height of 3 would give 0 and is raised to 1.
  const int factor = static_cast<int>(shafts.settings.downSampleFactor);
  const int width = std::max(source->width() / factor, 1), height = std::max(source->height() / factor, 1);
  Ptr<RenderTexture> drawn = context()->textures.get(width, height), spare = context()->textures.get(width, height);
  Graphics::blit(source, drawn, material, kMaskPass);
  // The two textures take turns, as a pass cannot read its own target. Call them A and B: the mask
  // is in A, the first blur goes from A to B, the second from B to A.
  for (int blur = 0; blur < kBlurs; ++blur) {
    AtmosFogSunShaftCommon::SetRadialBlurParameters(*material, blur);
    AtmosFogSunShaftCommon::SetSourceTexture(*material, drawn);
    Graphics::blit(drawn, spare, material, kBlurPass);
    std::swap(drawn, spare);
  }
  // After the last swap drawn is the texture written last, here A. It is not given back in this
  // method, because the combined material has yet to read it.
  combined->setTexture("_SunShaftTex", drawn);
  combined->enableKeyword("SUN_SHAFT");
}

}  // namespace brelm
