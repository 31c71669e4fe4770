#include "view/effects/SectorConstructor.h"

#include <vector>

#include "engine/render/shapes/Mesh.h"
#include "engine/render/shapes/MeshRenderer.h"
#include "engine/scene/SceneObject.h"

namespace brelm {

void SectorConstructor::onStart() {
  m_mesh = make<Mesh>();
  Ptr<MeshRenderer> renderer = object()->component<MeshRenderer>();
  if (!renderer) {
    renderer = object()->addComponent<MeshRenderer>();
    renderer->shadowMode = Renderer::ShadowMode::Off;
    renderer->allowsOcclusion = renderer->receivesShadows = false;
    renderer->usesLightProbes = renderer->usesReflectionProbes = false;
  }
  if (!renderer->sharedMesh()) renderer->setSharedMesh(m_mesh);
  BuildSegments();
}

void SectorConstructor::onLateFrame() {
  if (m_subSectorCnt != m_curSubSectorCnt) return BuildSegments();
  if (m_angle != m_curAngle || m_outerRadius != m_curOuterRadius || m_innerRadius != m_curInnerRadius) PlaceVertices();
}

// Each line from the centre has two corners, the inner one first.
void SectorConstructor::BuildSegments() {
  m_curSubSectorCnt = m_subSectorCnt;
  m_mesh->clear();
  PlaceVertices();
  if (m_subSectorCnt < 1) return;
  std::vector<Vector2> uvs;
  std::vector<int> indices;
  for (int line = 0; line <= m_subSectorCnt; ++line) {
    const float along = static_cast<float>(line) / static_cast<float>(m_subSectorCnt);
    uvs.insert(uvs.end(), {{along, 0}, {along, 1}});
    if (const int k = 2 * line; line < m_subSectorCnt)
      indices.insert(indices.end(), {k, k + 1, k + 3, k, k + 3, k + 2});
  }
  m_mesh->setUv(std::move(uvs));
  m_mesh->setTriangles(std::move(indices));
}

void SectorConstructor::PlaceVertices() {
  m_curAngle = m_angle;
  m_curOuterRadius = m_outerRadius;
  m_curInnerRadius = m_innerRadius;
  if (m_subSectorCnt < 1) return;
  std::vector<Vector3> vertices;
  for (int line = 0; line <= m_subSectorCnt; ++line) {
    const float along = static_cast<float>(line) / static_cast<float>(m_subSectorCnt);
    const Vector3 direction = Rotation::angleAxis(m_angle * (along - 0.5f), Vector3::up) * Vector3::forward;
    vertices.insert(vertices.end(), {direction * m_innerRadius, direction * m_outerRadius});
  }
  m_mesh->setVertices(std::move(vertices));
  m_mesh->updateBounds();
}

}  // namespace brelm
