#pragma once
#include "Ground.h"
#include "engine/scene/Component.h"

namespace engine {
class Material;
class Mesh;
class Renderer;
}  // namespace engine

namespace brelm {

/// A mark that its material projects onto the ground behind it. While it is enabled the DecalRenderer knows it, unless
/// it has nothing to be drawn with.
class Decal : public Component {
 public:
  const Ptr<Material>& DecalMaterial() const { return m_decalMaterial; }
  const Ptr<Mesh>& DecalMesh() const { return m_decalMesh; }

  void onEnable() override;
  void onDisable() override;

  /// It is drawn by a particle system in mesh mode.
  bool m_isParticleDecal = true;

 private:
  void Prepare();

  Ptr<Material> m_decalMaterial;
  Ptr<Mesh> m_decalMesh;
  Ptr<Renderer> m_renderer;
};

}  // namespace brelm
