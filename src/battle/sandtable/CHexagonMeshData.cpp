/*
 * Collects one layer's corners, triangles and texture coordinates in lists, which reach the mesh
 * only through `RecalculateNormals`. `Clear` empties lists and mesh for another build; `Release`
 * also lets go of the mesh, after which `RecalculateNormals` does nothing.
 */
#include "battle/sandtable/CHexagonMeshData.h"

#include "engine/render/shapes/Mesh.h"
#include "engine/render/shapes/MeshRenderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"

namespace brelm {

CHexagonMeshData::CHexagonMeshData() : m_Mesh(make<Mesh>()) {}

void CHexagonMeshData::AddTriangles(int base, std::initializer_list<int> indexes) {
  // With base 12, the indexes 0, 1, 2 become 12, 13, 14.
  for (const int index : indexes) m_MeshTriangles.push_back(base + index);
}

void CHexagonMeshData::RecalculateNormals(bool setUV) {
  if (!m_Mesh) return;
  // Emptied first, so that no old triangle refers to a vertex the new list lacks.
  m_Mesh->clear();
  m_Mesh->setVertices(m_MeshVerticles);
  m_Mesh->setTriangles(m_MeshTriangles);
  if (setUV) m_Mesh->setUv(m_MeshUVs);
  m_Mesh->updateNormals();
}

void CHexagonMeshData::Bind(const Ptr<Transform>& target) {
  const Ptr<MeshRenderer> renderer = target ? target->object()->component<MeshRenderer>() : nullptr;
  if (!renderer) return;
  renderer->setMesh(m_Mesh);
  m_MeshMaterial = renderer->material();
}

void CHexagonMeshData::Clear() {
  if (m_Mesh) m_Mesh->clear();
  m_MeshVerticles.clear();
  m_MeshTriangles.clear();
  m_MeshUVs.clear();
}

void CHexagonMeshData::Release() {
  Clear();
  m_Mesh = nullptr;
  m_MeshMaterial = nullptr;
}

}  // namespace brelm
