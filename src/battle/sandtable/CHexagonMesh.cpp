/*
 * Builds a hexagon map as five mesh layers and restyles it when cells or stages change state. The
 * constructor lays out the hollow layer once: a ring for each cell, then strips along the edges
 * that lie on the rim or between stages, found through a table of edges that lasts only while
 * building. Cells and strips keep the indexes of their vertices, so a new state rewrites heights
 * and texture coordinates in place and marks the mesh dirty. Refresh then empties the other four
 * layers and fills them anew from the states of the cells.
 */
#include "battle/sandtable/CHexagonMesh.h"

#include "battle/sandtable/CreateHexgonMeshSys.h"
#include "battle/sandtable/ScenarioHexagonInfo.h"
#include "engine/base/Log.h"
#include "engine/render/surfaces/Material.h"
#include "engine/scene/Transform.h"

namespace brelm {

namespace {

constexpr float kSin60 = CreateHexgonMeshSys::m_sin60;
// Corner 0 points along x and the rest follow towards z, at distance 1 from the centre. Edge i
// runs from corner i to corner i + 1.
constexpr Vector3 kHexagonCorners[] = {{1, 0, 0},  {0.5f, 0, kSin60},   {-0.5f, 0, kSin60},
                                       {-1, 0, 0}, {-0.5f, 0, -kSin60}, {0.5f, 0, -kSin60}};
// The corners fitted into the unit square, u being (x + 1) / 2: x = -0.5 gives 0.25.
constexpr Vector2 kLockMeshUV[] = {{1, 0.5f}, {0.75f, 1}, {0.25f, 1}, {0, 0.5f}, {0.25f, 0}, {0.75f, 0}};

Vector3 hexagonCorner(const Vector3& center, int corner, float radius = 1) {
  // The remainder lets callers count past the last corner, as i + 1 and m_edgeIndex + 4 do.
  return center + kHexagonCorners[corner % CHexagonMesh::M_VERTICE_COUNT] * radius;
}

const CVerticeData& lookOf(EnumHexagonState state) { return CreateHexgonMeshSys::GetVerticeDataByState(state); }

/// An edge, by its two ends in either order.
struct CLineID {
  // The height is left out, so cells of different heights still meet at one edge. Corner 1 of cell
  // (0, 0) and corner 3 of cell (1, 0) both lie at x 0.5, z 0.866 and give 500087.
  static int PointKey(const Vector3& point) { return truncateTo<int>(point.x * 1000000 + point.z * 100 + 0.5f); }

  bool operator==(const CLineID& other) const {
    return std::minmax(m_point1, m_point2) == std::minmax(other.m_point1, other.m_point2);
  }
  struct Hash {
    size_t operator()(const CLineID& id) const {
      // A sum is the same in either order, as equality demands; unsigned numbers let it wrap
      // around without harm.
      return static_cast<uint32_t>(id.m_point1) + static_cast<uint32_t>(id.m_point2);
    }
  };

  int m_point1, m_point2;
};

/// What the cells on both sides of an edge have told of it.
struct CLineData {
  // An edge needs a strip if two stages meet there or if just one cell has it, which makes it the
  // rim.
  bool CheckIsDivideLine() const { return m_belongStageLs.count() > 1 || m_belongHexgonNum == 1; }

  OrderedSet<int> m_belongStageLs;
  std::vector<Vector3> m_vertices;
  int m_belongHexgonNum = 0;
  /// Of the first cell: which of its edges this is, and the centre of the cell beyond.
  int m_edgeIndex = 0;
  Vector3 m_across;
};

/// Between the inner and outer corners at `offset` and the next two.
void addRingSegment(CHexagonMeshData& mesh, int base, int offset) {
  // Even places are inner corners and odd ones outer. The remainder closes the ring: offset 10
  // uses 10, 11, 0 and 1.
  const auto at = [offset](int i) { return (offset + i) % 12; };
  mesh.AddTriangles(base, {at(0), at(2), at(1), at(1), at(2), at(3)});
}

void addTexturedHexagon(CHexagonMeshData& mesh, const Vector3& center) {
  // Three outer triangles and one in the middle. This comes before the vertices are added, while
  // Count() is still the index of the first of them.
  mesh.AddTriangles(mesh.Count(), {0, 2, 1, 2, 4, 3, 4, 0, 5, 0, 4, 2});
  for (int i = 0; i < CHexagonMesh::M_VERTICE_COUNT; ++i) {
    mesh.m_MeshVerticles.push_back(hexagonCorner(center, i));
    mesh.m_MeshUVs.push_back(kLockMeshUV[i]);
  }
}

/// It has each corner twice, as a ring does.
void addPlainHexagon(CHexagonMeshData& mesh, const Vector3& center) {
  // The same four triangles with doubled indexes, so the second copy of each corner is in none of
  // them. No texture coordinates are added.
  mesh.AddTriangles(mesh.Count(), {0, 4, 2, 4, 8, 6, 8, 0, 10, 0, 8, 4});
  for (int i = 0; i < 2 * CHexagonMesh::M_VERTICE_COUNT; ++i)
    mesh.m_MeshVerticles.push_back(hexagonCorner(center, i / 2));
}

}  // namespace

struct CHexagonMesh::Edges : OrderedMap<CLineID, CLineData, CLineID::Hash> {};

// ---- Building

CHexagonMesh::CHexagonMesh(int countryID, const Cells& cells) : nCountryID(countryID) {
  Edges edges;
  // All cells must be entered before the outlines, since an edge knows its stages and whether it
  // is on the rim only after the last one.
  for (const auto& info : cells) AddHexagon(*info, edges);
  AddOutlines(edges);
  SetStageStates(cells);
  Refresh();
}

Vector3 CHexagonMesh::CenterOf(int x, int z) {
  // Odd columns are shifted by half a row: cell (1, 2) lies at x 1.5 and z 2.5 * sqrt(3), about
  // 4.33.
  return {1.5f * static_cast<float>(x), 0, CreateHexgonMeshSys::m_sqrt3 * (static_cast<float>(z) + (x & 1 ? 0.5f : 0))};
}

// Inner before outer is the order that addRingSegment counts on.
void CHexagonMesh::AddRingCorners(std::vector<Vector3>& vertices, const Vector3& center, int corner) const {
  vertices.push_back(hexagonCorner(center, corner, m_inRadius));
  vertices.push_back(hexagonCorner(center, corner, m_outRadius));
}

void CHexagonMesh::AddHexagon(const ScenarioHexagonInfo& info, Edges& edges) {
  const auto cell = make<CHexgonCellData>();
  cell->x = info.x;
  cell->z = info.y;
  cell->BaseState = static_cast<EnumHexagonState>(info.state);
  m_hexgonCellDic[CreateHexgonMeshSys::MakeHexgonID(info.x, info.y)] = cell;

  const CVerticeData& look = lookOf(cell->BaseState);
  const Vector3 center = CenterOf(info.x, info.y) + Vector3::up * look.m_y;
  const auto neighbours = CreateHexgonMeshSys::GetAdjacentCell(info.x, info.y);
  const int base = m_hollowMeshData.Count();
  for (int i = 0; i < M_VERTICE_COUNT; ++i) {
    AddRingCorners(m_hollowMeshData.m_MeshVerticles, center, i);
    for (const int vertex : {base + 2 * i, base + 2 * i + 1}) {
      m_hollowMeshData.m_MeshUVs.push_back(look.UvOf(vertex));
      cell->m_verticesIndex.add(vertex);
    }
    addRingSegment(m_hollowMeshData, base, 2 * i);

    CLineData& edge =
        edges[{CLineID::PointKey(hexagonCorner(center, i)), CLineID::PointKey(hexagonCorner(center, i + 1))}];
    if (edge.m_belongHexgonNum++ == 0) {
      // Edges count against the clock from the upper right, neighbours with it from the upper left.
      const auto across = neighbours[(8 - i) % M_VERTICE_COUNT];
      // Edge 0 takes neighbour 2, edge 2 neighbour 0 and edge 3 neighbour 5; starting from 8 keeps
      // the index from going below zero.
      edge.m_edgeIndex = i;
      edge.m_across = CenterOf(across.x, across.y);
    }
    edge.m_belongStageLs.add(info.stageID);
    for (const int corner : {i, i + 1}) AddRingCorners(edge.m_vertices, center, corner);
  }
}

void CHexagonMesh::AddOutlines(Edges& edges) {
  const CVerticeData& look = lookOf(EnumHexagonState::EHS_LockDivideLine);
  for (auto& [id, edge] : edges) {
    if (!edge.CheckIsDivideLine()) continue;
    // The rim of the map gets both halves, like an edge between two cells.
    if (edge.m_belongHexgonNum == 1) {
      // The cell beyond sees edge i as its own edge i + 3, so corners i + 3 and i + 4 are the same
      // two ends. This brings the strip to eight vertices, four for each half.
      for (const int corner : {3, 4}) AddRingCorners(edge.m_vertices, edge.m_across, edge.m_edgeIndex + corner);
    }
    const int base = m_hollowMeshData.Count();
    CHexgonCellData piece;
    piece.BaseState = EnumHexagonState::EHS_LockDivideLine;
    for (const Vector3& vertex : edge.m_vertices) {
      piece.m_verticesIndex.add(m_hollowMeshData.Count());
      // Index and texture coordinate are taken before the vertex is added, while Count() is still
      // its index.
      m_hollowMeshData.m_MeshUVs.push_back(look.UvOf(m_hollowMeshData.Count()));
      m_hollowMeshData.m_MeshVerticles.emplace_back(vertex.x, std::max(vertex.y, look.m_y), vertex.z);
    }
    for (const int half : {base, base + 4}) addRingSegment(m_hollowMeshData, half, 0);
    // Each stage gets a copy with a state of its own, but the copies of a shared edge point at the
    // same vertices, so the last one to change decides how it looks.
    for (const int stage : edge.m_belongStageLs) m_divideLineDic[stage].add(make<CHexgonCellData>(piece));
  }
}

void CHexagonMesh::Bind(const Ptr<Transform>& hollow, const Ptr<Transform>& fill, const Ptr<Transform>& lock,
                        const Ptr<Transform>& color, const Ptr<Transform>& unpassed) {
  if (!hollow || !fill || !lock || !color || !unpassed)
    Log::error("Error: hollowMesh or fillMesh or borderExpandMesh or lockMeshgb is null!");
  m_fillMeshData.Bind(fill);
  m_unPassMeshData.Bind(unpassed);
  m_colorMeshData.Bind(color);
  m_hollowMeshData.Bind(hollow);
  m_lockMeshData.Bind(lock);
  // Refresh does nothing on a clean mesh, so this makes it go through the layers again for the new
  // transforms.
  m_isDirty = true;
  Refresh();
}

void CHexagonMesh::Clear() {
  m_hexgonCellDic.clear();
  // The strips hold indexes into the hollow layer and must go together with it.
  m_divideLineDic.clear();
  for (auto* layer : {&m_hollowMeshData, &m_fillMeshData, &m_colorMeshData, &m_unPassMeshData, &m_lockMeshData})
    layer->Release();
}

// ---- States

Ptr<CHexgonCellData> CHexagonMesh::GetHexagonState(int x, int z) const {
  return m_hexgonCellDic.valueOr(CreateHexgonMeshSys::MakeHexgonID(x, z), nullptr);
}

// Only the hollow ring changes at once; the other layers follow at the next Refresh. A place
// without a cell gives null.
Ptr<CHexgonCellData> CHexagonMesh::SetHexagonState(int x, int z, EnumHexagonState state) {
  const auto cell = GetHexagonState(x, z);
  if (cell) SetCellState(*cell, state);
  return cell;
}

void CHexagonMesh::RefreshCellState(const Cells& cells) {
  for (const auto& info : cells) SetHexagonState(info->x, info->y, static_cast<EnumHexagonState>(info->state));
  SetStageStates(cells);
  Refresh();
}

/// The first cell of a stage speaks for it. All are closed first, so that an open one wins the edges that it shares.
void CHexagonMesh::SetStageStates(const Cells& cells) {
  OrderedMap<int, bool> stages;
  for (const auto& info : cells) stages.add(info->stageID, info->stageOpen);
  for (const auto& [stage, isOpen] : stages) SetStageState(stage, false);
  for (const auto& [stage, isOpen] : stages) SetStageState(stage, isOpen);
}

void CHexagonMesh::SetStageState(int stageID, bool open) {
  for (const auto& piece : m_divideLineDic.valueOr(stageID, {}))
    SetCellState(*piece, open ? EnumHexagonState::EHS_UnlockDivideLine : EnumHexagonState::EHS_LockDivideLine);
}

void CHexagonMesh::SetCellState(CHexgonCellData& cell, EnumHexagonState state) {
  // An unchanged state leaves the vertices alone and does not make the mesh dirty.
  if (std::exchange(cell.BaseState, state) == state) return;
  const CVerticeData& look = lookOf(state);
  for (const int vertex : cell.m_verticesIndex) {
    m_hollowMeshData.m_MeshVerticles[vertex].y = look.m_y;
    m_hollowMeshData.m_MeshUVs[vertex] = look.UvOf(vertex);
  }
  m_isDirty = true;
}

void CHexagonMesh::Refresh() {
  if (!std::exchange(m_isDirty, false)) return;
  m_hollowMeshData.RecalculateNormals(true);
  const auto filled = {&m_fillMeshData, &m_unPassMeshData, &m_colorMeshData, &m_lockMeshData};
  for (auto* layer : filled) layer->Clear();
  for (const auto& [id, cell] : m_hexgonCellDic) AddMistHexagon(*cell);
  // The fill layer alone passes false; it is also the only one whose hexagons bring no texture
  // coordinates.
  for (auto* layer : filled) layer->RecalculateNormals(layer != &m_fillMeshData);
}

void CHexagonMesh::AddMistHexagon(const CHexgonCellData& cell) {
  using enum EnumHexagonState;
  const EnumHexagonState state = cell.BaseState;
  const Vector3 center = CenterOf(cell.x, cell.z) + Vector3::up * lookOf(state).m_y;
  if (state == EHS_Passed || state == EHS_Select) addPlainHexagon(m_fillMeshData, center);
  // This goes by the order of the enum: a state put between these two would get the colour layer
  // as well. EHS_LockAdjacent is drawn in both this layer and the lock layer.
  if (state >= EHS_Lock && state <= EHS_LockAdjacent) addTexturedHexagon(m_colorMeshData, center);
  if (state == EHS_UnPass) addTexturedHexagon(m_unPassMeshData, center);
  if (state == EHS_LockAdjacent) addTexturedHexagon(m_lockMeshData, center);
}

// ---- Materials

void CHexagonMesh::SetClipOffset(float offset) {
  if (const auto& material = m_hollowMeshData.m_MeshMaterial) material->setFloat("_ClipOffset", offset);
}

void CHexagonMesh::UpdateGridAlpha(float alpha) {
  if (!m_unPassMeshData.m_MeshMaterial) return;
  for (const auto& material : {m_unPassMeshData.m_MeshMaterial, m_lockMeshData.m_MeshMaterial}) {
    if (material) material->setFloat("_Alpha", alpha);
  }
}

}  // namespace brelm
