#pragma once
#include <optional>

#include "engine/base/Containers.h"
#include "engine/math/Bounds.h"
#include "engine/math/Matrix4.h"
#include "engine/math/Vector4.h"
#include "engine/scene/Component.h"

namespace engine {

class Material;
class Mesh;
class PropertyBlock;

/// Makes its object visible. Cameras draw it while it is enabled on an active object: each submesh of its mesh with the
/// material of the same index, the last submesh once more for each material that is left over.
///
/// Materials come in two kinds. The shared ones belong to everybody who uses them. The first access to the renderer's
/// own materials copies the shared ones; from then on the renderer is drawn with the copies.
class Renderer : public Component {
 public:
  enum class ShadowMode { Off, On, TwoSided, ShadowsOnly };

  // ---- Materials

  const List<Ptr<Material>>& sharedMaterials() const noexcept { return materials_; }
  void setSharedMaterials(const List<Ptr<Material>>& materials);
  /// The first one, or none.
  Ptr<Material> sharedMaterial() const { return materials_.empty() ? Ptr<Material>() : materials_[0]; }
  void setSharedMaterial(const Ptr<Material>& material);
  /// The renderer's own ones.
  const List<Ptr<Material>>& materials();
  /// These are the renderer's own from now on; no copies are made of them.
  void setMaterials(const List<Ptr<Material>>& materials);
  Ptr<Material> material();
  void setMaterial(const Ptr<Material>& material);

  /// The values in force for this renderer alone, or none. `setPropertyBlock` keeps a copy.
  const Ptr<PropertyBlock>& propertyBlock() const noexcept { return block_; }
  void setPropertyBlock(const Ptr<PropertyBlock>& block);

  // ---- How it is drawn

  /// Within one queue the lower numbers are drawn first.
  int sortingOrder = 0;
  ShadowMode shadowMode = ShadowMode::On;
  bool receivesShadows = true;
  bool usesLightProbes = true;
  bool usesReflectionProbes = true;
  bool allowsOcclusion = true;
  /// Which light map of the scene it reads, -1 for none, and the part of it as scale (x, y) and offset (z, w).
  int lightMapIndex = -1;
  Vector4 lightMapPlace{1, 1, 0, 0};
  /// Nothing outside this box in the world is drawn: a scissor for cameras that look at it straight on.
  std::optional<Bounds> clip;

  /// What is drawn; none draws nothing.
  virtual Ptr<Mesh> drawnMesh() const { return nullptr; }
  /// From the mesh to the world.
  virtual Matrix4 placement() const;
  /// The box in the world that holds what is drawn, also while the renderer is switched off.
  virtual Bounds bounds() const;

  // ---- Seen by a camera. Nothing is computed: tests say so, and without their word everything is seen.

  /// Whether cameras have it in sight. Also false while it is switched off.
  bool isSeen() const { return inSight_ && isActive(); }
  void setSeen(bool seen) noexcept { inSight_ = seen; }
  /// For every renderer there is, and for new ones.
  static void setAllSeen(bool seen);

  /// Enabled ones on active objects, in the order in which they were switched on.
  static List<Ptr<Renderer>> all();

  /// Renderers are told apart, and drawn when nothing else decides, by when they were made.
  uint64_t creation() const noexcept { return creation_; }

  // A class that overrides one of these calls it as well.
  Renderer();
  void onEnable() override;
  void onDisable() override;

 private:
  friend class LodGroup;
  friend class RenderStep;
  List<Ptr<Material>> materials_;
  Ptr<PropertyBlock> block_;
  uint64_t creation_;
  bool ownsMaterials_ = false;
  bool inSight_;
  /// The camera pass in which a level of detail leaves it out.
  uint32_t hiddenIn_ = 0;
};

}  // namespace engine
