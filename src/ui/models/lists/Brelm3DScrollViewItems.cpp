/*
 * Keeps just enough copies of a template to cover the view, and ties each to an entry index and a
 * place. `InitItems` makes the first layout; later changes of count, start or centre either give
 * the present items new indices or park them all and lay them out again. Items come from a pool
 * through `AddItem` and return to it through `UnUse`. `m_items` stays in entry order, because the
 * dragging code takes its first and last item as the ends of what is shown. The fill callback may
 * change the list while it runs, so slots are checked again after it.
 */
#include "ui/models/lists/Brelm3DScrollViewItems.h"

#include <algorithm>

#include "core/tools/BrelmTools/Scene.h"
#include "engine/physics/BoxCollider.h"
#include "engine/scene/Transform.h"
#include "engine/ui/widgets/UiPanel.h"
#include "engine/ui/widgets/UiWidget.h"
#include "ui/events/UIEventData.h"
#include "ui/widgets/effects/BrelmUIFx.h"

namespace brelm {

// Measures the template but lays nothing out: that takes `InitItems`, or a first drag, which calls
// it for an empty list.
Brelm3DScrollViewItems::Brelm3DScrollViewItems(const Ptr<Transform>& root, const Vector2& size,
                                               const Brelm3DScrollViewData& data, int layer)
    : m_itemsTrans(SceneObject::create("items", root)->transform()),
      m_itemGO(data.m_itemGo),
      m_mask(layer),
      m_direction(data.m_dir),
      m_showType(data.m_showType),
      m_needScale(data.m_needScale),
      m_isCircle(data.m_isCircle),
      m_isReverse(data.m_isReverse),
      m_size(size),
      m_itemNum(std::max(data.m_itemNum, 0)),
      m_initCB(data.m_initCB),
      m_onRollStopCB(data.m_RollStopCB) {
  InitItemRect();
}

Brelm3DScrollViewItems::~Brelm3DScrollViewItems() = default;

void Brelm3DScrollViewItems::InitPanel(int depth) {
  BrelmTools::GetOrAddComponent<UiPanel>(m_itemsTrans->object())->depth = depth + 1;
}

void Brelm3DScrollViewItems::Release() {
  // Both callbacks are tested before each call, so the items can still move after this, but are no
  // longer filled.
  m_initCB = nullptr;
  m_onRollStopCB = nullptr;
}

// ---- Layout

void Brelm3DScrollViewItems::InitItemRect() {
  // The template itself is often switched off.
  const auto isShown = [&](const Component& part) {
    Ptr<Transform> node = part.transform();
    while (node->object() != m_itemGO && node->object()->activeSelf()) node = node->parent();
    return node->object() == m_itemGO;
  };
  for (const Ptr<UiWidget>& widget : m_itemGO->componentsInChildren<UiWidget>(true)) {
    // Width and height grow separately: parts of 100 by 40 and 60 by 80 make an item of 100 by 80.
    if (isShown(*widget) && !as<BrelmUIFx>(widget)) m_itemSize = Vector2::max(m_itemSize, widget->localRect().size());
  }
  for (const Ptr<BoxCollider>& box : m_itemGO->componentsInChildren<BoxCollider>(true)) {
    if (isShown(*box)) m_itemSize = Vector2::max(m_itemSize, box->size.xy());
  }
}

float Brelm3DScrollViewItems::PlaceOf(const Item& item) const { return Along(item.m_trans->localPosition().xy()); }

Vector3 Brelm3DScrollViewItems::GetItemPos(int slot, int center) const {
  // For a view of 400 and items of 100 the outermost place is 150 from the middle. From the left
  // the slots lie at -150, -50 and so on; from the top at 150, 50 and so on.
  const float extent = Along(m_itemSize), firstFromEdge = (Along(m_size) - extent) / 2;
  const auto way = [extent](int items) { return extent * static_cast<float>(items); };
  if (m_showType == ScrollViewShowType::Center) {
    // Of 5 entries, number 2 is in the middle by default. Vertical places fall as the index rises,
    // unless the list is reversed.
    const int fromCenter = slot - (center == -1 ? m_itemNum / 2 : center);
    return PlaceAt(way(IsVertical() && !m_isReverse ? -fromCenter : fromCenter));
  }
  if (!IsVertical()) return m_showType == ScrollViewShowType::Left ? PlaceAt(way(slot) - firstFromEdge) : Vector3();
  if (m_showType == ScrollViewShowType::Top) return PlaceAt(firstFromEdge - way(slot));
  // The last entry lies at the lower border: of 6 entries it is at -150, and the first at 350, out
  // of view.
  return m_showType == ScrollViewShowType::Bottom ? PlaceAt(way(m_itemNum - 1 - slot) - firstFromEdge) : Vector3();
}

bool Brelm3DScrollViewItems::IsItemVisible(const Vector3& position, bool all) const {
  // An item that a cut step has put just on the border is there, however the sum was rounded.
  constexpr float kRounding = 0.001f;
  const auto isInside = [&](float side) {
    // Tests one edge of the item. With a view of 400 and items of 100, one edge is inside up to
    // 250 from the middle, and both are up to 150.
    return std::abs(Along(position.xy()) + side * Along(m_itemSize) / 2) <= Along(m_size) / 2 + kRounding;
  };
  return all ? isInside(1) && isInside(-1) : isInside(1) || isInside(-1);
}

bool Brelm3DScrollViewItems::IsItemVisible(int index, bool all) const {
  const Ptr<Item> item = GetItemByIndex(index);
  return item && IsItemVisible(item->m_trans->localPosition(), all);
}

void Brelm3DScrollViewItems::InitItems(int center) {
  // The layout below only appends, so `m_items` has to be empty here; callers park all items
  // first.
  BrelmTools::SetLayer(m_itemsTrans->object(), m_mask, true);
  for (int index = 0; index < m_itemNum; ++index) {
    const Vector3 position = GetItemPos(index, center);
    if (!IsItemVisible(position, /*all=*/false)) continue;
    AddItem(m_items.count(), position, index, /*fills=*/true);
    // A zero step moves nothing, but gives the new item its scale.
    MoveItem(m_items.count() - 1, {});
  }
  if (m_isCircle) CompleteRing();
}

bool Brelm3DScrollViewItems::FitsView() const {
  // Four items of 100 do not fit a view of 400: once such a ring turns, a fifth is needed to cover
  // both borders.
  return Along(m_itemSize) * static_cast<float>(m_itemNum) < Along(m_size);
}

// It goes on past its last entry, unless all of them are in view.
void Brelm3DScrollViewItems::CompleteRing() {
  for (const float side : {-1.0f, 1.0f}) {
    // Only the sign of `side` matters to `FillRing`, which adds one item a call and returns false
    // once that border is covered. In a ring that fits, the count ends the loop, so no entry is
    // shown twice.
    while ((!FitsView() || m_items.count() < m_itemNum) && FillRing(side, kFillNew)) {
    }
  }
}

// ---- Items

Ptr<Brelm3DScrollViewItem> Brelm3DScrollViewItems::GetNewItem() {
  // A new copy passes through the pool as well, so both cases are switched on in the same way
  // below.
  if (m_unuseItems.empty()) {
    const Ptr<SceneObject> copy = m_itemGO->clone(m_itemsTrans);
    copy->setName("unuse");
    BrelmTools::SetLayer(copy, m_mask, true);
    m_unuseItems.add(make<Item>(copy->transform()));
  }
  const Ptr<Item> item = m_unuseItems.back();
  m_unuseItems.pop_back();
  item->SetUse(true);
  return item;
}

void Brelm3DScrollViewItems::AddItem(int slot, const Vector3& position, int index, bool fills) {
  const Ptr<Item> item = GetNewItem();
  item->Init(m_itemsTrans, position, index);
  // In the list before it is filled, so a callback that looks the item up by its index finds it.
  m_items.insertAt(slot, item);
  if (fills) Fill(item);
}

// The pointer is taken by value, so the item stays alive while the callback runs, even if that
// takes it out of the list.
void Brelm3DScrollViewItems::Fill(Ptr<Item> item) const {
  item->BeginEntry();
  if (m_initCB) guard([&] { m_initCB(item->m_trans, item->m_index, item->m_data); }, item->m_trans);
}

Ptr<Brelm3DScrollViewItem> Brelm3DScrollViewItems::RemoveItemByIndex(int index) {
  const Ptr<Item> item = GetItemByIndex(index);
  // The neighbours do not move up, so a gap stays in its place.
  m_items.remove(item);
  return item;
}

void Brelm3DScrollViewItems::UnUse(int slot) {
  // Holds the item while the list lets go of it.
  const Ptr<Item> item = m_items[slot];
  m_items.removeAt(slot);
  Park(item);
}

void Brelm3DScrollViewItems::Park(const Ptr<Item>& item) {
  m_unuseItems.add(item);
  item->SetUse(false);
}

void Brelm3DScrollViewItems::UnUseAllItems() {
  while (!m_items.empty()) UnUse(m_items.count() - 1);
}

void Brelm3DScrollViewItems::SetScale(Item& item) const {
  if (m_needScale) item.SetScale(std::abs(PlaceOf(item)), Along(m_itemSize));
}

// ---- Entries

void Brelm3DScrollViewItems::SetItemNum(int count, int refreshMode) {
  m_itemNum = std::max(count, 0);
  // Must return here, since the ring code takes remainders by `m_itemNum`.
  if (m_itemNum == 0) return UnUseAllItems();
  if (m_isCircle) {
    CloseRing();
  } else {
    const int removed = m_items.removeIf([&](const Ptr<Item>& item) {
      const bool isGone = item->m_index >= m_itemNum;
      if (isGone) Park(item);
      return isGone;
    });
    const auto isWhole = [&](const Ptr<Item>& item) { return IsItemVisible(item->m_trans->localPosition(), true); };
    // Shortened from 20 entries to 5 while 12 to 16 are shown, the list loses all its items and is
    // laid out again, around entry 4 if it is centred.
    if (removed > 0 && std::ranges::none_of(m_items, isWhole)) UnUseAllItems(), InitItems(m_itemNum - 1);
  }
  // A zero step adds entries that now have room, or lays out an emptied list. It also clears the
  // last step, so a running roll ends in the next `Update`.
  OnDrag({}, refreshMode);
}

// Where the last entry meets the first is another place now.
void Brelm3DScrollViewItems::CloseRing() {
  // An emptied ring is laid out again by the `OnDrag` at the end of `SetItemNum`.
  if (FitsView() ? m_items.count() != m_itemNum : m_items.count() > m_itemNum) return UnUseAllItems();
  for (int slot = 0; slot < m_items.count(); ++slot) {
    // Counts on from the first item: cut from 10 entries to 8, a ring showing 6, 7, 8, 9, 0 goes
    // on as 6, 7, 0, 1, 2, and only the last three are filled again.
    const int index = (m_items[0]->m_index + slot) % m_itemNum;
    if (std::exchange(m_items[slot]->m_index, index) != index) Fill(m_items[slot]);
  }
  CompleteRing();
}

void Brelm3DScrollViewItems::Refresh() {
  for (const Ptr<Item>& item : walk(m_items)) Fill(item);
}

void Brelm3DScrollViewItems::Refresh(int start) {
  // A start past the end means the last entry; without entries it is 0, and the loop below does
  // not run.
  const int first = std::max(std::min(start, m_itemNum - 1), 0);
  const bool isWhole = m_isCircle && FitsView();
  // These lay out all entries at once, and what is far from the given one would be out of view.
  if (!isWhole && (m_showType == ScrollViewShowType::Center || m_showType == ScrollViewShowType::Bottom)) {
    UnUseAllItems();
    return InitItems(first);
  }
  // How many present items can be used again. In a list with ends, starting at 8 of 10 leaves two
  // entries; the other items are parked before the ends are filled.
  const int following = isWhole ? m_itemNum : m_isCircle ? m_items.count() : m_itemNum - first;
  int slot = 0;
  for (; slot < std::min(m_items.count(), following); ++slot) {
    m_items[slot]->m_index = (first + slot) % m_itemNum;
    m_items[slot]->m_trans->setLocalPosition(GetItemPos(slot, -1));
    Fill(m_items[slot]);
  }
  while (m_items.count() > slot) UnUse(m_items.count() - 1);
  m_isCircle ? CompleteRing() : FillEnds();
}

void Brelm3DScrollViewItems::SetCenter(int index) { SetNotCircleCenter(std::min(index, m_itemNum - 1)); }

void Brelm3DScrollViewItems::SetNotCircleCenter(int index) {
  if (index != 0 && index != m_itemNum - 1) {
    // An entry that is already wholly in view stays where it is.
    if (IsItemVisible(index, /*all=*/true)) return Refresh();
    // Near an end the list lies against that end, and leaves no room beyond it. Only one that runs upwards stays
    // centred.
    if (m_isReverse) {
      m_showType = ScrollViewShowType::Center;
    } else if (!CheckItemBorder(0, index)) {
      // The type chosen here stays: later layouts and the limits of vertical drags follow it too.
      m_showType = ScrollViewShowType::Top;
    } else {
      m_showType = CheckItemBorder(m_itemNum - 1, index) ? ScrollViewShowType::Center : ScrollViewShowType::Bottom;
    }
  }
  UnUseAllItems();
  InitItems(index);
}

/// With that entry in the middle, the other would reach out of the view.
bool Brelm3DScrollViewItems::CheckItemBorder(int index, int center) const {
  // The half is the outer half of the other item. With a view of 400 and items of 100, an entry
  // one place away reaches 150 and fits, while one two places away reaches 250 and does not.
  return !IsVertical() || m_itemSize.y * (static_cast<float>(std::abs(center - index)) + 0.5f) > m_size.y / 2;
}

void Brelm3DScrollViewItems::SelectIndex(int position) {
  if (position < 0) return;
  m_SelectIndex = position - 1;
  m_isCircle ? UpdateNextIndex() : SetCenter(m_SelectIndex);
  // Reported at once, as nothing rolls here.
  if (m_onRollStopCB) m_onRollStopCB();
}

void Brelm3DScrollViewItems::UpdateNextIndex() {
  // With 10 entries, the biggest item showing 8 and entry 2 wanted, the turn is -6, and items
  // showing 7, 8, 9 go to 1, 2, 3.
  const int turn = m_SelectIndex - GetBigItemIndex();
  for (int slot = 0; turn != 0 && slot < m_items.count(); ++slot) {
    int& index = m_items[slot]->m_index;
    // The second remainder is needed because the first keeps the sign: 1 - 6 gives -5, and then 5.
    index = ((index + turn) % m_itemNum + m_itemNum) % m_itemNum;
    Fill(m_items[slot]);
    MoveItem(slot, {});
  }
}

// ---- What is shown

int Brelm3DScrollViewItems::GetIndex() const {
  // Not always the first item: a ring showing 8, 9, 0, 1 gives 0.
  return m_items.empty() ? 0
                         : std::ranges::min(m_items, {}, [](const Ptr<Item>& item) { return item->m_index; })->m_index;
}

int Brelm3DScrollViewItems::GetBigIndex() const {
  // Compares the scales set by `SetScale`; in a list that does not scale its items they are
  // normally equal, and the first one wins.
  const auto biggest =
      std::ranges::max_element(m_items, {}, [](const Ptr<Item>& item) { return item->m_trans->localScale().x; });
  return m_items.empty() ? -1 : static_cast<int>(biggest - m_items.begin());
}

int Brelm3DScrollViewItems::GetBigItemIndex() const { return m_items.empty() ? -1 : m_items[GetBigIndex()]->m_index; }

Ptr<Brelm3DScrollViewItem> Brelm3DScrollViewItems::GetItemByIndex(int index) const {
  // A ring can show an entry twice, at both borders; the item nearer the front of the list is
  // found.
  const auto found = std::ranges::find(m_items, index, [](const Ptr<Item>& item) { return item->m_index; });
  return found == m_items.end() ? nullptr : *found;
}

}  // namespace brelm
