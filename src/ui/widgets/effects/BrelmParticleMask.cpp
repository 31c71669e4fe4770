/*
 * Clips effects to the area that all clipping panels above them have in common. `RefreshTargets`
 * collects the renderers and prepares their materials, `RefreshPanle` collects the panels, and
 * `UpdateClipRect` hands the common area to both materials and renderers in every frame. Neither
 * list follows changes in the tree by itself: after a change the matching refresh has to be
 * called.
 */
#include "ui/widgets/effects/BrelmParticleMask.h"

#include "core/tools/M2Util.h"
#include "engine/render/shapes/Renderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/render/surfaces/Shader.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/widgets/UiPanel.h"

namespace brelm {

void BrelmParticleMask::onStart() {
  RefreshTargets();
  RefreshPanle();
}

void BrelmParticleMask::ReleaseTargets() {
  // An effect may have gone back to its pool since, and on to somewhere else.
  for (const auto& [renderer, material] : m_Materials) {
    if (renderer) renderer->clip.reset();
  }
  m_Materials.clear();
}

void BrelmParticleMask::RefreshTargets() {
  ReleaseTargets();
  for (const auto& renderer : object()->componentsInChildren<Renderer>(true)) AddRenderer(renderer);
  UpdateClipRect();
}

void BrelmParticleMask::RefreshPanle() {
  m_uiPanels = object()->componentsInParents<UiPanel>(true);
  m_uiPanels.removeIf([](const Ptr<UiPanel>& panel) { return !panel->isClipping(); });
}

// There are three cases. A material that has a mask property, or whose shader name already
// contains the UI prefix, is used as it is shared. Otherwise the shader name with the prefix in
// front is looked up, and the renderer's own material gets that variant.
void BrelmParticleMask::AddRenderer(const Ptr<Renderer>& renderer) {
  constexpr char kUiShaders[] = "Morva2/UI";
  Ptr<Material> material = renderer->sharedMaterial();
  if (!material || !material->shader()) return;

  if (material->hasProperty("_UseUIMaskClip") || material->hasProperty("_USEUIMASKCLIP_ON")) {
    material->enableKeyword("_USEUIMASKCLIP_ON");
  } else if (material->shader()->name().find(kUiShaders) == std::string::npos) {
    const Ptr<Shader> variant = M2Util::FindShader(kUiShaders + material->shader()->name());
    // Leaving before `material()` is called lets a renderer without a variant keep its shared
    // material. It is not entered in `m_Materials` either, so it gets no clip.
    if (!variant) return;
    material = renderer->material();
    material->setShader(variant);
  }
  material->enableKeyword(kMaskClipKeyword);
  m_Materials[renderer] = material;
}

void BrelmParticleMask::UpdateClipRect() {
  constexpr float kEndless = 2147483648.0f;
  Vector2 min(-kEndless, -kEndless), max(kEndless, kEndless);
  std::optional<Bounds> scissor;
  for (const auto& panel : m_uiPanels) {
    if (!panel) continue;
    // Corner 0 serves as the lower left and corner 2 as the upper right one. Each panel can only
    // make the area smaller.
    const auto corners = panel->worldCorners();
    min = Vector2::max(min, corners[0].xy());
    max = Vector2::min(max, corners[2].xy());
    // Panels that do not overlap would turn the box inside out. With x from 0 to 100 and from 150
    // to 200, min is 150 and max is 100; the box then runs from 150 to 150 and is empty.
    scissor = Bounds::fromCorners(Vector3(min, corners[0].z), Vector3(Vector2::max(min, max), corners[0].z));
  }
  for (const auto& [renderer, material] : m_Materials) {
    if (material) material->setVector("_ClipRect", {min.x, min.y, max.x, max.y});
    // What paints pictures runs no shaders.
    if (renderer) renderer->clip = renderer->transform()->isChildOf(transform()) ? scissor : std::nullopt;
  }
}

}  // namespace brelm
