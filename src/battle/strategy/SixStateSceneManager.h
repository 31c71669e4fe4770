#pragma once
#include <array>

#include "battle/strategy/SixStateGridPool.h"
#include "battle/strategy/SixStateGridRange.h"
#include "battle/strategy/SixStateMapPool.h"
#include "core/systems/TCoreSystem.h"

namespace brelm {

class SixStateCamera;

/// The strategy map: thousands of cells along each side, seen from above. The scripts know whose they are; this shows
/// the ground under the camera, the markers that they ask for and the borders of the levels of land, and tells them of
/// taps and drags. Nothing here grows with the size of the map.
///
/// Its camera enters and leaves it. Positions are in the space of the object "SLGMapRoot".
class SixStateSceneManager : public TCoreSystem<SixStateSceneManager>, public IUpdateable {
 public:
  /// From a cell's corner to its centre.
  static constexpr Vector3 m_OffsetPosition = kSixStateCells.ToScene(0.5f, 0.5f);

  // ---- A visit
  void OnEnterScene(const Ptr<SixStateCamera>& camera, const std::string& enterType);
  void OnExitScene();
  /// Builds the map that is shown anew, with all that the scripts say of it.
  void OnChangeType(const std::string& enterType);
  bool IsInSixStateScene() const { return m_bActive; }

  // ---- Geometry
  static Vector3 GridPosToScenePosition(int x, int y) { return kSixStateCells.ToScene(x, y); }
  static Vector2 ScenePositionToGridPos(const Vector3& position) { return PointOf(kSixStateCells.CellAt(position)); }
  static Vector3 MapPosToScenePosition(int x, int y) { return kSixStateTiles.ToScene(x, y); }
  static Vector2 ScenePositionToMapPos(const Vector3& position) { return PointOf(kSixStateTiles.CellAt(position)); }
  /// Brought onto the map; the height stays.
  Vector3 GetCameraPositionBounds(const Vector3& position) const;
  /// As parts of the map's sides; the height stays.
  Vector3 GetPosPercent(const Vector3& position) const;
  /// The centre of the cell.
  Vector3 GetGridPointAtWorldPosition(int x, int y) const;

  // ---- What the camera reports
  void DragScene(const Vector3& position) { m_MapManager.DragScene(position); }
  void DragEndScene(const Vector3& position, bool showGridInfo) { m_GridManager.DragEndScene(position, showGridInfo); }
  void ClickScene(const Vector3& position, bool isClick) { m_GridManager.ClickScene(position, isClick); }

  // ---- What the scripts ask for
  void ShowOrHideGrid(bool show, int x, int y, int kind, bool shield, int gid) {
    m_GridManager.ShowOrHideGrid(show, x, y, kind, shield, gid);
  }
  void ClickSceneByGridPoint(int x, int y) { m_GridManager.ClickSceneByGridPoint(x, y); }
  void JumpToGrid(int x, int y);
  /// As parts of the map's sides; zero while it is not shown.
  Vector3 GetSLGCameraPosition() const;

  void Init() override;
  void Update() override;
  void Release() override;

  /// Cells along a side.
  int m_MaxGridSize = 0;
  std::string mEnterType;

 private:
  static Vector2 PointOf(const SLGGridItem& cell) { return {static_cast<float>(cell.x), static_cast<float>(cell.y)}; }
  void Build();
  void TakeDown();
  void GridRangeResLoad();

  bool m_bActive = false;
  Ptr<Transform> m_Root;
  Ptr<SixStateCamera> m_CameraManager;
  SixStateGridPool m_GridManager;
  SixStateMapPool m_MapManager;
  /// By level of land.
  std::array<SixStateGridRange, 6> m_GridRangeArray;
};

}  // namespace brelm
