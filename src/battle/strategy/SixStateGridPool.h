#pragma once
#include "battle/InstanceSlot.h"
#include "battle/strategy/SixStateLattice.h"
#include "battle/strategy/SixStateSceneItem.h"

namespace engine {
class Material;
}

namespace brelm {

/// The marker of one cell.
struct SixStateGridItem : SixStateSceneItem {
  void SetAlpha(float alpha);

  /// Whose land it is: an enemy's (1), a friend's, the player's own, bandits', or a mine (5).
  int type = 0;
  /// Enemy lands of one group pulse together.
  int gid = 0;
  bool hasShield = false;
  InstanceSlot shieldObj;
  Ptr<Material> m_material;
};

/// What lies on the cells of the strategy map: a marker for each that the scripts name, and one that pulses on the cell
/// that was tapped. While the map is not shown it has no cells.
class SixStateGridPool {
 public:
  static constexpr float SLG_ALPHA_MIN = 0.3f, SLG_ALPHA_MAX = 1;

  void OnEnterScene(const Ptr<Transform>& parent, int gridSize);
  void OnExitScene();
  void Release();
  void Update();

  /// Showing what is there already changes nothing, not even the group.
  void ShowOrHideGrid(bool show, int x, int y, int kind, bool shield, int gid);
  void ResetGridAlpha();
  /// `taken` has cells under the keys x * size + y.
  bool IsFreeLandGrid(int x, int y, const OrderedMap<int64_t, SLGGridItem>& taken) const;
  int MaxGridItemLength() const { return m_nMaxGridItemLength; }

  /// A touch that was no click only unselects.
  void ClickScene(const Vector3& position, bool click);
  /// The cell is selected when its marker has come; the selected one is unselected.
  void ClickSceneByGridPoint(int x, int y);
  /// The marker of the selection stays where it is.
  void UnClickSLGScene();
  static void DragEndScene(const Vector3& position, bool showGridInfo);

 private:
  bool Contains(int x, int y) const { return m_Root && std::min(x, y) >= 0 && std::max(x, y) < m_nMaxGridItemLength; }
  int64_t KeyOf(int x, int y) const { return int64_t{x} * m_nMaxGridItemLength + y; }
  void ShowGridItem(int x, int y, int kind, bool shield, int gid);
  void RemoveGridItem(int x, int y);
  void SetGridItemObjPosition(SixStateGridItem& marker) const;
  void ShowClickObj();
  void ReleaseClickObj();
  void LoadShieldObjPrefab();

  int m_nMaxGridItemLength = 0;
  Ptr<Transform> m_Root;
  OrderedMap<int64_t, Ptr<SixStateGridItem>> m_GridItems;
  /// By kind.
  OrderedMap<int, IdleObjects> m_ObjPools;
  /// Hidden; it keeps the shield's template loaded.
  InstanceSlot m_ShieldObjPrefab;

  Ptr<SixStateGridItem> m_ClickGridItem;
  /// -1 without a selection.
  int m_nClickPointX = -1, m_nClickPointY = -1, m_nClickLandGid = -1;
  float m_curAlpha = 1;
  bool m_bAddAlpha = false;
};

}  // namespace brelm
