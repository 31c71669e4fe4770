/*
 * Copies the picture into a temporary texture and filters it there in two passes, with a scratch
 * texture between them. Init must come first for the material to learn the camera's field of view.
 * Render leaves the pixels of the source alone, but the source serves as the depth buffer of both
 * passes.
 */
#include "view/post/SkinRender.h"

#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"
#include "engine/render/PostEffectStack.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/RenderTexture.h"
#include "view/post/PostShaders.h"
#include "view/post/UICameraPostEffects.h"
#include "view/shaders/Fullscreen.h"

namespace brelm {

void SkinRender::Init(const Ptr<Camera>& camera) {
  renderCamera = camera;
  if (!camera || !UICameraPostEffects::Shared().EnableSkin) return;
  camera->depthTextures |= Camera::Depth;
  camera->antiAliasing = false;
}

void SkinRender::PreRender() { Shader::globals().setFloat("_HdrOn", 0); }

Ptr<RenderTexture> SkinRender::Render(const Ptr<RenderTexture>& source, PostEffectContext& context) const {
  const auto result =
      RenderTexture::temporary(source->width(), source->height(), source->depthBits(), source->format());
  result->setName("_SkinTempDest");
  result->isLinear = source->isLinear;
  result->filter = source->filter;
  result->wrap = source->wrap;
  Graphics::blit(source, result);
  const Ptr<Material> material = context.materials.get(PostShaders::Skin);
  // Without the material the plain copy is returned, so the caller has a texture to give back in
  // this case too.
  if (!material) return result;
  if (renderCamera) material->setFloat("_Fov", renderCamera->fieldOfView);
  material->setFloat("_SSSWidth", sssWidth);

  const auto scratch = RenderTexture::temporary(source->width(), source->height(), 0, source->format());
  scratch->setName("SkinUITmpRT0");
  // The result has taken over the source's filter and wrap above, before both are changed here for
  // exact reading of single pixels.
  scratch->filter = source->filter = Texture::Filter::Point;
  scratch->wrap = source->wrap = Texture::Wrap::Clamp;
  DrawRenderBuffer(result, scratch, source, material, 0, true);
  // The second pass writes over the copy that the first has read, so the finished picture ends up
  // in the result and the scratch texture is free.
  DrawRenderBuffer(scratch, result, source, material, 1, false);
  RenderTexture::giveBack(scratch);
  return result;
}

void SkinRender::DrawRenderBuffer(const Ptr<RenderTexture>& source, const Ptr<RenderTexture>& color,
                                  const Ptr<RenderTexture>& depth, const Ptr<Material>& material, int pass,
                                  bool clear) {
  // The active target is global, so the one found here is set again after the quad.
  const Ptr<RenderTexture> before = RenderTexture::active();
  RenderTexture::setActive(color);
  material->setMainTexture(source);
  Fullscreen::DrawQuad(material, pass, clear, depth);
  RenderTexture::setActive(before);
}

}  // namespace brelm
