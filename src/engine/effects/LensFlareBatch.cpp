/*
 * Collects the scene's flares when enabled; those switched on later await a refresh.
 */
#include "engine/effects/LensFlareBatch.h"

#include "engine/scene/SceneObject.h"

namespace engine {

void LensFlareBatch::refresh() { flares_ = SceneObject::findComponents<LensFlare>(); }

void LensFlareBatch::onEnable() {
  Renderer::onEnable();
  refresh();
}

}  // namespace engine
