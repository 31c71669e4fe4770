#include "view/lighting/AtmosFogSunShaftCommon.h"

#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/RenderTexture.h"
#include "view/post/PostEffectsProfile.h"
#include "view/shaders/Fullscreen.h"

namespace brelm {
namespace {

struct Uniforms {
  static inline const PropertyId _SunPosAndDecayID{"_SunPosAndDecay"}, _ScreenRatioID{"_ScreenRatio"},
      _SunColorAndDepthScaleID{"_SunColorAndDepthScale"}, _RadialBlurParametersID{"_RadialBlurParameters"},
      _SourceTextureID{"_SourceTexture"};
};

Matrix4 screenToWorld(const Camera& camera, const Matrix4& cameraToWorld) {
  const Matrix4 projection = camera.projection();
  Matrix4 depthOnly = projection;
  depthOnly(0, 0) = depthOnly(1, 1) = 1;
  return cameraToWorld * projection.inverse() * depthOnly;
}

}  // namespace

Vector4 AtmosFogSunShaftCommon::GetSunPosition(const Vector3& viewOrigin, float dirYScale) {
  constexpr float kFarAway = 10000;
  return Vector4(viewOrigin - Vector3::scale(Shared().sunDirection, {1, dirYScale, 1}) * kFarAway, 1);
}

bool AtmosFogSunShaftCommon::ShouldRenderSunShaft(const Vector3& viewOrigin, const Matrix4& viewProjMatrix,
                                                  float sunDirectionYScale) {
  constexpr float kEdge = 1.1f;
  const Vector4 sun = viewProjMatrix * GetSunPosition(viewOrigin, sunDirectionYScale);
  return sun.w > 0 && std::abs(sun.x / sun.w) < kEdge && sun.y > 0 && sun.y / sun.w < kEdge;
}

void AtmosFogSunShaftCommon::SetSunShaftParameters(Material& material, const SunShaftModel& model,
                                                   const Matrix4& viewProjMatrix, const Vector3& viewOrigin,
                                                   int sceneWidth, int sceneHeight) {
  const auto& settings = model.settings;
  const Vector4 sun = viewProjMatrix * GetSunPosition(viewOrigin, settings.sunDirectionYScale);
  material.setFloat(Uniforms::_ScreenRatioID, static_cast<float>(sceneWidth) / static_cast<float>(sceneHeight));
  material.setVector(Uniforms::_SunPosAndDecayID,
                     {sun.x / sun.w * 0.5f + 0.5f, sun.y / sun.w * 0.5f + 0.5f, settings.intensity, settings.sunSize});
  material.setVector(Uniforms::_SunColorAndDepthScaleID,
                     {settings.sunColor.r, settings.sunColor.g, settings.sunColor.b, settings.skyDistance});
}

void AtmosFogSunShaftCommon::SetRadialBlurParameters(Material& material, int passIndex) {
  constexpr float kSamples = 12, kFirstPassLength = 0.1f;
  material.setVector(Uniforms::_RadialBlurParametersID, {kSamples, kFirstPassLength, static_cast<float>(passIndex)});
}

void AtmosFogSunShaftCommon::SetSourceTexture(Material& material, const Ptr<RenderTexture>& source) {
  material.setTexture(Uniforms::_SourceTextureID, source);
}

void AtmosFogSunShaftCommon::Clear() { Graphics::clear(false, true, Color::clear); }

void AtmosFogSunShaftCommon::DrawFullscreenQuad(const Ptr<Material>& material, int pass, bool doclear) {
  Fullscreen::DrawTriangle(material, pass, doclear);
}

Matrix4 AtmosFogSunShaftCommon::GetScreenToWorldMatrix(const Camera& camera) {
  return screenToWorld(camera, camera.cameraToWorld());
}

Matrix4 AtmosFogSunShaftCommon::GetScreenToTranslatedWorldMatrix(const Camera& camera) {
  Matrix4 turnOnly = camera.cameraToWorld();
  turnOnly.setColumn(3, {0, 0, 0, turnOnly(3, 3)});
  return screenToWorld(camera, turnOnly);
}

}  // namespace brelm
