#pragma once
#include "Ground.h"
#include "engine/math/Vector2.h"
#include "ui/models/lists/Brelm3DScrollViewData.h"
#include "ui/models/lists/Brelm3DScrollViewItem.h"

namespace brelm {

/// The items of a 3D list. Only those that can be seen exist: each moves by itself, goes to a pool when it leaves the
/// view, and the open end is filled from there. Places are local to the object "items", with 0 in the view's middle.
///
/// After a drag the list rolls on; a horizontal one then moves the nearest item towards the middle.
class Brelm3DScrollViewItems : public Object {
 public:
  /// What a drag has the callback fill besides the new items of a list with ends.
  enum RefreshMode { kFillNothing = 0, kFillNew = 1, kFillAll = 2 };
  /// The step of a snap in each frame; what the step of a roll loses in a second.
  static constexpr float MoveSpeed = 40, AccelerationSpeed = 250;

  Brelm3DScrollViewItems(const Ptr<Transform>& root, const Vector2& size, const Brelm3DScrollViewData& data, int layer);
  ~Brelm3DScrollViewItems() override;

  /// Lays out the first items: around that index, or for -1 around the middle one.
  void InitItems(int center = -1);
  /// Its panel lies just above that depth.
  void InitPanel(int depth);
  void Release();

  // ---- Entries

  void SetItemNum(int count, int refreshMode);
  /// Takes the item that shows that entry out of the list, and leaves it to the caller; none if no item does.
  Ptr<Brelm3DScrollViewItem> RemoveItemByIndex(int index);
  /// Has all shown items filled again.
  void Refresh();
  /// The same from that entry on, at the list's first place.
  void Refresh(int start);
  void SetCenter(int index);
  /// Counted from 1. In a ring nothing moves: the entries turn through the items until the biggest shows this one.
  void SelectIndex(int position);

  // ---- What is shown

  /// The smallest index, 0 without items.
  int GetIndex() const;
  /// The place in the list of the biggest item; the first of equal ones, -1 without items.
  int GetBigIndex() const;
  int GetBigItemIndex() const;
  Ptr<Brelm3DScrollViewItem> GetItemByIndex(int index) const;
  bool IsDragToEnd() const { return bool(GetItemByIndex(m_itemNum - 1)); }
  /// Either edge of an item there lies in the view, or (`all`) both.
  bool IsItemVisible(const Vector3& position, bool all) const;
  bool IsItemVisible(int index, bool all) const;
  Vector3 GetItemPos(int slot, int center) const;
  const Vector2& m_itemRect() const { return m_itemSize; }

  // ---- Dragging

  void OnDragStart();
  void OnDrag(Vector2 step, int refreshMode);
  void OnDragEnd();
  /// For a list with ends. A vertical step is cut so that the shown items end with the view.
  bool CanDrag(Vector2& step) const;
  /// As far as the list goes with positive steps. A ring has no end, and stays.
  void DragToEnd();
  /// Once in each frame.
  void Update();

 private:
  enum class Brelm3DScrollViewState { None, DragStart, Draging, DragEnd, AutoDrag_Speed, AutoDrag_Time, Select_Index };
  using Item = Brelm3DScrollViewItem;

  bool IsVertical() const { return m_direction == ViewDirection::Vertical; }
  /// The part of a place, step or size that lies along the list.
  float Along(const Vector2& vector) const { return IsVertical() ? vector.y : vector.x; }
  Vector3 PlaceAt(float along) const { return IsVertical() ? Vector3(0, along) : Vector3(along, 0); }
  float PlaceOf(const Item& item) const;

  void InitItemRect();
  Ptr<Item> GetNewItem();
  void AddItem(int slot, const Vector3& position, int index, bool fills);
  void Fill(Ptr<Item> item) const;
  void UnUse(int slot);
  void Park(const Ptr<Item>& item);
  void UnUseAllItems();
  void SetScale(Item& item) const;
  void SetNotCircleCenter(int index);
  bool CheckItemBorder(int index, int center) const;
  void UpdateNextIndex();
  bool FitsView() const;
  void CloseRing();
  void CompleteRing();

  void DragPart(Vector2 step, int refreshMode);
  void MoveItem(int slot, const Vector2& step);
  bool CanDragVertical(float& step) const;
  /// Whether an end of the list of items, the first or the last, opens when they move by that step.
  bool OpensAtFirst(float step) const;
  /// Where the item beyond that end belongs.
  Vector3 PlaceBeyond(bool first) const;
  /// Adds the next entry at the end that opens with such a step, if there is room.
  bool FillRing(float step, int refreshMode);
  /// In a list with ends: as many as there is room for.
  void FillEnds();
  void UpdateDragEnd();
  void StartSnap();
  void UpdateDrag_Speed();
  void UpdateDrag_Time();
  void OnScrollEnd();

  Ptr<Transform> m_itemsTrans;
  Ptr<SceneObject> m_itemGO;
  const int m_mask;
  const ViewDirection m_direction;
  ScrollViewShowType m_showType;
  const bool m_needScale, m_isCircle, m_isReverse;
  const Vector2 m_size;
  Vector2 m_itemSize;
  int m_itemNum;
  Brelm3DScrollViewItemInitCallBack m_initCB;
  Delegate<void()> m_onRollStopCB;

  /// In the order of their entries: from the left, from the top, or in a reversed list from the bottom.
  List<Ptr<Item>> m_items;
  List<Ptr<Item>> m_unuseItems;
  int m_SelectIndex = -1;

  Brelm3DScrollViewState m_dragStatus = Brelm3DScrollViewState::None;
  Vector2 m_lastDragDelta;
  /// Seconds since the finger has last moved the list.
  float m_restedFor = 0;
  /// Of the snap; below 0 without one.
  float m_dragLeftTime = -1;
};

}  // namespace brelm
