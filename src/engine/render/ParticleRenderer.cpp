/*
 * Offers its mesh for drawing in Mesh mode alone; in the other modes the camera's pass finds none
 * and leaves the renderer out.
 */
#include "engine/render/ParticleRenderer.h"

#include "engine/render/Mesh.h"

namespace engine {

Ptr<Mesh> ParticleRenderer::drawnMesh() const { return mode == Mode::Mesh ? mesh : nullptr; }

}  // namespace engine
