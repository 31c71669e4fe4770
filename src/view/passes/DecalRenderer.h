#pragma once
#include "Ground.h"
#include "engine/base/Containers.h"
#include "engine/base/Ptr.h"

namespace engine {
class Camera;
class Material;
class Mesh;
}  // namespace engine

namespace brelm {

class Decal;

/// All decals that are enabled. Before a camera draws, the post effects let it see to the scene's depth and to the
/// decals' materials.
class DecalRenderer {
 public:
  static constexpr char StencilMarkShader[] = "trvn/StencilMark";
  static DecalRenderer& Instance();

  void AddDecal(const Ptr<Decal>& decal);
  void RemoveDecal(const Ptr<Decal>& decal);
  bool active() const { return !m_decalList.empty(); }
  /// A unit cube around the origin.
  const Ptr<Mesh>& DefaultMesh();

  void RenderDecals(const Ptr<Camera>& camera);
  /// The scene need not be grabbed for decals any longer.
  void ClearCommandBuffers();
  /// The same, and the stencil's material is forgotten.
  void Close();

  /// Depth comes from the camera's own texture, not from what the post effects grab.
  bool m_bUseBuildinDepth = false;

 private:
  Ptr<Mesh> m_sharedCubeMesh;
  Ptr<Material> m_stencilMarkMat;
  OrderedSet<Ptr<Decal>> m_decalList;
};

}  // namespace brelm
