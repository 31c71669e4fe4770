/*
 * Keeps a pool of items for each template name and appends the items taken from it to a table.
 * Init makes the table and has to come before items are added or the list is refreshed;
 * AddItemPrefab registers a template, and AddScrollItem takes items from its pool. Adding lays the
 * table out at once and sets the reposition flag, by which the late frame asks for another layout.
 * PlayTween walks the same table with the timings that Init looked up.
 */
#include "ui/lists/VariableScrollView.h"

#include "core/tools/BrelmTools/Scene.h"
#include "engine/ui/layout/UiDragScrollView.h"
#include "engine/ui/layout/UiScrollView.h"
#include "engine/ui/layout/UiTable.h"
#include "engine/ui/widgets/UiPanel.h"
#include "ui/BrelmUITools.h"
#include "ui/events/WindowEventLister.h"
#include "ui/lists/BrelmDynamicTweenParam.h"

namespace brelm {

// The pool of one template, with the list's click callback added. A click looks up the item's id
// when it arrives, because a pooled object can get another index and group with each use.
class VariableScrollView::BrSVItem : public ItemPool {
 public:
  explicit BrSVItem(const Ptr<SceneObject>& source) : ItemPool(source, nullptr) {}

  Ptr<Transform> GetUnUseItem(int index, int group, const Ptr<Transform>& table) { return Take({index, group}, table); }
  /// It stays in the table, which passes over what is inactive.
  void ReturnUseItem(const Ptr<Transform>& item) {
    Free(item);
    BrelmTools::SetActive(item, false);
  }
  /// For a click on an item's own collider.
  void OnItemClick(const Ptr<SceneObject>& gb, const Ptr<UIEventData>&) const { TellClick(gb->transform(), gb); }

  void Clear() override {
    ItemPool::Clear();
    m_onClickItemCall = nullptr;
  }

  ItemCallback m_onClickItemCall;

 private:
  void TellClick(const Ptr<Transform>& item, const Ptr<SceneObject>& clicked) const {
    const SItemID* id = IdOf(item);
    if (id && m_onClickItemCall) m_onClickItemCall(clicked->transform(), id->index, id->group);
  }

  void Connect(const Ptr<Transform>& item, const Ptr<SceneObject>& touchable) override {
    BrelmTools::GetOrAddComponent<UiDragScrollView>(touchable);
    // The captured item serves to look up the id, while the callback gets the object that was hit.
    const auto onClick = [this, item](const Ptr<SceneObject>& gb, const Ptr<UIEventData>&) { TellClick(item, gb); };
    WindowEventLister::Instance()->RegisterOnClick(touchable, weakly(this, onClick));
  }
};

void VariableScrollView::Init(ViewDirection direction) {
  constexpr int kOneRow = 100;
  const bool isVertical = direction == ViewDirection::Vertical;
  scrollView = BrelmTools::GetOrAddComponent<UiScrollView>(object());
  scrollView->movement = isVertical ? UiScrollView::Movement::Vertical : UiScrollView::Movement::Horizontal;
  originPosition = transform()->localPosition();

  // A view of 600 by 800 without a clip offset puts the table at (-300, 400), its upper left
  // corner.
  const Vector2 corner = scrollView->panel()->viewSize() / 2 + scrollView->panel()->clipOffset;
  const auto tableRoot = SceneObject::create("tableRoot", transform());
  tableRoot->setLayer(object()->layer());
  tableRoot->transform()->setLocalPosition({-corner.x, corner.y});
  m_uiTable = tableRoot->addComponent<UiTable>();
  m_uiTable->columns = isVertical ? 1 : kOneRow;
  m_uiTable->skipsInactive = true;

  // Looked up once, so a timing added beside the list after Init is not found.
  m_tweenerParamContainer = ScrollViewItemTweenerContainer(*object());
}

void VariableScrollView::onDestroy() {
  for (const auto& [name, pool] : m_itemDic) pool->Clear();
  m_itemDic.clear();
  m_ownTimings.clear();
}

// ---- The table

void VariableScrollView::SetUITableColumns(int columns) {
  if (m_uiTable) m_uiTable->columns = columns;
}

void VariableScrollView::SetUITablePadding(float x, float y) {
  if (m_uiTable) m_uiTable->padding = {x, y};
}

void VariableScrollView::UITableConsiderChildren(bool considers) { m_uiTable->measuresChildren = considers; }

void VariableScrollView::SetDisableDragIfFits(bool disables) { scrollView->isFixedIfContentFits = disables; }

void VariableScrollView::UITableRePostion() {
  if (m_uiTable) m_uiTable->layOut();
}

void VariableScrollView::onLateFrame() {
  // The flag is taken down first, so several additions before a late frame share one more layout.
  if (std::exchange(reposition, false)) m_uiTable->layOutLater();
}

void VariableScrollView::ResetSize(const Ptr<Transform>& trans) {
  if (const auto widget = trans ? trans->object()->component<UiWidget>() : nullptr) widget->updateNow();
}

// ---- Items

void VariableScrollView::AddItemPrefab(const Ptr<SceneObject>& prefab, const ItemCallback& init,
                                       const ItemCallback& click) {
  if (!prefab) return;
  Ptr<BrSVItem>& pool = m_itemDic[prefab->name()];
  // A known name keeps its pool and first prefab, even if another object of that name is passed;
  // only the callbacks change.
  if (!pool) pool = make<BrSVItem>(prefab);
  pool->m_initItemCall = init;
  pool->m_onClickItemCall = click;
}

void VariableScrollView::AddScrollItem(const std::string& name, int count, int group) {
  const Ptr<BrSVItem> pool = m_itemDic.valueOr(name, nullptr);
  if (!pool) return;
  for (int index = 0; index < count; ++index) {
    // Indexes start from 0 with each call, so the group is what can tell two batches of one
    // template apart.
    const Ptr<Transform> item = pool->GetUnUseItem(index, group, m_uiTable->transform());
    if (item) pool->OnInitItemCallback(item, index, group);
    // Tested again because the init callback may have destroyed the item.
    if (!item) continue;
    item->setLocalScale(Vector3::one);
    item->setLocalPosition({});
    // A reused item may still have its old place among the children; moving it to the end keeps
    // the order of adding.
    item->setAsLastSibling();
    // The widget has to be up to date before the table measures it below.
    ResetSize(item);
  }
  m_uiTable->layOut();
  reposition = true;
}

void VariableScrollView::AddScrollItem(const Ptr<Transform>& prefab,
                                       const Delegate<void(const Ptr<Transform>&, int)>& init, int count) {
  const auto withoutGroup = [init](const Ptr<Transform>& item, int index, int) {
    if (init) init(item, index);
  };
  // Passing no click callback also takes away one that was registered earlier under the same name.
  AddItemPrefab(prefab->object(), withoutGroup, nullptr);
  AddScrollItem(std::string(prefab->object()->name()), count, 0);
}

void VariableScrollView::RefreshAll() { VerticalRefreshAllMoveTo(true, 0); }

void VariableScrollView::VerticalRefreshAllMoveTo(bool removeAll, float distance) {
  if (removeAll) {
    for (const auto& [name, pool] : m_itemDic) pool->ClearUsedItems();
    scrollView->contentChanged();
  }
  // After the items: one under the finger lets go as it leaves, and the view would spring back.
  scrollView->stop();
  scrollView->panel()->clipOffset = {0, -distance};
  // A distance of 200 moves the list up by 200 and its clip down by 200, so the window stays in
  // place and shows what lies 200 below the start.
  transform()->setLocalPosition(originPosition + Vector3(0, distance));
}

void VariableScrollView::PlayTween(int useType) {
  const auto timing = m_tweenerParamContainer.GetParamsByUseType(useType);
  if (!timing) return;
  const bool isClosing = useType & Tween::OutSight;
  // Counts only active items, so freed ones that stay in the table leave no gaps in the timing.
  int place = 0;
  for (const auto& item : m_uiTable->transform()->children()) {
    if (!item || !item->object()->isActive()) continue;
    // Makes a position tween end where the table has put this item, not where the template's path
    // ended.
    STweenerItem::Rebase(*item);
    for (const auto& tween : item->object()->componentsInChildren<Tween>()) {
      if (!(tween->useType & useType)) continue;
      // Each run starts from the tween's own timing, or added times would pile up.
      m_ownTimings.add(tween, STweenerItem(tween));
      m_ownTimings.at(tween).RestoreTiming();
      timing->Apply(place, *tween);
      // When the occasion has an OutSight bit, tweens with an InOrOutSight bit run backwards; on
      // other occasions they run forwards.
      const bool playsBack = isClosing && (tween->useType & Tween::InOrOutSight);
      BrelmUITools::PlayUITween(tween, nullptr, !playsBack, true);
    }
    ++place;
  }
}

}  // namespace brelm
