#pragma once
#include <array>

#include "battle/InstanceSlot.h"
#include "battle/sandtable/EnumHexagonState.h"
#include "core/systems/TCoreSystem.h"
#include "engine/math/Vector3.h"

namespace brelm {

class CHexagonMesh;
struct CHexgonCellData;
struct CVerticeData;

/// The hexagons of the sand table: the mesh of the country that is shown, the ways between cells and places, and the
/// selected cell. Without a mesh nothing here has any effect.
///
/// The mesh outlasts a visit, and shows once the four materials of its country have come.
class CreateHexgonMeshSys : public TCoreSystem<CreateHexgonMeshSys> {
 public:
  struct State {
    /// The radius of a cell on the table: the scale of the object that shows the rings.
    float m_hexagon_side = 0.04f;
  };
  static State& Shared() { return processState<State>(); }

  struct Cell {
    int x, y;
  };
  static constexpr float m_sqrt3 = 1.7320508f, m_sin60 = 0.8660254f;

  // ---- Geometry. Positions on the table run along the columns first, then along the rows.
  static int MakeHexgonID(int x, int z) { return static_cast<int>(z + int64_t{x} * 100000); }
  static Vector2 GridToPosition(int x, int y);
  static Vector2 PositionToGrid(const Vector2& position);
  /// On the surface of the table; (1, 1, 1) while there is none.
  Vector3 GridToWorldPosition(int x, int y) const;
  /// With the clock, from the upper left.
  static std::array<Cell, 6> GetAdjacentCell(int x, int y);
  /// A number that is no state looks like `EHS_Null`.
  static const CVerticeData& GetVerticeDataByState(EnumHexagonState state);

  // ---- The country
  void OnEnter(int nCountry, const Ptr<Transform>& hexgonMeshRoot);
  void OnExit() {}
  void PassCell(int x, int y);
  void UnlockCell(int x, int y, int cellState, bool isMainLevel);
  void OnlyShowStage() { SetClipOffset(0.375f); }
  void ShowAllCell() { SetClipOffset(0); }
  void UpdateGridAlpha(float alpha);
  const Ptr<CHexagonMesh>& m_storySHU() const { return m_mesh; }

  // ---- The selection. Points are rounded to cells.
  bool CheckCanClick(const Vector2& point) const { return CellAt(point) != nullptr; }
  /// If the scripts allow it. `bMove` brings the cell into the middle of the view.
  void ClickHexagon(const Vector2& point, bool bMove);
  void UnClickHexagon();

  void Init() override;
  void Release() override;

 private:
  Ptr<CHexgonCellData> CellAt(const Vector2& point) const;
  void RequestMaterial(int index);
  void BindMeshes();
  void SetClipOffset(float offset);
  void HideAdjacent(int index);
  void ExitScene();

  Ptr<CHexagonMesh> m_mesh;
  Ptr<Transform> m_hexgonMeshRoot;
  /// The objects that bring the materials.
  std::array<InstanceSlot, 4> m_meshRenderObj;
  int m_loadedCount = 0;
  /// What the view has asked for, perhaps before the materials came.
  float m_clipOffset = 0, m_gridAlpha = 0;

  Ptr<CHexgonCellData> m_selectHexgonCell;
  /// Those of its neighbours that are locked.
  std::array<Ptr<CHexgonCellData>, 6> m_selectAdjacentCell;
};

}  // namespace brelm
