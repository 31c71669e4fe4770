#pragma once
#include <optional>
#include <vector>

#include "engine/render/shapes/Renderer.h"

namespace engine {

/// Draws a mesh whose corners follow bones. Without bones it is drawn where the object stands.
class SkinnedRenderer : public Renderer {
 public:
  Ptr<Mesh> mesh;
  List<Ptr<Transform>> bones;
  /// Bounds move with it; the object itself when none.
  Ptr<Transform> rootBone;
  /// Relative to the root bone. Those of the mesh unless set.
  std::optional<Bounds> localBounds;
  /// A wish to the graphics device, for a mesh that casts a shadow into the picture: here bones are always followed.
  bool updatesWhenUnseen = false;

  /// For each bone the way from the mesh at rest to the world now. Empty without bones or bind poses; a missing bone
  /// leaves its part of the mesh at the object.
  std::vector<Matrix4> pose() const;
  /// Writes the mesh as the bones hold it now, relative to the object without its scale.
  void bake(Mesh& target) const;

  Ptr<Mesh> drawnMesh() const override { return mesh; }
  Bounds bounds() const override;
};

}  // namespace engine
