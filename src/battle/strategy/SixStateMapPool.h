#pragma once
#include "battle/InstanceSlot.h"
#include "battle/strategy/SixStateLattice.h"

namespace brelm {

/// The ground of the strategy map: only the few tiles around the camera are there, whatever the size of the map. A ring
/// of tiles with hills lies around it.
class SixStateMapPool {
 public:
  /// The enter type chooses the look of the ground: "1", "2" or "3".
  void OnEnterScene(const Ptr<Transform>& parent, int gridSize, const std::string& enterType);
  void OnExitScene();
  void DragScene(const Vector3& position);

 private:
  struct Tile : Object {
    int x = 0, y = 0;
    bool isBorder = false;
    InstanceSlot model;
  };

  void CheckMapRelease(const Vector3& position);
  void CheckMapCreate(const Vector3& position);
  void CreateMap(int x, int y);
  void SetMapItemPosition(const Tile& tile) const;
  void MakeHills(const Tile& tile) const;
  IdleObjects& PoolOf(const Tile& tile) { return tile.isBorder ? m_idleBorders : m_idleInner; }

  /// Tiles along a side, without the ring.
  int m_nMaxMapItemLength = 0;
  std::string m_enterType;
  Ptr<Transform> m_Root;
  List<Ptr<Tile>> m_MapItemList;
  IdleObjects m_idleInner, m_idleBorders;
};

}  // namespace brelm
