#pragma once
#include <map>
#include <optional>

#include "map/collision/Grid.h"
#include "map/collision/ICollideInfo.h"
#include "math/VInt3.h"

namespace engine {
class SceneObject;
}

namespace brelm {

struct ReqMap;
struct ReqMapItem;

enum class ENDoorState { Close = 0, Open = 1, OneDir = 2 };

/// Where battle logic lets actors stand: cells of one metre around whole coordinates, each with the number of walls,
/// closed doors and monsters on it. Every client of a lockstep battle must get the same answers, odd ones included.
///
/// Tests answer true for blocked. What lies outside the grid is, and so is its first column; without a grid nothing is.
class MapCollision : public ICollideInfo {
 public:
  static const Ptr<MapCollision>& Instance();

  /// All doors are closed. Collider data of an impossible size are logged, and leave no grid.
  void Load(const Ptr<ReqMap>& map);
  /// The bare grid of the file "MapFile/collider/<name>.col". A damaged one throws FormatError and changes nothing.
  void Load(const std::string& name);

  // ---- Changes, by the uid of the map point

  void OnOpen(int uid);
  void OnClose(int uid);
  /// Open for those who walk the way that the door looks.
  void OnOneDir(int uid);
  void RemoveMonster(int uid);

  // ---- Moves

  /// The move from `s` to `pos` collides. A long one does only when each of its steps does.
  bool Check(const VInt3& pos, const VInt3& s) const;
  bool Check(int x, int z, int sx, int sz) const;
  /// Lets a move slide along walls and round corners: `end` comes as wanted and leaves as allowed. True when the move
  /// to there is clear. `moveDir` has length 1.
  bool SmoothMove(const VInt3& start, const VInt3& moveDir, VInt moveDis, VInt3& end) const;

  // True for free
  bool CheckStand(int x, int y, const Ptr<Object>& = nullptr) const override { return !_CheckAngle(x, y, x, y); }
  bool CheckPass(int fromX, int fromY, int toX, int toY, const Ptr<Object>& = nullptr) const override {
    return !_CheckAngle(toX, toY, fromX, fromY);
  }

  // ---- Cells

  bool CheckMapBlock(int x, int z) const;
  /// The cell belongs to a one-way door.
  bool CheckDoorsWithoutDir(int x, int z) const { return !m_data.IsEmpty() && m_oneDirDoor.contains({x, z}); }
  /// It does, and is entered from (sx, sz) more than 22.5 degrees off the door's way.
  bool CheckDoors(int x, int z, int sx, int sz) const;
  bool CheckBlock(int x, int z) const { return CheckMapBlock(x, z) || CheckDoorsWithoutDir(x, z); }
  bool CheckBlockAndDoor(int sx, int sz, int x, int z) const { return CheckMapBlock(x, z) || CheckDoors(x, z, sx, sz); }

  // ---- For developers. The cubes of walls and doors come with one call and go with the next.

  void ShowColliders();
  void ShowDoorColliders();
  void LogData() const;
  void LoadFromLogData() {}

 private:
  struct Door {
    Ptr<ReqMapItem> m_item;
    ENDoorState m_state = ENDoorState::Close;
  };
  struct Hit {
    int x, z;
    /// The wall runs along x.
    bool hitXSide;
  };

  void _LoadDynamicMonster(const ReqMap& map);
  void _Load(const Ptr<ReqMap>& map);
  void _LoadItems();
  void _MakeDynamicMonsters();
  void AddToCell(int x, int z, int blockers);
  void SetDoorState(int uid, ENDoorState state);

  bool _CheckAngle(int x, int z, int sx, int sz) const;
  std::optional<Hit> GetFirstHit(int sx, int sz, int endX, int endZ, int xStep, int zStep, const VInt3& start,
                                 const VInt3& moveDelta) const;
  void SmoothSlopMove(int endX, int endZ, int xStep, int zStep, const VInt3& start, const VInt3& moveDir,
                      const VInt3& origEnd, VInt3& end) const;

  Grid<uint8_t> m_data;
  /// The cell that the grid begins with.
  int m_startCol = 0, m_startRow = 0;
  Ptr<ReqMap> m_map;
  OrderedMap<int, Door> m_doors;
  /// The cells of one-way doors, each with its door's uid.
  std::map<std::pair<int, int>, int> m_oneDirDoor;
  OrderedMap<int, List<VInt2>> m_monsters;
  List<Ptr<SceneObject>> m_colliders, m_doorColliders;
};

}  // namespace brelm
