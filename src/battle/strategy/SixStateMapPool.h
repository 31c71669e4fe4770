#pragma once
#include <array>

#include "battle/InstanceSlot.h"
#include "battle/strategy/SixStateLattice.h"
#include "battle/strategy/SixStateSceneItem.h"

namespace brelm {

/// `None` is a tile of the ring around the map. The inner ones share one model, and all are laid as `Type1`.
enum class EMapType { None, Type1, Type2, Type3, Max };

/// The ground of the strategy map: only the few tiles around the camera are there, whatever the size of the map. A ring
/// of tiles with hills lies around it.
class SixStateMapPool {
 public:
  /// The enter type chooses the look of the ground: "1", "2" or "3".
  void OnEnterScene(const Ptr<Transform>& parent, int gridSize, const std::string& enterType);
  void OnExitScene();
  void DragScene(const Vector3& position);

 private:
  using Tile = SixStateSceneItem;

  void CheckMapRelease(const Vector3& position);
  void CheckMapCreate(const Vector3& position);
  void CreateMap(int x, int y);
  void SetMapItemPosition(const Tile& tile) const;
  void MakeHills(const Tile& tile) const;
  /// Only the place decides.
  EMapType RandomMapType(const Tile& tile) const;
  IdleObjects& PoolOf(const Tile& tile) { return m_ObjPools[static_cast<size_t>(RandomMapType(tile))]; }

  /// Tiles along a side, without the ring.
  int m_nMaxMapItemLength = 0;
  std::string m_enterType;
  Ptr<Transform> m_Root;
  List<Ptr<Tile>> m_MapItemList;
  std::array<IdleObjects, static_cast<size_t>(EMapType::Max)> m_ObjPools;
};

}  // namespace brelm
