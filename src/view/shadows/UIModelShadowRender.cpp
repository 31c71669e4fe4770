/*
 * Keeps the look of a projected shadow in fields and writes each change straight to the
 * projector's material. Without projector or material the new value stays in the field alone.
 */
#include "view/shadows/UIModelShadowRender.h"

#include "engine/effects/Projector.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/RenderTexture.h"

namespace brelm {

void UIModelShadowRender::onEnable() {
  // The base goes first, because the texture named below has to exist by then.
  ProjectedShadowTexture::onEnable();
  renderTexture->setName("UIModelShadowRender");
}

void UIModelShadowRender::SetDarkness(float darkness) { TellProjector("_Alpha", shadowDarkness = darkness); }
void UIModelShadowRender::SetAlpha(float alpha) { TellProjector("_AlphaMulti", shadowAlpha = alpha); }
void UIModelShadowRender::SetBlurRadius(float radius) { TellProjector("_BlurRadius", blurRadius = radius); }

void UIModelShadowRender::TellProjector(const char* property, float value) const {
  if (proj && proj->material) proj->material->setFloat(property, value);
}

}  // namespace brelm
