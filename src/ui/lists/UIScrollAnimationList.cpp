/*
 * Drives a carousel by moving the list against its panel's clip offset and deriving each item's
 * scale, turn, fade and place from its distance to the middle. OnInit comes first, since it wires
 * the centring and measures the cell; OnRefresh then fills the list and opens the frame steps. A
 * frame updates the look, the direction and the loop and, unless a drag is on, pulls the centred
 * item to the middle. The steps share basePos, which the grid layout and the loop write, and
 * lastOnClickItem, which OnCenter sets and a refresh clears.
 */
#include "ui/lists/UIScrollAnimationList.h"

#include "core/tools/BrelmTools/Scene.h"
#include "engine/scene/Clock.h"
#include "engine/ui/layout/UiCenterOnChild.h"
#include "engine/ui/layout/UiGrid.h"
#include "engine/ui/layout/UiScrollView.h"
#include "engine/ui/tweens/UiAnimatedAlpha.h"
#include "engine/ui/tweens/UiSpringPanel.h"
#include "engine/ui/widgets/UiPanel.h"

namespace brelm {

namespace {

/// Only items with a panel of their own have one.
void setDepthOfItem(const Ptr<SceneObject>& item, int depth) {
  if (const auto panel = item->component<UiPanel>()) panel->depth = depth;
}

}  // namespace

void UIScrollAnimationList::OnInit(const CenterScaleInitCallBack& onRefresh,
                                   const CenterScaleOnCenterCallBack& onCenter,
                                   const CenterScaleOnLastCenterCallBack& onLastCenter) {
  const auto view = object()->component<UiScrollView>();
  const Ptr<Transform> content = transform()->child(0);
  CenterOnChild = BrelmTools::GetOrAddComponent<UiCenterOnChild>(content->object());
  CenterOnChild->centersWhenEnabled = false;
  CenterOnChild->scrollView = view;
  CenterOnChild->recenter();
  CenterOnChild->onCenter = weakly(this, &UIScrollAnimationList::OnCenter);
  CenterOnChild->onFinished = weakly(this, [this] { isDrag = false; });
  // The flag outlasts the finger: it falls when the centring finishes, when another item becomes
  // the centre, or on a refresh.
  view->onDragStarted = weakly(this, [this] { isDrag = true; });

  // Has to be set before the first use of Along, which picks x or y by it; the panel and cell
  // lengths below depend on that.
  m_isHorizontal = view->movement == UiScrollView::Movement::Horizontal;
  m_panel = view->panel();
  panelOffset = m_panel->clipOffset;
  m_panelLength = Along(Vector3(m_panel->viewSize()));
  OnRefreshCallBack = onRefresh;
  OnCenterCallBack = onCenter;
  OnLastCenterCallBack = onLastCenter;

  if (!mItem) {
    const Ptr<Transform> own = transform()->find("Item");
    mItem = (own ? own : content->find("Item"))->object();
  }
  // Moved out before the loop below, which would otherwise destroy the template with the other
  // children of the content.
  mItem->transform()->setParent(transform());
  mItem->setActive(false);
  // At once: a refresh in the same frame counts the children.
  for (const auto& child : content->children()) {
    if (!child.raw()->isDead()) destroyNow(child->object());
  }
  if (!grid) grid = content->object()->component<UiGrid>();
  m_itemLength = Along({grid->cellWidth, grid->cellHeight});
  initPos = transform()->localPosition().xy();
}

void UIScrollAnimationList::onDestroy() {
  OnRefreshCallBack = OnCenterCallBack = OnLastCenterCallBack = nullptr;
  CenterOnChild = nullptr;
  m_items.clear();
}

Ptr<Transform> UIScrollAnimationList::CloneItem() const {
  const Ptr<SceneObject> item = mItem->clone(CenterOnChild->transform());
  item->transform()->setLocalScale(Vector3::one);
  // Decided per clone: raising alphaValue from 0 later adds no fader to clones that exist already,
  // and Show passes over items without one.
  if (alphaValue > 0) BrelmTools::GetOrAddComponent<UiAnimatedAlpha>(item);
  return item->transform();
}

void UIScrollAnimationList::OnRefresh(int totalCount, int) {
  // OnCenter left this item one above m_itemDepth. It goes back before it is forgotten, since the
  // same object may now serve another index.
  if (lastOnClickItem) {
    setDepthOfItem(lastOnClickItem, m_itemDepth);
  } else if (const auto panel = mItem->component<UiPanel>()) {
    m_itemDepth = panel->depth;
  }
  lastOnClickItem = nullptr;
  isDrag = false;

  const Ptr<Transform> content = CenterOnChild->transform();
  List<Item> items;
  // Children are reused by position: with 5 of them and a count of 3, items 0 to 2 are refreshed
  // and 3 and 4 switched off. A clone raises the child count only to i + 1, so cloning never
  // extends the loop.
  for (int i = 0; i < std::max(totalCount, content->childCount()); ++i) {
    const Ptr<Transform> item = i < content->childCount() ? content->child(i) : CloneItem();
    item->object()->setActive(i < totalCount);
    if (i >= totalCount) continue;
    item->object()->setName(concat("item_", i));
    items.add({item});
    guard([&] { OnRefreshCallBack(item, i); }, item);
  }

  object()->component<UiScrollView>()->stop();
  // Taken anew because MoveList keeps the clip's cross axis from it.
  panelOffset = m_panel->clipOffset;
  MoveList(Vector3(initPos));
  // The layout has to run before the next line, which takes each basePos from its result.
  grid->layOut();
  for (Item& item : items) item.basePos = Along(item.trans->localPosition());
  // Swapped in only now, so a JumpToCenter by index from within a refresh callback still works on
  // the previous items.
  m_items = std::move(items);
  ScaleStep();
  // Asks for one item even if loopCount is 0 or less, because LoopStep indexes m_items without
  // looking at its size.
  isCanLoop = isLoop && totalCount >= std::max(loopCount, 1);
  isInited = true;
}

// The clip goes the opposite way by the same amount, so the window stays put while the content
// moves: a horizontal list at x = -300 gets a clip x of 300.
void UIScrollAnimationList::MoveList(const Vector3& position) {
  transform()->setLocalPosition(position);
  m_panel->clipOffset = m_isHorizontal ? Vector2(-position.x, panelOffset.y) : Vector2(panelOffset.x, -position.y);
}

void UIScrollAnimationList::JumpToCenter(int index) {
  if (index >= 0 && index < m_items.count()) CenterOnChild->center(m_items[index].trans);
}

void UIScrollAnimationList::JumpToCenter(const Ptr<SceneObject>& item) {
  if (CenterOnChild) CenterOnChild->center(item->transform());
}

void UIScrollAnimationList::OnCenter(const Ptr<SceneObject>& item) {
  if (!item || item == lastOnClickItem) return;
  // Stored before the callbacks run, so that one which centres the same item again ends at the
  // check above.
  const Ptr<SceneObject> last = std::exchange(lastOnClickItem, item);
  if (last) {
    setDepthOfItem(last, m_itemDepth);
    if (OnLastCenterCallBack) OnLastCenterCallBack(last->transform(), 1);
  }
  if (OnCenterCallBack) OnCenterCallBack(item->transform(), 1);
  setDepthOfItem(item, m_itemDepth + 1);
  isDrag = false;
}

// ---- A frame

void UIScrollAnimationList::onFrame() {
  if (!isInited) return;
  // The order matters: LoopStep needs the end indexes and shown positions from ScaleStep and the
  // direction from DirectionStep.
  ScaleStep();
  DirectionStep();
  LoopStep();
  if (!isDrag) CenterStep();
}

float UIScrollAnimationList::Distance(const Item& item) const {
  // In a vertical list at -300, an item with a basePos of 450 is 150 / 750 = 0.2 from the middle.
  // Items below it or to its left get negative values.
  return (item.basePos + Along(transform()->localPosition())) / Along({1335, 750});
}

float UIScrollAnimationList::ScaleOf(const Item& item) const {
  constexpr float kSmallest = 0.1f, kAsGoodAsFull = 0.98f;
  // With a scaleValue of 1.8, a distance of 0.2 gives 0.64, and from 0.5 on the floor of 0.1
  // holds. Values above 0.98 become exactly 1, which Show compares against.
  const float scale = std::max(1 - std::abs(Distance(item)) * scaleValue, kSmallest);
  return scale > kAsGoodAsFull ? 1 : scale;
}

// The room that the items nearer to the middle have left by shrinking, and half of its own.
float UIScrollAnimationList::CloseUpShift(const Item& item) const {
  // With cells of 150, vertical items at distances 0.2 and 0.4 have scales of 0.64 and 0.28. The
  // outer one shifts by (0.36 + 0.72 / 2) * 150 = 108, so with the list at 0 it shows at 192
  // instead of 300. The strict comparisons below leave out the item itself.
  const float distance = Distance(item);
  float shrunk = (1 - ScaleOf(item)) / 2;
  for (const Item& other : m_items) {
    const float between = Distance(other);
    if (distance < 0 ? between > distance && between < 0 : between < distance && between > 0)
      shrunk += 1 - ScaleOf(other);
  }
  const float shift = shrunk * m_itemLength;
  return shift < 0.1f ? 0 : shift;
}

void UIScrollAnimationList::ScaleStep() {
  minPosIndex = maxPosIndex = 0;
  for (int i = 0; i < m_items.count(); ++i) {
    Item& item = m_items[i];
    // The sign moves both sides towards the middle. CloseUpShift reads only base positions, so the
    // items can be handled in any order.
    item.shownPos = item.basePos + (Distance(item) < 0 ? 1 : -1) * CloseUpShift(item);
    if (item.basePos < m_items[minPosIndex].basePos) minPosIndex = i;
    if (item.basePos > m_items[maxPosIndex].basePos) maxPosIndex = i;
    if (item.trans) Show(item);
  }
}

void UIScrollAnimationList::Show(const Item& item) const {
  // A list at rest leaves its items alone.
  const float leastChange = isDrag ? 0 : 0.02f;
  const float scale = ScaleOf(item), distance = std::abs(Distance(item));
  Transform& trans = *item.trans;
  if (std::abs(scale - trans.localScale().x) > leastChange) trans.setLocalScale(Vector3::one * scale);
  if (isUsedRote) trans.setLocalRotation(Rotation::euler(0, (1 - scale) * (Distance(item) < 0 ? 90 : -90), 0));

  // Horizontal items do not close up; they follow only the loop.
  const Vector3 place = trans.localPosition();
  if (m_isHorizontal) {
    if (place.x != item.basePos) trans.setLocalPosition({item.basePos, place.y, place.z});
  } else if (std::abs(place.y - item.shownPos) > leastChange) {
    // The sideways part grows with the square of the distance: an offsetValue of 100 and a
    // curveValue of 0.8 give 36 at a distance of 0.5. Both ends bend the same way, as the distance
    // has no sign here.
    trans.setLocalPosition({(distance + curveValue * distance) * (offsetValue * curveValue * distance), item.shownPos});
  }

  if (const auto fader = alphaValue > 0 ? trans.object()->component<UiAnimatedAlpha>() : nullptr)
    fader->alpha = m_isHorizontal && scale == 1 ? 1 : 1 - alphaValue * distance;
}

void UIScrollAnimationList::DirectionStep() {
  const float position = Along(transform()->localPosition());
  // A list that stands still keeps its last direction, so LoopStep still knows which end is the
  // leaving one.
  if (position != m_lastPos) isBigDirection = m_lastPos < position;
  m_lastPos = position;
}

// The item that leaves the view goes to the other end.
void UIScrollAnimationList::LoopStep() {
  if (!isCanLoop) return;
  // Moving up or to the right, the item with the highest basePos leaves. In a panel of 600 it goes
  // once it is shown more than 300 from the middle, and lands one cell before the lowest.
  Item& leaving = m_items[isBigDirection ? maxPosIndex : minPosIndex];
  const Item& otherEnd = m_items[isBigDirection ? minPosIndex : maxPosIndex];
  if (std::abs(Along(transform()->localPosition()) + leaving.shownPos) > m_panelLength / 2)
    leaving.basePos = otherEnd.basePos + (isBigDirection ? -m_itemLength : m_itemLength);
}

void UIScrollAnimationList::CenterStep() {
  constexpr float kCloseEnough = 0.2f, kEasePerSecond = 5;
  if (!lastOnClickItem) return;
  Vector3 position = transform()->localPosition();
  float& along = m_isHorizontal ? position.x : position.y;
  // The list has to stand at minus the item's place: an item at 450 is in the middle when the list
  // is at -450.
  const float target = -Along(lastOnClickItem->transform()->localPosition());
  if (std::abs(along - target) <= kCloseEnough) return;
  LoopStep();
  // The spring aims at where the item was before it grew, and would hold the list half way between the two.
  if (const auto spring = object()->component<UiSpringPanel>())
    (m_isHorizontal ? spring->target.x : spring->target.y) = target;
  // At 60 frames a second this covers about a twelfth of the remaining way per frame, so the list
  // slows down as it arrives.
  along = lerp(along, target, Clock::delta() * kEasePerSecond);
  MoveList(position);
}

}  // namespace brelm
