/*
 * Builds the node tree of a pooled list and passes requests for items on to the pool registered
 * under the template's name. Init has to come first: it sizes the clipping panel, then hangs the
 * item root, the waiting root and the touch catcher below the list's object. AddItem turns script
 * functions into delegates and hands them to AddItemBase, which creates the pool. Movement is left
 * to derived classes, as the two calculations here answer with zero.
 */
#include "ui/lists/pooled/BrelmScrollViewBase.h"

#include <cmath>
#include <optional>

#include "engine/physics/BoxCollider.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/tweens/UiSpringPosition.h"
#include "engine/ui/widgets/UiPanel.h"
#include "engine/ui/widgets/UiWidget.h"
#include "lua/calls/BridgeCalls.h"
#include "ui/lists/pooled/BrSVItem.h"
#include "ui/lists/pooled/BrelmDragScrollView.h"

namespace brelm {

// The panel goes first, because InitContent sizes the touch catcher by the view that InitPanel
// measures.
void BrelmScrollViewBase::Init(ViewDirection direction) {
  m_direction = direction;
  m_itemDic.clear();
  InitPanel();
  InitContent();
}

void BrelmScrollViewBase::InitPanel() {
  constexpr int kDepthOfNewPanel = 10;
  mUIPanel = object()->component<UiPanel>();
  if (!mUIPanel) {
    mUIPanel = object()->addComponent<UiPanel>();
    mUIPanel->depth = kDepthOfNewPanel;
  }
  mUIPanel->clip = UiPanel::Clip::Soft;
  // The collider only lends its size. It is switched off afterwards, and the Drag child gets one
  // of its own in the size of the view.
  if (const auto area = object()->component<BoxCollider>()) {
    mUIPanel->baseRegion = {0, 0, area->size.x, area->size.y};
    area->setEnabled(false);
  }
  // Measured after the region is set, and rounded up: a view 300.4 wide counts as 301.
  m_scrollViewWidth = truncateTo<int>(std::ceil(mUIPanel->viewSize().x));
  m_scrollViewHeight = truncateTo<int>(std::ceil(mUIPanel->viewSize().y));
}

void BrelmScrollViewBase::InitContent() {
  const auto child = [&](const char* name) {
    const auto made = SceneObject::create(name, transform());
    made->setLayer(object()->layer());
    return made;
  };
  m_useItemRoot = child("UseItems")->transform();
  m_SpringPositionMono = m_useItemRoot->object()->addComponent<UiSpringPosition>();
  // Off until something enables it, so that the item root rests where it is put.
  m_SpringPositionMono->setEnabled(false);
  m_unUsedRoot = child("UnuseItems")->transform();

  constexpr int kBehindEveryItem = -1000;
  const auto catcher = child("Drag");
  catcher->addComponent<UiWidget>()->depth = kBehindEveryItem;
  m_dragScrollViewMono = catcher->addComponent<BrelmDragScrollView>();
  m_dragScrollViewMono->scrollView = this;
  m_dragScrollViewCollider = catcher->addComponent<BoxCollider>();
  m_dragScrollViewCollider->size = Vector3(ViewSize());
}

// Empties the pools but leaves them in the dictionary, so their names are still found afterwards.
void BrelmScrollViewBase::Release() {
  for (const auto& [name, pool] : m_itemDic) pool->Clear();
}

// ---- Templates and items

void BrelmScrollViewBase::AddItem(const Ptr<SceneObject>& item, const Ptr<Object>& init, const Ptr<Object>& click,
                                  const Ptr<Object>& select) {
  // A missing function becomes an empty delegate; the bridge gets only functions that exist.
  const InitItemCall onInit = init ? CSCallLua::CSCallLuaBridgeInitItemCall(init) : nullptr;
  const OnClickItemCall onClick = click ? CSCallLua::CSCallLuaBridgeOnClickItemCall(click) : nullptr;
  const OnSelectItemCall onSelect = select ? CSCallLua::CSCallLuaBridgeOnSelectItemCall(select) : nullptr;
  AddItemBase(item, onInit, onClick, onSelect);
}

void BrelmScrollViewBase::AddItemBase(const Ptr<SceneObject>& item, const InitItemCall& init,
                                      const OnClickItemCall& click, const OnSelectItemCall&) {
  // InitContent makes the item root, so a null here means that Init has not run.
  if (!m_useItemRoot) throw InvalidOperation("a list takes templates only after Init");
  const auto pool = make<BrSVItem>(this, item, init, click);
  m_itemDic[item->name()] = pool;
}

void BrelmScrollViewBase::SetPressedItemCallback(const std::string& name, const OnPressedItemCall& pressed) {
  if (const auto pool = PoolOf(name)) pool->SetPressedItemCallback(pressed);
}

Ptr<Transform> BrelmScrollViewBase::GetUnUseItem(const std::string& name, int index, bool needResetTween, int group) {
  const auto pool = PoolOf(name);
  return pool ? pool->GetUnUseItem(index, needResetTween, group) : nullptr;
}

void BrelmScrollViewBase::ReturnUseItem(const std::string& name, const Ptr<Transform>& item) {
  if (const auto pool = PoolOf(name)) pool->ReturnUseItem(item);
}

// Grouped by template, in the order of the dictionary, not by their place in the list.
List<Ptr<Transform>> BrelmScrollViewBase::GetAllUsedItems() const {
  List<Ptr<Transform>> items;
  for (const auto& [name, pool] : m_itemDic) items.addRange(pool->UsedItems());
  return items;
}

std::pair<int, int> BrelmScrollViewBase::UsedIndexes() const {
  // Empty until the first item is seen. Indexes 7 and 8 of one template and 3 of another give 3
  // and 8; starting from a pair of zeros would pin the smallest to 0.
  std::optional<std::pair<int, int>> range;
  for (const auto& [name, pool] : m_itemDic) {
    for (const auto& item : pool->UsedItems()) {
      const int index = pool->IdOf(item)->index;
      range =
          range ? std::pair(std::min(range->first, index), std::max(range->second, index)) : std::pair(index, index);
    }
  }
  return range.value_or(std::pair(0, 0));
}

void BrelmScrollViewBase::ClearUsedItems() {
  for (const auto& [name, pool] : m_itemDic) pool->ClearUsedItems();
}

bool BrelmScrollViewBase::HasItems() const { return m_useItemRoot && m_useItemRoot->childCount() > 0; }

// ---- Movement

Vector2 BrelmScrollViewBase::CaculateContrainRect(const Vector2&, const Vector2&, const Vector2&, const Vector2&) {
  return {};
}

Vector2 BrelmScrollViewBase::CaculateDragOffset(const Vector2&) { return {}; }

void BrelmScrollViewBase::OnDisableSpringPosition() {
  if (m_SpringPositionMono) m_SpringPositionMono->setEnabled(false);
}

void BrelmScrollViewBase::Halt() {
  // Items can carry drag parts of their own, so the whole subtree is searched, not just the Drag
  // child.
  for (const auto& part : object()->componentsInChildren<BrelmDragScrollView>()) part->Halt();
  OnDisableSpringPosition();
}

}  // namespace brelm
