#include "view/materials/MaterialEffectController.h"

#include "engine/base/Log.h"
#include "engine/render/shapes/MeshRenderer.h"
#include "engine/render/shapes/SkinnedRenderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/scene/SceneObject.h"

namespace brelm {

void MaterialEffectController::HeightDissolve(float dissTime, const Color& dissColor, float dissNoise,
                                              float dissWidth) {
  if (isDissolving || !LoadMeshInfo()) return;
  if (!m_front.LoadTexture()) return Log::plain("LoadResource faild!");
  const Bounds box = m_Renderer->bounds();
  if (box.size().y <= 0) return;
  m_front.BeginDissolving(m_Renderer->materials(), box.min().y, box.max().y, dissTime,
                          {dissColor, dissNoise, dissWidth});
  isDissolving = true;
}

bool MaterialEffectController::LoadMeshInfo() {
  const auto isFound = [this] { return m_Renderer && !m_Renderer->sharedMaterials().empty(); };
  if (!isFound()) m_Renderer = object()->componentInChildren<MeshRenderer>();
  if (!isFound()) m_Renderer = object()->componentInChildren<SkinnedRenderer>();
  return isFound();
}

void MaterialEffectController::onFrame() {
  if (isDissolving && !m_front.Advance()) DissolingOff();
}

void MaterialEffectController::DissolingOff() {
  m_front.DissolingOff();
  isDissolving = false;
}

}  // namespace brelm
