#include "actors/presentation/GuideRibbon.h"

#include "core/settings/Constants.h"
#include "core/settings/ConstantsData.h"
#include "core/settings/LayerConstants.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/render/shapes/Mesh.h"
#include "engine/render/shapes/MeshRenderer.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "map/MapDatas.h"
#include "resources/ResourceMgr.h"

namespace brelm {

namespace {

constexpr int kRibbonWidthID = 901207;
constexpr Vector3 kRibbonLift{0, 0.2f, 0};
/// Ways from that length on get a point every so many metres, while more than the last length is left behind it.
constexpr float kLongWay = 30, kPieceLength = 10, kShortestLastPiece = 15;

float ribbonWidth() { return std::max(ConstantsData::GetValue(kRibbonWidthID), 1.f) * Constants::VALUE_RATIO; }

Vector3 halfWidthOf(const GuideRibbon::Segment& segment) {
  return Vector3(segment.m_dir.z, 0, -segment.m_dir.x).normalized() * (ribbonWidth() / 2);
}

}  // namespace

void GuideRibbon::Load() {
  if (m_object) return;
  ResourceMgr::CreateInstanceAsync(
      RessType::RT_SkillItem, "fx_xunlujiantou_01",
      [this](const Ptr<SceneObject>& object, const Ptr<Object>&) { OnLoaded(object); }, RessStorgeType::RST_Never,
      JobPriority::Normal, [](const std::string& error) { Log::error("load fx_xunlujiantou_01 failed : " + error); });
}

void GuideRibbon::OnLoaded(const Ptr<SceneObject>& object) {
  if (m_object) return ResourceMgr::DestroyInstance(object);
  m_object = object;
  if (!m_mesh) m_mesh = make<Mesh>();
  BrelmTools::SetLayer(object, LayerConstants::Player(), /*setChildren=*/true);
  const Ptr<Transform>& node = object->transform();
  BrelmTools::GetOrAddComponent<MeshRenderer>(node->childCount() > 0 ? node->child(0)->object() : object)
      ->setSharedMesh(m_mesh);
  node->setPosition(Vector3::zero);
  Show(false);
}

void GuideRibbon::Show(bool show) const { BrelmTools::SetActive(m_object, show); }

List<GuideRibbon::Segment> GuideRibbon::SegmentsOf(const List<Vector3>& path) {
  List<Segment> segments;
  for (int i = 1; i < path.count(); ++i) {
    const Vector3 start = path[i - 1] + kRibbonLift, end = path[i] + kRibbonLift;
    Vector3 from = start;
    const auto goTo = [&](const Vector3& to) {
      segments.add({from, to, (to - from).normalized(), (to - from).length()});
      from = to;
    };
    const float length = (end - start).length();
    for (float done = kPieceLength; length >= kLongWay && length - done > kShortestLastPiece; done += kPieceLength) {
      Vector3 point = start + (end - start) * (done / length) - kRibbonLift;
      point.y = MapDatas::GetMapHeight(VInt3(point)).scalar();
      goTo(point + kRibbonLift);
    }
    goTo(end);
  }
  return segments;
}

void GuideRibbon::Generate(const List<Vector3>& path) {
  m_segments = SegmentsOf(path);
  m_vertices.clear();
  m_uvs.clear();
  std::vector<int> triangles;
  float along = 0;
  for (const Segment& segment : m_segments) {
    for (const int corner : {0, 1, 2, 0, 2, 3}) triangles.push_back(static_cast<int>(m_vertices.size()) + corner);
    const Vector3 half = halfWidthOf(segment);
    m_vertices.insert(m_vertices.end(),
                      {segment.m_pos + half, segment.m_pos - half, segment.m_nextPos - half, segment.m_nextPos + half});
    const float from = along / ribbonWidth(), to = (along += segment.m_lenToNextPos) / ribbonWidth();
    m_uvs.insert(m_uvs.end(), {{1, from}, {0, from}, {0, to}, {1, to}});
  }
  m_mesh->clear();
  m_mesh->setVertices(m_vertices);
  m_mesh->setUv(m_uvs);
  m_mesh->setTriangles(triangles);
}

void GuideRibbon::EatUpTo(const Vector3& position) {
  const auto ahead = [&](const Segment& segment) { return Vector3::dot(segment.m_nextPos - position, segment.m_dir); };
  const auto present = std::ranges::find_if(m_segments, [&](const Segment& segment) { return ahead(segment) >= 0; });
  if (present == m_segments.end()) return;
  const size_t first = 4 * static_cast<size_t>(present - m_segments.begin());
  for (size_t behind = 0; behind < first; behind += 4) {
    m_vertices[behind] = m_vertices[behind + 3];
    m_vertices[behind + 1] = m_vertices[behind + 2];
  }
  const Vector3 start = present->m_nextPos - present->m_dir * ahead(*present);
  m_vertices[first] = start + halfWidthOf(*present);
  m_vertices[first + 1] = start - halfWidthOf(*present);
  m_uvs[first].y = m_uvs[first + 1].y = m_uvs[first + 2].y - ahead(*present) / ribbonWidth();
  m_mesh->setVertices(m_vertices);
  m_mesh->setUv(m_uvs);
}

}  // namespace brelm
