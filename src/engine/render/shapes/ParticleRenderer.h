#pragma once
#include "engine/render/shapes/Renderer.h"

namespace engine {

/// Stands for the particles of a particle system. No particle is simulated: in mesh mode the mesh is drawn once where
/// the object stands, in the other modes a single quad.
class ParticleRenderer : public Renderer {
 public:
  enum class Mode { Billboard, Stretch, HorizontalBillboard, VerticalBillboard, Mesh, None };

  Mode mode = Mode::Billboard;
  Ptr<engine::Mesh> mesh;
  /// No particle is in the air: nothing is drawn. The particle system says so.
  bool isEmpty = false;

  Ptr<engine::Mesh> drawnMesh() const override;
};

}  // namespace engine
