/*
 * Ties a water surface to its two helpers, one for the reflection and one for the depth, and
 * passes their results to the materials. The methods in use are shared by every water: the setters
 * store a choice both as the one to keep and as the one in force, and `SetRootActive` changes just
 * the latter. `onWake` must find materials before `onWillBeDrawn` does anything.
 */
#include "view/water/WaterRenderer.h"

#include "core/settings/BrApplication.h"
#include "engine/base/Log.h"
#include "engine/render/GraphicsDevice.h"
#include "engine/render/shapes/Renderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/scene/Layers.h"
#include "engine/scene/SceneObject.h"
#include "view/water/WaterDepthRender.h"
#include "view/water/WaterReflection.h"

namespace brelm {

WaterRenderer::State& WaterRenderer::Shared() { return processState<State>(); }

void WaterRenderer::SetReflectMethod(ReflectMethod method) {
  Shared()._reflectMethod = Shared().CurReflectMethod = method;
}

void WaterRenderer::SetRenderDepthMethod(RenderDepthMethod method) {
  using Type = GraphicsDevice::Type;
  const Type device = GraphicsDevice::current().type;
  // Only `targetDepthBuffer` is ever replaced. On an iPhone with Metal it becomes `customCamera`;
  // on another platform with Metal it stays.
  const bool readsTargetDepth = BrApplication::platform() != Platform::IPhone &&
                                (device == Type::OpenGlEs3 || device == Type::Metal || device == Type::OpenGlCore);
  if (method == RenderDepthMethod::targetDepthBuffer && !readsTargetDepth) method = RenderDepthMethod::customCamera;
  Shared()._renderDepthMethod = Shared().CurRenderDepthMethod = method;
}

void WaterRenderer::SetRootActive(bool active) {
  Shared().CurReflectMethod = active ? reflectMethod() : ReflectMethod::cubemap;
  Shared().CurRenderDepthMethod = active ? renderDepthMethod() : RenderDepthMethod::none;
  setEnabled(active);
}

void WaterRenderer::SetKeyword(const char* keyword, bool enabled) const {
  for (const Ptr<Material>& material : m_materials) {
    if (material) material->setKeyword(keyword, enabled);
  }
}

void WaterRenderer::SetTexture(PropertyId id, const Ptr<Texture>& texture) const {
  for (const Ptr<Material>& material : m_materials) {
    if (material) material->setTexture(id, texture);
  }
}

void WaterRenderer::onWake() {
  // Materials that were set beforehand are kept. Without them and without a renderer, `m_bInited`
  // is not touched and drawing is skipped.
  if (m_materials.empty()) {
    const Ptr<Renderer> renderer = object()->component<Renderer>();
    if (!renderer) return Log::error("WaterRenderer: missing Renderer!");
    m_materials = renderer->materials();
  }
  m_bInited = !m_materials.empty();
  if (!m_bInited) Log::error("WaterRenderer materials = null!");
}

void WaterRenderer::onWillBeDrawn(const Ptr<Camera>& camera) {
  if (!m_bInited) return;
  // The helpers are made at the first drawing and exist before either renders, so a nested call
  // from the mirror's camera finds them.
  if (!m_reflectRender) {
    // What is to be mirrored stands on this layer, whatever the scene's author has chosen.
    reflectLayers = Layers::mask({"Ignore Raycast"});
    m_reflectRender = make<WaterReflection>();
    m_depthRender = make<WaterDepthRender>();
  }
  m_reflectRender->Render(*this, camera);
  m_depthRender->Render(*this, camera);
}

void WaterRenderer::onDisable() {
  // Both helpers are made together, so asking for one is enough. They stay alive after `Clear` and
  // fetch cameras and textures again when next drawn.
  if (!m_reflectRender) return;
  m_reflectRender->Clear(*this);
  m_depthRender->Clear(*this);
}

}  // namespace brelm
