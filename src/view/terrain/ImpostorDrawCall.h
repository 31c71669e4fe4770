#pragma once
#include <array>
#include <optional>

#include "Ground.h"
#include "engine/math/Bounds.h"
#include "engine/math/Vector2.h"
#include "engine/scene/Component.h"
#include "schema/tables/models.h"

namespace engine {
class Material;
class Mesh;
class Texture;
}  // namespace engine

namespace brelm {

class ImpostorData;

/// All pictures of one sheet as one mesh, four corners for each. The shader places them: a corner holds its offset from
/// the foot, and as texture coordinates its corner of the frame (0), the heading and the clip (1), the foot's x and y
/// (2), and its z and the start of the clip (3).
///
/// A slot that is given up lies far away until it is used again; the mesh closes its gaps only when they are many.
class ImpostorDrawCall : public Component {
 public:
  /// On an object of its own. None without the shader or the sheet.
  static Ptr<ImpostorDrawCall> CreateDrawCall(const Ptr<brelm_resource::ResImpostor>& row);
  void Init(const Ptr<brelm_resource::ResImpostor>& row, const Ptr<Material>& material, const Ptr<Texture>& sheet);
  int ID() const { return m_cfg->ID; }

  void AddImpostor(const Ptr<ImpostorData>& item);
  void RemoveImpostor(const Ptr<ImpostorData>& item);
  void UpdateImpostor(const Ptr<ImpostorData>& item);
  /// Once in a frame, with the actors' clock: brings all changes into the mesh.
  void UpdateByTime(float time);
  void SetViewCutDisCof(float coefficient);
  void RevertViewCutDisCof() { SetViewCutDisCof(m_viewCutDisCof); }

  void onDestroy() override;

 private:
  bool Holds(const Ptr<ImpostorData>& item) const;
  /// Closes the gaps, if that is due.
  void CheckRebuildDrawCall();
  void CheckUpdateDrawCall();
  void RefreshImpostorVertex(int slot);
  void Upload();
  void RecalculateMeshBundle();

  Ptr<brelm_resource::ResImpostor> m_cfg;
  Ptr<Mesh> m_mesh;
  Ptr<Material> m_mat;
  /// By slot; none in a free one.
  List<Ptr<ImpostorData>> m_impostors;
  List<int> m_unusedImpostorID;
  OrderedSet<int> m_changedSlots;
  bool m_needRebuild = false, m_needUpdate = false;
  std::vector<Vector3> m_vertexs;
  std::array<std::vector<Vector2>, 4> m_paramters;
  /// Round all places where a picture ever stood.
  std::optional<Bounds> m_feet;
  float m_maxScale = 0, m_viewCutDisCof = 0;
};

}  // namespace brelm
