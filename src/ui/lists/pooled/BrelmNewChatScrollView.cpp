#include "ui/lists/pooled/BrelmNewChatScrollView.h"

#include "core/tools/BrelmTools/Scene.h"
#include "engine/physics/BoxCollider.h"
#include "engine/ui/widgets/UiPanel.h"
#include "ui/lists/pooled/BrSVItem.h"
#include "ui/lists/pooled/BrelmDragScrollView.h"

namespace brelm {

namespace {

/// How far around the view items are kept.
constexpr float kChatMargin = 37.5f;

}  // namespace

// ---- Geometry

Vector2 BrelmNewChatScrollView::ChatItem::GetVertexOffset(Vertex vertex) const {
  if (!mBoxCollider) return {};
  const Vector2 toHead(-mBoxCollider->size.x / 2, mBoxCollider->size.y / 2);
  return mBoxCollider->center.xy() + (vertex == Vertex::Head ? toHead : -toHead);
}

Vector2 BrelmNewChatScrollView::ChatItem::GetVertexLocalPosition(Vertex vertex) const {
  return mTrans->localPosition().xy() + GetVertexOffset(vertex);
}

void BrelmNewChatScrollView::ChatItem::Move(const Vector2& way) const {
  mTrans->setLocalPosition(mTrans->localPosition() + Vector3(way));
}

float BrelmNewChatScrollView::Beyond(const ChatItem& item, Vertex itemEdge, Vertex viewEdge) const {
  const Rect view = mUIPanel->localRect();
  const Vector2 head(view.min().x, view.max().y), tail(view.max().x, view.min().y);
  const Vector2 way = m_useItemRoot->localPosition().xy() + item.GetVertexLocalPosition(itemEdge) -
                      (viewEdge == Vertex::Head ? head : tail);
  const float towardsTail = IsVertical() ? -way.y : way.x;
  return viewEdge == Vertex::Tail ? towardsTail : -towardsTail;
}

// ---- Items

std::optional<BrelmNewChatScrollView::ChatItem> BrelmNewChatScrollView::CreateChatItem(const std::string& itemName,
                                                                                       int itemIndex) {
  if (itemName.empty()) {
    Log::warning("CreateChatItem error, itemName is null !");
    return {};
  }
  const Ptr<Transform> item = GetUnUseItem(itemName, itemIndex, false, 0);
  if (!item) return {};
  BrelmTools::SetParent(item, m_useItemRoot);
  item->object()->setActive(true);
  return ChatItem{item, BrelmTools::GetOrAddComponent<BoxCollider>(item->object()), itemName, itemIndex};
}

void BrelmNewChatScrollView::RecycleChatItem(int place) {
  const ChatItem item = m_ShowItemList[place];
  m_ShowItemList.removeAt(place);
  ReturnUseItem(item.mItemName, item.mTrans);
}

bool BrelmNewChatScrollView::Grow(Vertex end, int firstIndex) {
  const bool atTail = end == Vertex::Tail;
  int index = firstIndex;
  // The first item begins at the opposite edge of the view.
  Vector2 joint = Vector2(-ViewSize().x, ViewSize().y) * (atTail ? 0.5f : -0.5f) - m_useItemRoot->localPosition().xy();
  if (!m_ShowItemList.empty()) {
    const ChatItem& neighbour = atTail ? m_ShowItemList.back() : m_ShowItemList.front();
    index = neighbour.mIndex + (atTail ? 1 : -1);
    if (index < 0 || index >= m_ItemCount || Beyond(neighbour, end, end) > kChatMargin) return false;
    joint = neighbour.GetVertexLocalPosition(end);
  }

  const unsigned generation = m_generation;
  const std::optional<ChatItem> item = CreateChatItem(m_GetItemNameCallback(index), index);
  if (!item) return false;
  if (generation != m_generation) {
    ReturnUseItem(item->mItemName, item->mTrans);
    return false;
  }
  const Vector2 place = joint - item->GetVertexOffset(atTail ? Vertex::Head : Vertex::Tail);
  item->Move(IsVertical() ? Vector2(0, place.y) : Vector2(place.x, 0));
  m_ShowItemList.insertAt(atTail ? m_ShowItemList.count() : 0, *item);
  return true;
}

void BrelmNewChatScrollView::UpdateView(int dataIndex) {
  for (int i = m_ShowItemList.count() - 1; i >= 0; --i) {
    const ChatItem& item = m_ShowItemList[i];
    if (std::max(Beyond(item, Vertex::Tail, Vertex::Head), Beyond(item, Vertex::Head, Vertex::Tail)) > kChatMargin)
      RecycleChatItem(i);
  }
  const auto fill = [&](Vertex end, int firstIndex) {
    while (m_ItemCount > 0 && Grow(end, firstIndex)) {
    }
  };
  if (m_isReverse) {
    fill(Vertex::Head, m_ItemCount - 1);
    fill(Vertex::Tail, 0);
  } else {
    fill(Vertex::Tail, dataIndex);
    fill(Vertex::Head, m_ItemCount - 1);
  }
}

// True when the last entry is *in* view, or nearly so. A horizontal list wants it a little inside the edge.
bool BrelmNewChatScrollView::CheckBottomItemOutView() const {
  if (m_ShowItemList.empty()) return true;
  const ChatItem& last = m_ShowItemList.back();
  return last.mIndex == m_ItemCount - 1 && Beyond(last, Vertex::Tail, Vertex::Tail) < (IsVertical() ? 3.75f : -3.75f);
}

void BrelmNewChatScrollView::RefreshScroll(int count, bool reset, int dataIndex) {
  if (!m_useItemRoot) throw InvalidOperation("a list is filled only after Init");
  ++m_generation;
  const bool showsRemoved = !m_ShowItemList.empty() && m_ShowItemList.back().mIndex >= count;
  const bool rebuilds = reset || showsRemoved || (count != m_ItemCount && CheckBottomItemOutView());
  if (rebuilds) {
    reset ? Halt() : OnDisableSpringPosition();
    m_leavesEnd = false;
    while (!m_ShowItemList.empty()) RecycleChatItem(m_ShowItemList.count() - 1);
    m_useItemRoot->setLocalPosition({});
  }
  m_ItemCount = count;
  UpdateView(dataIndex);
  m_needResetBounds |= rebuilds;
}

std::optional<int> BrelmNewChatScrollView::HeldPlace() const {
  for (int i = 0; i < m_ShowItemList.count(); ++i) {
    for (const auto& part : m_ShowItemList[i].mTrans->object()->componentsInChildren<BrelmDragScrollView>()) {
      if (part->IsHeld()) return i;
    }
  }
  return m_dragScrollViewMono->IsHeld() ? std::optional(-1) : std::nullopt;
}

void BrelmNewChatScrollView::RefreshItemByIndex(int index) {
  const int place = m_ShowItemList.empty() ? -1 : std::max(index, -1) - m_ShowItemList.front().mIndex;
  if (place < 0 || place >= m_ShowItemList.count()) return;
  const ChatItem old = m_ShowItemList[place];
  const Vector3 oldSize = old.mBoxCollider->size;

  // Scripts may refresh the whole list from either callback, and the entry with it.
  const unsigned generation = m_generation;
  const std::optional<int> held = HeldPlace();
  const bool showsEnd = CheckBottomItemOutView();
  const bool keepsWhatFollows = held ? *held > place : showsEnd;
  const std::string name = m_GetItemNameCallback(index);
  if (generation != m_generation) return;
  if (name == old.mItemName) {
    if (const auto pool = PoolOf(name)) pool->RunInitCallBack(old.mTrans);
    if (generation != m_generation) return;
  } else {
    const std::optional<ChatItem> item = CreateChatItem(name, index);
    if (!item) return;
    if (generation != m_generation) return ReturnUseItem(name, item->mTrans);
    item->mTrans->setLocalPosition(old.mTrans->localPosition());
    RecycleChatItem(place);
    m_ShowItemList.insertAt(place, *item);
  }

  constexpr float kLeastGrowthSquared = 0.01f;
  const Vector3 growth = m_ShowItemList[place].mBoxCollider->size - oldSize;
  const Vector2 offset = IsVertical() ? Vector2(0, -growth.y) : Vector2(growth.x, 0);
  if (offset.lengthSquared() <= kLeastGrowthSquared) return;
  m_ShowItemList[place].Move(offset / 2);
  for (int i = place + 1; i < m_ShowItemList.count(); ++i) m_ShowItemList[i].Move(offset);
  if (!keepsWhatFollows) {
    m_leavesEnd |= showsEnd;
    return;
  }
  m_useItemRoot->setLocalPosition(m_useItemRoot->localPosition() - Vector3(offset));
  // A finger may pull the list beyond its end, and it comes back by itself when that lets go.
  m_needResetBounds |= !held;
}

void BrelmNewChatScrollView::ClearUsedItems() {
  BrelmScrollViewBase::ClearUsedItems();
  m_ShowItemList.clear();
}

void BrelmNewChatScrollView::Release() {
  BrelmScrollViewBase::Release();
  m_ShowItemList.clear();
  m_ItemCount = 0;
  m_GetItemNameCallback = nullptr;
}

void BrelmNewChatScrollView::onFrame() {
  if (!m_useItemRoot) return;
  const bool wasWhole = IsWhole();
  UpdateView(0);
  if (m_leavesEnd && !HeldPlace()) GoToEnd();
  // Until all entries were back, the way back was that of a full view.
  if (!wasWhole && IsWhole()) m_dragScrollViewMono->BoundsChanged(/*immediate=*/false);
}

void BrelmNewChatScrollView::GoToEnd() {
  m_leavesEnd = false;
  constexpr float kThere = 1;
  while (!m_ShowItemList.empty()) {
    const float way = Beyond(m_ShowItemList.back(), Vertex::Tail, Vertex::Tail);
    if (way < kThere) return;
    m_useItemRoot->setLocalPosition(m_useItemRoot->localPosition() +
                                    (IsVertical() ? Vector3(0, way) : Vector3(-way, 0)));
    // What follows comes in, if there is more.
    UpdateView(0);
  }
}

void BrelmNewChatScrollView::onLateFrame() {
  // The way back is one in the world, where a window that grows from nothing has none yet.
  const bool hasExtent = Along(transform()->scale().xy()) != 0;
  if (!hasExtent || !std::exchange(m_needResetBounds, false)) return;
  // A finger that has let go meanwhile has sent the content elsewhere.
  OnDisableSpringPosition();
  // At the end of a short list more entries come in on the way back, until the first of them stops it.
  for (int ways = 0; ways < 3 && m_dragScrollViewMono->BoundsChanged(true); ++ways) UpdateView(0);
}

// ---- Dragging

Vector2 BrelmNewChatScrollView::CaculateContrainRect(const Vector2& minRect, const Vector2& maxRect,
                                                     const Vector2& minArea, const Vector2& maxArea) {
  // Those that are out of view do not exist, and are not measured.
  const float view = Along(maxArea - minArea);
  const float covered = IsWhole() ? std::min(view, Along(maxRect - minRect)) : view;
  if (IsVertical()) {
    if (maxRect.y < maxArea.y) return {0, maxArea.y - maxRect.y};
    if (minRect.y > minArea.y) return {0, maxArea.y - covered - minRect.y};
  } else {
    if (minRect.x > minArea.x) return {minArea.x - minRect.x, 0};
    if (maxRect.x < maxArea.x) return {minArea.x + covered - maxRect.x, 0};
  }
  return {};
}

Vector2 BrelmNewChatScrollView::CaculateDragOffset(const Vector2& offset) {
  // The finger says anew where the list is to rest.
  m_leavesEnd = false;
  constexpr float kLongestStretch = 0.3f, kLeastGap = 0.375f;
  if (!HasItems()) return {};
  if (m_ShowItemList.empty()) return offset;

  const bool showsHead = IsVertical() ? offset.y < 0 : offset.x > 0;
  const ChatItem& item = showsHead ? m_ShowItemList.front() : m_ShowItemList.back();
  if (item.mIndex != (showsHead ? 0 : m_ItemCount - 1)) return offset;
  const Vertex end = showsHead ? Vertex::Head : Vertex::Tail;
  const float gap = -Beyond(item, end, end);
  if (gap <= kLeastGap) return offset;
  const float view = Along(ViewSize());
  return offset * (1 - clamp01(gap / (view * kLongestStretch)));
}

}  // namespace brelm
