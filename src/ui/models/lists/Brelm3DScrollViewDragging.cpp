/*
 * Moves the items of a list and lets them roll on after the finger. Every movement goes through
 * `OnDrag`, which cuts the step into parts; each part shifts the items, parks those that have left
 * the view and adds entries at the open ends. `Update` runs the phases after release: a roll that
 * slows down and, in a horizontal list, a snap that follows it. Both phases keep their step in
 * `m_lastDragDelta`, which `OnDrag` also writes, and both finish in `OnScrollEnd`.
 */
#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/scene/Clock.h"
#include "engine/scene/Transform.h"
#include "ui/models/lists/Brelm3DScrollViewItems.h"

namespace brelm {

// ---- A step

void Brelm3DScrollViewItems::MoveItem(int slot, const Vector2& step) {
  // A callback may have emptied the list.
  if (slot < 0 || slot >= m_items.count()) return;
  Item& item = *m_items[slot];
  item.m_trans->setLocalPosition(item.m_trans->localPosition() + PlaceAt(Along(step)));
  IsItemVisible(item.m_trans->localPosition(), /*all=*/false) ? SetScale(item) : UnUse(slot);
}

void Brelm3DScrollViewItems::OnDrag(Vector2 step, int refreshMode) {
  m_lastDragDelta = step;
  m_restedFor = 0;
  // By no more than an item at a time, or those in use would all leave the view before others could join them.
  const float items = std::abs(Along(step)) / std::max(Along(m_itemSize), 1.0f);
  // With items of 100, a step of 250 becomes three parts of about 83. A zero step still makes one
  // part, which `SetItemNum` relies on to fill the ends.
  const int parts = std::max(truncateTo<int>(std::ceil(items)), 1);
  for (int part = 0; part < parts; ++part) DragPart(step / static_cast<float>(parts), refreshMode);
}

void Brelm3DScrollViewItems::DragPart(Vector2 step, int refreshMode) {
  if (m_items.empty()) return InitItems();
  // `CanDrag` may shorten a vertical step, so the items move by what it leaves in `step`.
  if (!m_isCircle && !CanDrag(step)) return;
  // Backwards, because `MoveItem` may take the item at this slot out of the list, which shifts
  // only the slots already done.
  for (int slot = m_items.count() - 1; slot >= 0; --slot) {
    MoveItem(slot, step);
    if (!m_isCircle && refreshMode == kFillAll && slot < m_items.count()) Fill(m_items[slot]);
  }
  if (m_isCircle) {
    // One new item is enough, since a part is no longer than an item.
    FillRing(Along(step), refreshMode);
  } else {
    FillEnds();
  }
}

bool Brelm3DScrollViewItems::CanDrag(Vector2& step) const {
  if (m_itemNum < 1) return false;
  if (m_items.empty() || Along(step) == 0) return true;
  if (IsVertical()) return CanDragVertical(step.y);
  // The place of an outermost item that just touches the border: 150 for a view of 400 and items
  // of 100. `FillEnds` adds neighbours up to the border, so a first item at the right of -150 has
  // no entry before it, and a step to the right is refused.
  const float outermost = (m_size.x - m_itemSize.x) / 2;
  return step.x > 0 ? PlaceOf(*m_items.front()) < -outermost : PlaceOf(*m_items.back()) > outermost;
}

bool Brelm3DScrollViewItems::CanDragVertical(float& step) const {
  // Makes room for the entry above an item that stands just at the limit.
  constexpr float kNudge = 5;
  const bool isCentered = m_showType == ScrollViewShowType::Center, isUpwards = isCentered && m_isReverse;
  const float limit = isCentered ? 0 : (m_size.y - m_itemSize.y) / 2;
  if (step > 0) {
    // How far the lowest item may still rise. With a limit of 150 and that item at -230 there is
    // room for 80, so a step of 100 is cut to 80. `FillEnds` then adds the next entry below, which
    // gives the next part room again.
    const float room = -limit - PlaceOf(isUpwards ? *m_items.front() : *m_items.back());
    if (room <= 0) return false;
    step = std::min(step, room);
    return true;
  }
  const float room = limit - PlaceOf(isUpwards ? *m_items.back() : *m_items.front());
  if (room >= 0) {
    if (m_items.front()->m_index == 0) return false;
    step = kNudge;
  } else if (step < room) {
    step = isUpwards ? 0 : room;
  }
  return true;
}

void Brelm3DScrollViewItems::DragToEnd() {
  constexpr Vector2 kLeap(11111, 11111);
  const auto standing = [&] { return std::pair(m_items.back()->m_index, PlaceOf(*m_items.back())); };
  if (m_isCircle || m_items.empty()) return;
  for (;;) {
    // Index and place are compared together: after a move by exactly one item the last place can
    // be the same, with another entry in it.
    const auto before = standing();
    // A horizontal step is not cut for us, and a whole leap would throw all items out of the view.
    const float room = (m_itemSize.x - m_size.x) / 2 - PlaceOf(*m_items.front());
    OnDrag(IsVertical() ? kLeap : Vector2(std::max(room, 0.0f), 0), kFillNew);
    if (m_items.empty() || standing() == before) return;
  }
}

// ---- The open end

bool Brelm3DScrollViewItems::OpensAtFirst(float step) const {
  return IsVertical() ? (step < 0) != m_isReverse : step > 0;
}

Vector3 Brelm3DScrollViewItems::PlaceBeyond(bool first) const {
  // Whether places grow with the indices: to the right in a horizontal list, upwards in a reversed
  // vertical one.
  const bool indicesRise = !IsVertical() || m_isReverse;
  const float way = first == indicesRise ? -Along(m_itemSize) : Along(m_itemSize);
  return PlaceAt(PlaceOf(first ? *m_items.front() : *m_items.back()) + way);
}

bool Brelm3DScrollViewItems::FillRing(float step, int refreshMode) {
  if (m_items.empty() || step == 0) return false;
  const bool first = OpensAtFirst(step);
  const Item& outer = first ? *m_items.front() : *m_items.back();
  // The end is open on the side that the items move away from.
  const float outwards = step > 0 ? -PlaceOf(outer) : PlaceOf(outer);
  if (outwards + Along(m_itemSize) / 2 >= Along(m_size) / 2) return false;
  // Adding `m_itemNum - 1` steps back without a negative remainder: of 5 entries, 4 comes before
  // 0, and 0 follows 4.
  const int index = (outer.m_index + (first ? m_itemNum - 1 : 1)) % m_itemNum;
  AddItem(first ? 0 : m_items.count(), PlaceBeyond(first), index, refreshMode > kFillNothing);
  return true;
}

void Brelm3DScrollViewItems::FillEnds() {
  for (const bool first : {true, false}) {
    // Checked anew each time, since the callback run by `AddItem` may empty the list, and
    // `PlaceBeyond` needs an item at the end.
    while (!m_items.empty()) {
      const int index = first ? m_items.front()->m_index - 1 : m_items.back()->m_index + 1;
      const Vector3 position = PlaceBeyond(first);
      if (index < 0 || index >= m_itemNum || !IsItemVisible(position, /*all=*/false)) break;
      AddItem(first ? 0 : m_items.count(), position, index, /*fills=*/true);
    }
  }
}

// ---- After the finger

void Brelm3DScrollViewItems::OnDragStart() {
  // Leaving the rolling states is what stops a roll or snap under the finger.
  m_dragStatus = Brelm3DScrollViewState::DragStart;
  m_restedFor = 0;
}

void Brelm3DScrollViewItems::OnDragEnd() {
  constexpr float kRest = 0.1f;
  m_dragStatus = Brelm3DScrollViewState::DragEnd;
  // A finger that has come to rest flings nothing; only the way that it went still counts.
  if (m_restedFor > kRest) m_lastDragDelta = m_lastDragDelta.normalized();
}

void Brelm3DScrollViewItems::Update() {
  if (m_dragStatus == Brelm3DScrollViewState::DragStart) m_restedFor += Clock::unscaledDelta();
  // Comes first, so that the phase it chooses takes its first step in the same frame.
  if (m_dragStatus == Brelm3DScrollViewState::DragEnd) UpdateDragEnd();
  if (m_dragStatus == Brelm3DScrollViewState::AutoDrag_Speed) {
    UpdateDrag_Speed();
  } else if (m_dragStatus == Brelm3DScrollViewState::AutoDrag_Time) {
    UpdateDrag_Time();
  } else if (m_dragStatus == Brelm3DScrollViewState::Select_Index) {
    UpdateNextIndex();
  }
}

void Brelm3DScrollViewItems::UpdateDragEnd() {
  constexpr float kFastestVertical = 100;
  // At most 100, which `AccelerationSpeed` uses up in 0.4 seconds.
  if (IsVertical()) m_lastDragDelta.y = std::clamp(m_lastDragDelta.y, -kFastestVertical, kFastestVertical);
  if (IsVertical() || std::abs(m_lastDragDelta.x) > MoveSpeed) {
    m_dragStatus = Brelm3DScrollViewState::AutoDrag_Speed;
  } else if (m_lastDragDelta.x != 0 && m_dragLeftTime < 0) {
    StartSnap();
  }
}

void Brelm3DScrollViewItems::StartSnap() {
  constexpr float kNowhere = std::numeric_limits<float>::infinity();
  float left = kNowhere, right = kNowhere;
  for (const Ptr<Item>& item : m_items) {
    const float x = PlaceOf(*item);
    // An item exactly in the middle counts for neither side. If both distances are equal, the
    // direction of the last step decides.
    if (x < 0) left = std::min(left, -x);
    if (x > 0) right = std::min(right, x);
  }
  if (left == kNowhere && right == kNowhere) return OnScrollEnd();
  const bool takesLeft = left == right ? m_lastDragDelta.x > 0 : left < right;
  m_lastDragDelta.x = takesLeft ? MoveSpeed : -MoveSpeed;
  // The number of steps times the length of this frame: 80 units are two steps, or 0.04 seconds at
  // 0.02 a frame.
  m_dragLeftTime = std::min(left, right) / MoveSpeed * Clock::delta();
  m_dragStatus = Brelm3DScrollViewState::AutoDrag_Time;
}

void Brelm3DScrollViewItems::UpdateDrag_Speed() {
  Vector2 step = m_lastDragDelta;
  float& speed = IsVertical() ? step.y : step.x;
  const bool wasPositive = speed > 0;
  // `speed` refers into `step`, and `OnDrag` stores that as `m_lastDragDelta`, so the next frame
  // goes on from the reduced value. Frames of 0.02 seconds take off 5 each.
  speed += (wasPositive ? -AccelerationSpeed : AccelerationSpeed) * Clock::delta();
  if (wasPositive ? speed <= 0 : speed >= 0) return OnScrollEnd();
  OnDrag(step, kFillNew);
  // Slow enough to snap: the next `Update` finds `DragEnd` and calls `StartSnap`.
  if (!IsVertical() && std::abs(speed) <= MoveSpeed) m_dragStatus = Brelm3DScrollViewState::DragEnd;
}

void Brelm3DScrollViewItems::UpdateDrag_Time() {
  if (m_dragLeftTime > 0) {
    m_dragLeftTime -= Clock::delta();
    OnDrag(m_lastDragDelta, kFillNew);
  }
  if (m_dragLeftTime <= 0) OnScrollEnd();
}

void Brelm3DScrollViewItems::OnScrollEnd() {
  // The state is reset before the callback, so a drag that the callback starts is not overwritten.
  // A time below 0 is also what `UpdateDragEnd` requires for the next snap.
  m_dragStatus = Brelm3DScrollViewState::None;
  m_lastDragDelta = {};
  m_dragLeftTime = -1;
  if (m_onRollStopCB) m_onRollStopCB();
}

}  // namespace brelm
