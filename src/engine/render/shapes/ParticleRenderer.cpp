/*
 * Chooses anew at each call what stands for the particles; null shrinks the inherited bounds to a
 * point.
 */
#include "engine/render/shapes/ParticleRenderer.h"

#include "engine/render/shapes/Mesh.h"

namespace engine {

Ptr<Mesh> ParticleRenderer::drawnMesh() const {
  if (isEmpty || mode == Mode::None) return nullptr;
  return mode == Mode::Mesh ? mesh : Mesh::shape(Mesh::Shape::Quad);
}

}  // namespace engine
