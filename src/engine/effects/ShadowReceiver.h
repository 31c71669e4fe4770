#pragma once
#include "engine/render/shapes/Renderer.h"

namespace engine {

class Projector;

/// A surface on which a projector's shadow shows: it draws what the projector lights as a mesh of its own, over what is
/// there. Two meshes take turns, so that one can change while the other is being drawn.
class ShadowReceiver : public Renderer {
 public:
  Ptr<Projector> projector;
  /// Whoever places the projector calls `updateShadow` then; otherwise it happens late in each frame.
  bool isManual = false;

  virtual void updateShadow() = 0;

  /// The mesh that is drawn.
  const Ptr<Mesh>& mesh() const { return meshes_[turn_]; }
  /// The mesh whose turn comes next.
  const Ptr<Mesh>& nextMesh() const { return meshes_[1 - turn_]; }
  void swapMeshes() { turn_ = 1 - turn_; }
  Ptr<Mesh> drawnMesh() const override { return mesh(); }

  ShadowReceiver();
  void onLateFrame() override;

 private:
  Ptr<Mesh> meshes_[2];
  int turn_ = 0;
};

}  // namespace engine
