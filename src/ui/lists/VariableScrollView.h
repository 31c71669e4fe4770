#pragma once
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"
#include "engine/scene/EndsEvenUnwoken.h"
#include "ui/lists/ItemPool.h"
#include "ui/lists/STweenerItem.h"
#include "ui/lists/ScrollViewItemTweenerContainer.h"
#include "ui/lists/ViewDirection.h"

namespace engine {
class UiScrollView;
class UiTable;
}  // namespace engine

namespace brelm {

/// A list whose items each take the room that their widgets need, like paragraphs. All of them exist at once, in the
/// order in which they were added, in a table below the toolkit's scroll view on the same object.
class VariableScrollView : public Component, public EndsEvenUnwoken {
 public:
  /// A click names the object whose collider was hit.
  using ItemCallback = ItemPool::InitItemCall;

  /// Once; makes the child "tableRoot".
  void Init(ViewDirection direction);
  const Ptr<UiScrollView>& GetScrollView() const { return scrollView; }
  /// These two do nothing before `Init`.
  void SetUITableColumns(int columns);
  void SetUITablePadding(float x, float y);
  /// Whether the widgets below an item count for its size.
  void UITableConsiderChildren(bool considers);
  void SetDisableDragIfFits(bool disables);

  /// Adds a template, known by its name from now on, or gives a known one other callbacks.
  void AddItemPrefab(const Ptr<SceneObject>& prefab, const ItemCallback& init, const ItemCallback& click);
  /// Appends items with the indexes from 0; nothing for a name that is no template's.
  void AddScrollItem(const std::string& name, int count, int group);
  /// Both in one.
  void AddScrollItem(const Ptr<Transform>& prefab, const Delegate<void(const Ptr<Transform>& item, int index)>& init,
                     int count);
  /// Empty, and back at the start.
  void RefreshAll();
  /// Shows a vertical list from that far below its start.
  void VerticalRefreshAllMoveTo(bool removeAll, float distance);
  void UITableRePostion();
  /// Brings the node's widget up to date now.
  static void ResetSize(const Ptr<Transform>& trans);

  /// Plays the items' tweens of one plain occasion, as a `BrelmDynamicTweenParam` beside the list times them. Without
  /// one for the occasion nothing plays.
  void PlayTween(int useType);

  void onEnable() override { UITableRePostion(); }
  void onLateFrame() override;
  void onDestroy() override;

 private:
  class BrSVItem;

  Ptr<UiScrollView> scrollView;
  Ptr<UiTable> m_uiTable;
  Vector3 originPosition;
  OrderedMap<std::string, Ptr<BrSVItem>> m_itemDic;
  ScrollViewItemTweenerContainer m_tweenerParamContainer;
  OrderedMap<Ptr<Tween>, STweenerItem> m_ownTimings;
  /// Once more, when the new widgets have settled.
  bool reposition = false;
};

}  // namespace brelm
