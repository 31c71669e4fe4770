/*
 * Brings the windows' texture to the screen through a conversion shader, at one of two moments.
 * GammaToLinear does it in the debug controls' pass, where onFrame raises a flag that the first
 * pass after it uses up. GammaToLinearCreateUI does it as soon as its camera has rendered. Both
 * share the texture lookup and a material that is made on first use.
 */
#include "view/post/GammaToLinear.h"

#include "core/tools/M2Util.h"
#include "engine/device/DeviceFacts.h"
#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/RenderTexture.h"
#include "engine/scene/Clock.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/touch/UiCamera.h"
#include "view/post/PostEffectsBehaviour.h"

namespace brelm {

void GammaConversion::onStart() {
  constexpr float kLastOfAll = 500;
  if (const auto camera = object()->component<Camera>()) camera->depth = kLastOfAll;
}

Ptr<RenderTexture> GammaConversion::GammaTexture() {
  const Ptr<UiCamera> windows = UiCamera::main();
  return windows ? windows->texture() : nullptr;
}

bool GammaConversion::Convert(const Ptr<RenderTexture>& texture) {
  if (!m_GammaToLinearMat) {
    const Ptr<Shader> shader = M2Util::FindShader("trvn/GammaToLinear");
    // Nothing is remembered of a failure, so the shader is looked for again at the next call.
    if (!shader) return false;
    m_GammaToLinearMat = make<Material>(shader);
  }
  Graphics::blit(texture, nullptr, m_GammaToLinearMat, 0);
  return true;
}

void GammaToLinear::onFrame() {
  inFrame = true;
  PostEffectsBehaviour::TryReleaseDelayDestroyRTs();
}

void GammaToLinear::onDebugGui() {
  const Ptr<RenderTexture> texture = GammaTexture();
  // The exchange lowers the flag even when there is no texture, so later passes of the same frame
  // draw nothing.
  if (!std::exchange(inFrame, false) || !texture) return;
  // In the editor the texture is copied as it is, without the shader.
  if (DeviceFacts::current().isEditor()) return Graphics::blit(texture, nullptr);
  constexpr double kSecondsBetweenErrors = 10;
  // Convert comes first, so the picture is tried every frame and only the error is held back. The
  // timer's start far below zero lets the first failure be logged at once.
  if (Convert(texture) || Clock::unscaledTime() - m_errorTimer < kSecondsBetweenErrors) return;
  m_errorTimer = Clock::unscaledTime();
  Log::error("GammaToLinear shader not find");
}

void GammaToLinear::onDisable() {
  if (const Ptr<UiCamera> windows = UiCamera::main()) windows->releaseTexture();
  PostEffectsBehaviour::ReleaseDelayDestroyRTs();
}

void GammaToLinearCreateUI::onAfterRender() {
  if (const Ptr<RenderTexture> texture = GammaTexture()) Convert(texture);
}

}  // namespace brelm
