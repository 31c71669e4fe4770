#pragma once
#include "engine/render/shapes/Renderer.h"

namespace engine {

/// Draws a mesh where the object stands.
class MeshRenderer : public Renderer {
 public:
  /// Shared with everybody who uses it.
  const Ptr<Mesh>& sharedMesh() const noexcept { return mesh_; }
  void setSharedMesh(const Ptr<Mesh>& mesh);
  /// The renderer's own: the first access copies the shared one, or makes an empty one.
  const Ptr<Mesh>& mesh();
  void setMesh(const Ptr<Mesh>& mesh);

  Ptr<Mesh> drawnMesh() const override { return mesh_; }

 private:
  Ptr<Mesh> mesh_;
  bool ownsMesh_ = false;
};

}  // namespace engine
