/*
 * Runs the texture of a projected shadow. `onWake` finds the material, projector and camera,
 * `onEnable` makes the texture and hands it to all three, and `onDisable` releases it. Each frame
 * then sets the rig's rotation.
 */
#include "view/shadows/ShadowRender.h"

#include "core/tools/M2Util.h"
#include "engine/effects/Projector.h"
#include "engine/render/Camera.h"
#include "engine/render/GraphicsDevice.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/RenderTexture.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"

namespace brelm {

Ptr<RenderTexture> ProjectedShadowTexture::MakeRenderTexture(int size) {
  const bool hasOneChannel = GraphicsDevice::current().supports(PixelFormat::R8);
  const auto texture = make<RenderTexture>(size, size, 0, hasOneChannel ? PixelFormat::R8 : PixelFormat::Argb32);
  texture->anisotropy = 0;
  return texture;
}

void ProjectedShadowTexture::ReleaseUnusedRes() {
  // The member is emptied as the texture is let go, so a second call does nothing.
  if (renderTexture) std::exchange(renderTexture, nullptr)->release();
}

void ProjectedShadowTexture::onWake() {
  // A material that was set beforehand is kept. If the shader is not found, the projector and
  // camera are not looked up either, and `onEnable` tests each one before use.
  if (!mat) {
    const Ptr<Shader> shader = M2Util::FindShader("Morva2/RenderShadow");
    if (!shader) return Log::error("hasn't find shader Morva2/RenderShadow!!");
    mat = make<Material>(shader);
  }
  if (!proj) proj = object()->componentInChildren<Projector>(true);
  if (!cam) cam = object()->component<Camera>();
}

void ProjectedShadowTexture::onEnable() {
  if (renderTexture && renderTexture->width() == renderTexSize) return;
  ReleaseUnusedRes();
  renderTexture = MakeRenderTexture(renderTexSize);
  if (proj && proj->material) proj->material->setTexture("_ShadowTex", renderTexture);
  if (mat) mat->setMainTexture(renderTexture);
  if (cam) cam->target = renderTexture;
}

void ProjectedShadowTexture::onFrame() {
  constexpr float kRoll = 8.0001f;
  transform()->setEulerAngles({xRotation, yRotation, kRoll});
}

void ShadowRender::onFrame() {
  constexpr Vector3 kPlace{166.5f, 72.54242f, 162.4f};
  ProjectedShadowTexture::onFrame();
  transform()->setPosition(kPlace);
}

}  // namespace brelm
