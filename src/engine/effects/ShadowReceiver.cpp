/*
 * Makes both meshes up front, so `mesh` and `nextMesh` have one before the first update.
 */
#include "engine/effects/ShadowReceiver.h"

#include "engine/effects/Projector.h"
#include "engine/render/shapes/Mesh.h"

namespace engine {

ShadowReceiver::ShadowReceiver() : meshes_{make<Mesh>(), make<Mesh>()} {}

void ShadowReceiver::onLateFrame() {
  if (!isManual) updateShadow();
}

}  // namespace engine
