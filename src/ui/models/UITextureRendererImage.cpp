#include "ui/models/UITextureRendererImage.h"

#include "engine/render/Camera.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/RenderTexture.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/widgets/UiTexture.h"

namespace brelm {

void UITextureRendererImage::onEnable() {
  if (!m_isOnRender) StartRender();
}

void UITextureRendererImage::onDisable() {
  if (m_isOnRender) EndRedner();
}

void UITextureRendererImage::StartRender() {
  constexpr int kDepthBits = 16;
  m_uiTexture = object()->component<UiTexture>();
  if (!std::exchange(m_isOnRender, true)) m_oldTexture = m_uiTexture->mainTexture();
  if (!m_curCamera) m_curCamera = Camera::main();
  if (!m_curCamera) return;

  m_shownCamera = m_curCamera;
  if (!m_curCamera->target) {
    m_renderTexture =
        make<RenderTexture>(m_curCamera->pixelWidth(), m_curCamera->pixelHeight(), kDepthBits, PixelFormat::Rgb565);
    m_curCamera->target = m_renderTexture;
  }
  m_uiTexture->setMainTexture(m_renderTexture);
  if (const Ptr<Material> material = m_uiTexture->material()) material->setMainTexture(m_curCamera->target);
  m_uiTexture->setEnabled(true);
  m_uiTexture->markChanged();
}

void UITextureRendererImage::EndRedner() {
  m_isOnRender = false;
  if (m_uiTexture) {
    m_uiTexture->setMainTexture(m_oldTexture);
    m_uiTexture->markChanged();
  }
  if (const Ptr<Camera> camera = std::exchange(m_shownCamera, nullptr)) camera->target = nullptr;
  if (m_renderTexture) m_renderTexture->release();
}

}  // namespace brelm
