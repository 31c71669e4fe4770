/*
 * Hands the widget's render queue and opacity on to the materials of a renderer. `Init` collects
 * these materials, and `onWillBeDrawn` writes to them before each drawing.
 */
#include "ui/widgets/effects/BrelmUIFx.h"

#include "engine/render/shapes/Renderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/scene/SceneObject.h"

namespace brelm {

void BrelmUIFx::Init() {
  // Once materials are held, a further call changes nothing; while there are none, it tries again.
  const auto renderer = m_materials.empty() ? object()->component<Renderer>() : nullptr;
  if (!renderer) return;
  m_materials = useSharedMaterials ? renderer->sharedMaterials() : renderer->materials();
  renderer->sortingOrder = 0;
}

void BrelmUIFx::onWillBeDrawn(const Ptr<Camera>&) {
  const float alpha = finalAlpha();
  // Opacity is written only when it differs from the last one, which starts at 1.
  const bool hasFaded = !approximately(alpha, m_lastFinalAlpha);
  if (hasFaded) m_lastFinalAlpha = alpha;
  for (const auto& material : m_materials) {
    if (!material) continue;
    material->setQueue(m_rendererQueue);
    if (hasFaded && material->hasProperty("_AlphaScale")) material->setFloat("_AlphaScale", alpha);
  }
}

}  // namespace brelm
