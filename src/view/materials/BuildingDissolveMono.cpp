/*
 * Measures the combined height of a building's renderers, runs a DissolveFront over it frame by
 * frame and reports the end through a callback. HeightDissolve starts a sweep, onFrame advances
 * it, and DissolingOff is the common end for finished, replaced and impossible sweeps.
 */
#include "view/materials/BuildingDissolveMono.h"

#include <utility>

#include "engine/render/shapes/Renderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/scene/SceneObject.h"

namespace brelm {

void BuildingDissolveMono::HeightDissolve(float time, const Color& color, bool isReverse,
                                          const Delegate<void()>& callback, float noise, float width) {
  // The callback of the sweep before may well begin another, or destroy the building.
  while (m_isDissolving) DissolingOff();

  const auto renderers =
      object() ? object()->componentsInChildren<Renderer>(/*inactiveToo=*/true) : List<Ptr<Renderer>>();
  // Starting from the first renderer's own box keeps the default one out of the measurement.
  Bounds box = renderers.empty() ? Bounds() : renderers[0]->bounds();
  for (const Ptr<Renderer>& renderer : renderers) box.encapsulate(renderer->bounds());
  const float bottom = box.min().y, top = box.max().y;

  // Stored before the check below, because DissolingOff is what calls it when there is nothing to
  // sweep.
  m_callback = callback;
  if (top <= bottom || !m_front.LoadTexture()) return DissolingOff();
  List<Ptr<Material>> materials;
  for (const Ptr<Renderer>& renderer : renderers) materials.addRange(renderer->materials());
  m_front.BeginDissolving(materials, isReverse ? top : bottom, isReverse ? bottom : top, time, {color, noise, width});
  m_isDissolving = true;
  setEnabled(true);
}

void BuildingDissolveMono::onFrame() {
  if (m_isDissolving && !m_front.Advance()) DissolingOff();
}

void BuildingDissolveMono::onDestroy() {
  m_front.DissolingOff();
  m_isDissolving = false;
  m_callback = nullptr;
}

void BuildingDissolveMono::DissolingOff() {
  m_front.DissolingOff();
  m_isDissolving = false;
  if (object()) setEnabled(false);
  // Emptied before the call, since the callback may start a new sweep that stores its own;
  // clearing afterwards would wipe that one.
  if (const auto callback = std::exchange(m_callback, nullptr)) callback();
}

}  // namespace brelm
