/*
 * Supplies a scroll view with pooled items of one template and takes them back. The constructor
 * gives the source a collider and a widget; GetUnUseItem then puts an item below the used root,
 * fills it and can end its opening tweens, and ReturnUseItem parks it below the unused root.
 * Clicks and presses look up the item's index when they arrive, so they follow an item that has
 * been given another one.
 */
#include "ui/lists/pooled/BrSVItem.h"

#include "core/settings/LayerConstants.h"
#include "core/tools/BrelmTools/Scene.h"
#include "engine/physics/BoxCollider.h"
#include "engine/ui/tweens/Tween.h"
#include "engine/ui/widgets/UiWidget.h"
#include "ui/events/WindowEventLister.h"
#include "ui/lists/STweenerItem.h"
#include "ui/lists/pooled/BrelmDragScrollView.h"

namespace brelm {

BrelmScrollViewBase::BrSVItem::BrSVItem(BrelmScrollViewBase* scrollView, const Ptr<SceneObject>& source,
                                        const InitItemCall& init, const OnClickItemCall& click)
    : ItemPool(source, init), m_scrollView(scrollView), m_onClickItemCall(click) {
  InitBoxSize();
}

// The collider decides the size: a missing one is made 100 by 100, and a missing widget takes its
// size with fractions cut off, 120.7 becoming 120. A widget that exists keeps its own size.
void BrelmScrollViewBase::BrSVItem::InitBoxSize() {
  auto box = m_ItemObjSource->component<BoxCollider>();
  if (!box) {
    box = m_ItemObjSource->addComponent<BoxCollider>();
    box->size = {100, 100, 0};
  }
  auto widget = m_ItemObjSource->component<UiWidget>();
  if (!widget) {
    widget = m_ItemObjSource->addComponent<UiWidget>();
    widget->setSize(truncateTo<int>(box->size.x), truncateTo<int>(box->size.y));
  }
  // Keeps the widget from overwriting the collider's size, which m_itemBox records.
  widget->setResizesCollider(false);
  m_itemBox = box->size.xy();
  box->setEnabled(true);
}

void BrelmScrollViewBase::BrSVItem::Connect(const Ptr<Transform>& item, const Ptr<SceneObject>& touchable) {
  BrelmTools::GetOrAddComponent<BrelmDragScrollView>(touchable)->scrollView = m_scrollView;
  const auto onClick = [this, item](const Ptr<SceneObject>& gb, const Ptr<UIEventData>& data) {
    const SItemID* id = IdOf(item);
    if (id && m_onClickItemCall) m_onClickItemCall(gb->transform(), id->index, data);
  };
  const auto onPress = [this, item](const Ptr<SceneObject>& gb, bool pressed, const Ptr<UIEventData>& data) {
    const SItemID* id = IdOf(item);
    // The callback is read when the press comes, not at registration, so it can be set after the
    // item was connected; the constructor leaves it unset.
    if (id && m_onPressedItemCall) m_onPressedItemCall(gb->transform(), id->index, pressed, data);
  };
  WindowEventLister::Instance()->RegisterOnClick(touchable, weakly(this, onClick));
  WindowEventLister::Instance()->RegisterOnPress(touchable, weakly(this, onPress));
}

Ptr<Transform> BrelmScrollViewBase::BrSVItem::GetUnUseItem(int index, bool needResetTween, int group) {
  const Ptr<Transform> item = Take({index, group}, m_scrollView->m_useItemRoot);
  if (!item) return nullptr;
  BrelmTools::SetLayerRecursive(item, LayerConstants::BrelmUI());
  OnInitItemCallback(item, index, group);
  // Comes after the init callback, so that tweens on children which that adds are ended too. The
  // item is tested again because the callback may have destroyed it.
  if (needResetTween && item) ResetTween(*item);
  return item;
}

void BrelmScrollViewBase::BrSVItem::ResetTween(const Transform& item) {
  for (const auto& tween : item.object()->componentsInChildren<Tween>()) {
    if (tween->useType & Tween::Open) STweenerItem(tween).Finish();
  }
}

void BrelmScrollViewBase::BrSVItem::ReturnUseItem(const Ptr<Transform>& item) {
  constexpr float kParkedScale = 0.00001f;
  // Called before the check, so the pool hears of a destroyed item too; only the moving and
  // scaling below need a live one.
  Free(item);
  if (!item) return;
  item->setParent(m_scrollView->m_unUsedRoot, false);
  BrelmTools::SetLayerRecursive(item, LayerConstants::Item());
  // The item is not switched off here; at this scale it practically vanishes.
  item->setLocalScale(Vector3::one * kParkedScale);
}

void BrelmScrollViewBase::BrSVItem::RunInitCallBack(const Ptr<Transform>& item) const {
  if (const SItemID* id = IdOf(item)) return OnInitItemCallback(item, id->index, 0);
  Log::error(concat("cannot found the item index ,transName = ", item->object()->name(),
                    " m_indexDic.length = ", UsedItems().count()));
}

void BrelmScrollViewBase::BrSVItem::ClearUsedItems() {
  // The items move while UsedItems still lists them, before the base call clears the used ones.
  // Their layer and scale stay as they are, unlike in ReturnUseItem.
  for (const auto& item : UsedItems()) {
    if (item) item->setParent(m_scrollView->m_unUsedRoot, false);
  }
  ItemPool::ClearUsedItems();
}

void BrelmScrollViewBase::BrSVItem::Clear() {
  ItemPool::Clear();
  m_onClickItemCall = nullptr;
  m_onPressedItemCall = nullptr;
}

}  // namespace brelm
