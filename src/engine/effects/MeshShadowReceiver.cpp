/*
 * Copies the surface into the mesh that comes next, then swaps it in.
 */
#include "engine/effects/MeshShadowReceiver.h"

#include "engine/render/shapes/Mesh.h"

namespace engine {

void MeshShadowReceiver::updateShadow() {
  synchronize();
  swapMeshes();
}

void MeshShadowReceiver::synchronize() {
  Copied& copied = copied_[nextMesh()];
  const uint32_t version = surface ? surface->version() : 0;
  // Each mesh has its own record, so a changed surface is copied once into both. The version
  // reveals changes made within the same surface.
  if (copied.surface == surface && copied.version == version) return;
  copied = {surface, version};
  List<Mesh::Part> parts;
  for (int i = 0; surface && i < surface->submeshCount(); ++i) parts.push_back({surface, i});
  nextMesh()->combine(parts, true, false);
}

void MeshShadowReceiver::onWillBeDrawn(const Ptr<Camera>&) {
  if (!predicts) updateShadow();
}

}  // namespace engine
