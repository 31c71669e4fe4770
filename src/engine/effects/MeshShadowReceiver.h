#pragma once
#include "engine/effects/ShadowReceiver.h"

namespace engine {

/// Shows the shadow on a mesh of the scene.
class MeshShadowReceiver : public ShadowReceiver {
 public:
  /// What the shadow falls on, placed like this object.
  Ptr<Mesh> surface;
  /// Whether the mesh is prepared once in a frame, for where the projector will be, and not anew for each camera.
  bool predicts = true;

  void updateShadow() override;
  /// Brings the surface into the mesh that comes next.
  void synchronize();
  /// Without prediction this is the moment to synchronise.
  void onWillBeDrawn(const Ptr<Camera>& camera) override;

 private:
  struct Copied {
    Ptr<Mesh> surface;
    uint32_t version = 0;
  };
  /// What each of the two meshes shows, so that a surface which stays as it is costs nothing.
  OrderedMap<Ptr<Mesh>, Copied> copied_;
};

}  // namespace engine
