#include "ui/models/UIShadowRender.h"

#include "core/tools/M2Util.h"
#include "engine/effects/Projector.h"
#include "engine/render/Camera.h"
#include "engine/render/GraphicsDevice.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/RenderTexture.h"
#include "engine/render/surfaces/Shader.h"
#include "engine/scene/SceneObject.h"

namespace brelm {

void UIShadowRender::onStart() {
  mat = make<Material>(M2Util::FindShader("Morva2/RenderShadow"));
  UseNewTexture(renderTexSize);
  const Ptr<Camera> camera = object()->component<Camera>();
  if (const Ptr<Shader> mask = camera ? M2Util::FindShader("Hidden/Shadow_Mask") : nullptr)
    camera->setReplacement(mask, "RenderType");
}

Ptr<RenderTexture> UIShadowRender::MakeRenderTexture(int size) {
  const PixelFormat format =
      GraphicsDevice::current().supports(PixelFormat::R8) ? PixelFormat::R8 : PixelFormat::Rgba32;
  const auto texture = make<RenderTexture>(size, size, 0, format);
  texture->filter = Texture::Filter::Bilinear;
  texture->anisotropy = 0;
  return texture;
}

void UIShadowRender::ChangeTextureSize(int size) {
  if (size != currentSize) UseNewTexture(size);
}

void UIShadowRender::UseNewTexture(int size) {
  const Ptr<RenderTexture> texture = MakeRenderTexture(size);
  currentSize = size;
  if (mat) mat->setMainTexture(texture);
  const Ptr<Projector> projector = object()->componentInChildren<Projector>();
  if (projector && projector->material) projector->material->setTexture("_ShadowTex", texture);
  if (const Ptr<Camera> camera = object()->component<Camera>()) {
    if (camera->target) camera->target->release();
    camera->target = texture;
  }
}

}  // namespace brelm
