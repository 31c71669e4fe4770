/*
 * Shrinks and blurs the scene in two passes and keeps the result in a texture of its own for
 * windows to show. Render first moves a running fade on, which sets the strength and may switch
 * the model off, and only then decides whether to blur or hand the source back.
 */
#include "view/post/DummyBlurComponent.h"

#include "engine/render/Graphics.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/RenderTexture.h"
#include "engine/scene/Clock.h"
#include "view/post/PostShaders.h"

namespace brelm {

Ptr<RenderTexture> DummyBlurComponent::Render(const Ptr<RenderTexture>& source) {
  if (model->isEnabled) Fade();
  // The switch is read again because Fade may just have cleared it.
  const Ptr<Material> material = model->isEnabled ? m_context->materials.get(PostShaders::Blur) : nullptr;
  if (!material) {
    Release();
    return source;
  }
  constexpr int kMostHalvings = 8, kAcross = 0, kUpwards = 1;
  const int halvings = std::clamp(model->m_Downsample, 0, kMostHalvings);
  // Each halving is one shift: 1920 by 1080 with 2 halvings becomes 480 by 270. The floor of 1
  // keeps tiny sources from ending at size zero.
  const int width = std::max(source->width() >> halvings, 1), height = std::max(source->height() >> halvings, 1);
  // Windows may keep showing it, so it is no texture of the pool.
  if (!m_blurred || m_blurred->width() != width || m_blurred->height() != height) {
    m_blurred = make<RenderTexture>(width, height);
    m_blurred->wrap = Texture::Wrap::Clamp;
  }
  const Ptr<RenderTexture> half = m_context->textures.get(width, height);
  material->setFloat("_BlurSize", model->m_BlurSize);
  Graphics::blit(source, half, material, kAcross);
  Graphics::blit(half, m_blurred, material, kUpwards);
  return m_blurred;
}

void DummyBlurComponent::Fade() {
  constexpr float kHalvingsInSecond = 8;
  const float most = Shared().m_DownsampleMax;
  if (model->m_Process >= most) return;
  // Windows open while the game stands still.
  model->m_Process = std::min(model->m_Process + kHalvingsInSecond * Clock::unscaledDelta(), most);
  // With a maximum of 2 a fade lasts a quarter of a second. At a process of 1.5 a forward fade has
  // reached 1.5, so it halves once at blur size 0.75; a backward one has reached 0.5 and no longer
  // halves.
  const float reached = model->m_IsForward ? model->m_Process : most - model->m_Process;
  model->m_Downsample = truncateTo<int>(reached);
  model->m_BlurSize = reached / most;
  if (!model->m_IsForward && reached <= 0) model->isEnabled = false;
}

void DummyBlurComponent::Release() {
  if (m_blurred) std::exchange(m_blurred, nullptr)->release();
}

}  // namespace brelm
