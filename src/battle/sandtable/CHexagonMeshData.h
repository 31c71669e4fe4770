#pragma once
#include <vector>

#include "Ground.h"
#include "engine/base/Ptr.h"
#include "engine/math/Vector3.h"

namespace engine {
class Material;
class Mesh;
class Transform;
}  // namespace engine

namespace brelm {

/// One layer of the sand table's grid: lists to write to, and the mesh that shows them.
struct CHexagonMeshData {
  CHexagonMeshData();

  int Count() const { return static_cast<int>(m_MeshVerticles.size()); }
  /// The indexes count from `base`.
  void AddTriangles(int base, std::initializer_list<int> indexes);
  /// Hands the lists to the mesh.
  void RecalculateNormals(bool setUV);
  /// The object shows the mesh from now on, with a material of its own.
  void Bind(const Ptr<Transform>& target);
  void Clear();
  void Release();

  Ptr<Mesh> m_Mesh;
  std::vector<Vector3> m_MeshVerticles;
  std::vector<int> m_MeshTriangles;
  std::vector<Vector2> m_MeshUVs;
  Ptr<Material> m_MeshMaterial;
};

}  // namespace brelm
