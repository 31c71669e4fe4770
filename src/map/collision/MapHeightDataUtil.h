#pragma once
#include "engine/math/Rect.h"
#include "map/collision/GroundFile.h"
#include "math/VInt3.h"

namespace engine {
class Collider;
}

namespace brelm {

/// The ground of the current map: its height every half metre, the type of area there, and which cells of one metre
/// are taken by buildings and closed doors. All questions are answered in integers, alike on every client.
///
/// Without a loaded map there is no ground, no area and nothing in the way.
class MapHeightDataUtil : public Object {
 public:
  using GetPlayBornPosDelegate = Delegate<Vector3()>;

  static constexpr char MAP_HEIGHT_DATA_EXTENSION[] = ".mhd", AREA_FILE_SUFFIX[] = "_Area";
  /// The side of the square around the origin that stands in for a scene of unknown size.
  static constexpr float m_defaultSceneSize = 400;

  static const Ptr<MapHeightDataUtil>& Instance();

  /// Loads the files of that name. A missing height file is logged, and leaves no ground unless it is the present one
  /// that was to be read again. A damaged one throws FormatError and changes nothing. Areas that are damaged are
  /// logged, and the ground has none.
  void Init(const std::string& fileName);
  void Release();

  /// The position's own height where there is no ground. At a step of more than two metres it is the side that is
  /// nearer to the position.
  VInt GetMapHeight(const VInt3& pos) const;
  /// 0 where there is none.
  int GetPosAreaType(const VInt3& pos) const;

  // True for blocked. What lies outside the grid is free.
  bool CheckColliderArea(const VInt3& pos) const;
  bool CheckColliderArea(int xIdx, int zIdx) const { return IsBlocked(xIdx, zIdx); }
  /// Any cell of the rectangle between the two; always if that is longer than 99 cells.
  bool CheckColliderArea(const VInt3& startPos, const VInt3& endPos) const;

  VInt ColliderAreaSizeInserve() const { return m_ground.blocked.IsEmpty() ? VInt::zero : VInt::One; }
  int ColliderRow() const { return m_ground.blocked.CountX(); }
  int ColliderCol() const { return m_ground.blocked.CountZ(); }
  /// The square that holds the blocked cells.
  VInt GetWolrdSize() const { return std::max(ColliderRow(), ColliderCol()); }
  VInt2 GetWorldCenter() const;

  // ---- From the colliders of the scene, as they are now

  /// The cells, or the heights, under these colliders are found anew.
  void UpdateColliderAreaDataByColliders(const List<Ptr<Collider>>& colliders);
  /// The cells that they touch, for when they have gone; none if they block nobody.
  static std::optional<Rect> ColliderAreaUnder(const List<Ptr<Collider>>& colliders);
  void UpdateColliderArea(const Rect& cells) { UpdateColliderAreaData(GetPlayBornPos().y, cells, false); }
  void UpdateMapHeightDataByColliders(const List<Ptr<Collider>>& colliders);
  /// Both grids whole, around the birth point.
  void RealtimeInit();
  /// Each answers with what it has covered.
  Rect GenerateColliderAreaData(const Vector3& position);
  Rect GenerateMapHeightData(const Vector3& position);

  Vector3 GetPlayBornPos() const { return m_getPlayerBornPos ? m_getPlayerBornPos() : Vector3::zero; }
  /// For developers: a cube on every blocked cell that has a free neighbour.
  void ShowColliderArea() const;

  GetPlayBornPosDelegate m_getPlayerBornPos;
  std::string mLastFileName;

 private:
  bool IsBlocked(int64_t x, int64_t z) const { return m_ground.blocked.Contains(x, z) && m_ground.blocked(x, z); }
  void UpdateColliderAreaData(float y, const Rect& rect, bool refreshAll);
  void UpdateMapHeightData(float y, const Rect& rect, bool refreshAll);

  GroundFile m_ground;
  Grid<int32_t> m_areaData;
};

}  // namespace brelm
