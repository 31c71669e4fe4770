#include "view/lighting/PrefabLightmapMono.h"

#include "engine/render/shapes/Renderer.h"
#include "engine/render/surfaces/Material.h"
#include "engine/scene/SceneObject.h"

namespace brelm {

void PrefabLightmapMono::ApplyLightData() {
  if (m_isApplyData || m_lightIndex.empty() || m_lightScale.empty()) return;
  m_isApplyData = true;
  for (int i = 0; i < std::min({m_render.count(), m_lightIndex.count(), m_lightScale.count()}); ++i) {
    if (!m_render[i]) continue;
    m_render[i]->lightMapIndex = m_lightIndex[i];
    if (m_ApplyScaleOffset) m_render[i]->lightMapPlace = m_lightScale[i];
  }
}

void PrefabLightmapMono::ApplyBySceneID(int sceneId) {
  const int record = m_sceneIdList.indexOf(sceneId);
  if (record < 0) return;
  m_lightIndex = m_lightScaleList[record].lightmapIndex;
  m_lightScale = m_lightScaleList[record].lightmapOffsetScale;
  ApplyLightData();
}

void PrefabLightmapMono::StoreLightMapInfo(const Ptr<SceneObject>& litCopy, int sceneId, bool applyScaleOffset) {
  if (!litCopy) return;
  const bool isSameOrder = m_render.empty();
  if (isSameOrder) m_render = object()->componentsInChildren<Renderer>();
  if (m_render.empty() || m_sceneIdList.contains(sceneId)) return;

  RendererInfo record{List<int>(m_render.size()), List<Vector4>(m_render.size())};
  const List<Ptr<Renderer>> lit = litCopy->componentsInChildren<Renderer>();
  for (int i = 0; i < lit.count(); ++i) {
    const int own = isSameOrder ? i : IndexOfRender(*lit[i]);
    if (own < 0 || own >= m_render.count()) continue;
    record.lightmapIndex[own] = lit[i]->lightMapIndex;
    record.lightmapOffsetScale[own] = lit[i]->lightMapPlace;
  }
  m_sceneIdList.add(sceneId);
  m_lightScaleList.add(std::move(record));
  m_ApplyScaleOffset = applyScaleOffset;
}

int PrefabLightmapMono::IndexOfRender(const Renderer& renderer) const {
  for (int i = 0; i < m_render.count(); ++i) {
    const Renderer* own = m_render[i].get();
    if (own && typeid(*own) == typeid(renderer) && own->sharedMaterial() == renderer.sharedMaterial()) return i;
  }
  return -1;
}

}  // namespace brelm
