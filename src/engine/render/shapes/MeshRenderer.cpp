/*
 * One pointer holds either the shared mesh or the renderer's own, and a flag tells which, so after
 * `mesh()` the shared getter returns the copy too.
 */
#include "engine/render/shapes/MeshRenderer.h"

#include "engine/render/shapes/Mesh.h"

namespace engine {

void MeshRenderer::setSharedMesh(const Ptr<Mesh>& mesh) {
  mesh_ = mesh;
  ownsMesh_ = false;
}

const Ptr<Mesh>& MeshRenderer::mesh() {
  if (!ownsMesh_ || !mesh_) setMesh(mesh_ ? mesh_->clone() : make<Mesh>());
  return mesh_;
}

void MeshRenderer::setMesh(const Ptr<Mesh>& mesh) {
  mesh_ = mesh;
  ownsMesh_ = true;
}

}  // namespace engine
