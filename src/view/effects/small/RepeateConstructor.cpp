#include "view/effects/small/RepeateConstructor.h"

#include "core/tools/BrelmTools/Scene.h"
#include "engine/render/shapes/Mesh.h"
#include "engine/render/shapes/MeshRenderer.h"
#include "engine/scene/Transform.h"

namespace brelm {

void RepeateConstructor::onWake() {
  if (transform()->childCount() == 0) return;
  m_mesh = make<Mesh>();
  BrelmTools::GetOrAddComponent<MeshRenderer>(transform()->child(0)->object())->setMesh(m_mesh);
}

void RepeateConstructor::Init(const Ptr<Transform>& from, const Ptr<Transform>& to, const Vector3& fromOffset,
                              const Vector3& toOffset) {
  m_from = from;
  m_to = to;
  m_fromOffset = fromOffset;
  m_toOffset = toOffset;
  m_enable = true;
}

void RepeateConstructor::Release() {
  Init(nullptr, nullptr, {}, {});
  m_enable = false;
}

void RepeateConstructor::onLateFrame() {
  if (!m_enable || !m_from || !m_to) return;
  const Vector3 start = m_from->position() + m_fromOffset;
  m_maxWidth = Vector3::distance(start, m_to->position() + m_toOffset);
  transform()->setPosition(start);
  transform()->lookAt(m_to->position());
  if (!m_mesh) return;

  const float half = m_defaultWidth / 2, repeats = static_cast<float>(m_count);
  m_mesh->setVertices({{-half, 0, 0}, {half, 0, 0}, {-half, 0, m_maxWidth}, {half, 0, m_maxWidth}});
  m_mesh->setUv({{0, 0}, {1, 0}, {0, repeats}, {1, repeats}});
  m_mesh->setTriangles({0, 2, 1, 1, 2, 3});
}

}  // namespace brelm
