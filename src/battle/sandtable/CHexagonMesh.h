#pragma once
#include "battle/sandtable/CHexagonMeshData.h"
#include "battle/sandtable/EnumHexagonState.h"
#include "engine/base/Containers.h"

namespace brelm {

struct ScenarioHexagonInfo;

/// How the corners of a ring look in one state: `u` chooses a band of the ring's texture.
struct CVerticeData {
  constexpr CVerticeData(float u) : m_inUv(u + 0.01f, 0), m_outUv(u + 0.01f, 1) {}
  /// Inner corners have even numbers.
  const Vector2& UvOf(int vertex) const { return vertex % 2 ? m_outUv : m_inUv; }

  float m_y = 0;
  Vector2 m_inUv, m_outUv;
};

/// A cell, or a piece of a stage's outline, and its corners in the mesh of rings.
struct CHexgonCellData : Object {
  int x = 0, z = 0;
  EnumHexagonState BaseState = EnumHexagonState::EHS_Null;
  List<int> m_verticesIndex;
};

/// The cells of one country as five meshes: a ring around every cell with an outline around every stage, and four
/// layers of filled hexagons. The rings are built once; a change of state rewrites their texture coordinates and, with
/// the next `Refresh`, the filled layers.
///
/// Hexagons have the radius 1 and a flat top. They stand in columns along x, odd ones half a row further along z.
class CHexagonMesh : public Object {
 public:
  using Cells = List<Ptr<ScenarioHexagonInfo>>;
  static constexpr int M_VERTICE_COUNT = 6;

  CHexagonMesh(int countryID, const Cells& cells);

  /// The objects that show the meshes.
  void Bind(const Ptr<Transform>& hollow, const Ptr<Transform>& fill, const Ptr<Transform>& lock,
            const Ptr<Transform>& color, const Ptr<Transform>& unpassed);

  /// None where there is no cell.
  Ptr<CHexgonCellData> GetHexagonState(int x, int z) const;
  Ptr<CHexgonCellData> SetHexagonState(int x, int z, EnumHexagonState state);
  /// Also those of the stages.
  void RefreshCellState(const Cells& cells);
  void SetStageState(int stageID, bool open);
  /// Shows what has changed since the last time.
  void Refresh();

  /// Bands of the rings' texture below the offset are not drawn.
  void SetClipOffset(float offset);
  void UpdateGridAlpha(float alpha);

  void OnExit() { Clear(); }
  void Clear();

  static Vector3 CenterOf(int x, int z);

  int nCountryID;
  float m_outRadius = 1.1f, m_inRadius = 0.9f;

 private:
  struct Edges;

  void AddHexagon(const ScenarioHexagonInfo& info, Edges& edges);
  void AddOutlines(Edges& edges);
  void AddRingCorners(std::vector<Vector3>& vertices, const Vector3& center, int corner) const;
  void SetStageStates(const Cells& cells);
  void SetCellState(CHexgonCellData& cell, EnumHexagonState state);
  void AddMistHexagon(const CHexgonCellData& cell);

  OrderedMap<int, Ptr<CHexgonCellData>> m_hexgonCellDic;
  /// By stage. Where two stages meet, each has a record of its own for the same corners.
  OrderedMap<int, List<Ptr<CHexgonCellData>>> m_divideLineDic;
  CHexagonMeshData m_hollowMeshData, m_fillMeshData, m_colorMeshData, m_unPassMeshData, m_lockMeshData;
  bool m_isDirty = true;
};

}  // namespace brelm
