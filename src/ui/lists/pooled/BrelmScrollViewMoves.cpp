/*
 * Moves the item root along the scroll axis, either by limiting what a drag may do or by heading
 * for a target. The move methods mostly just store m_targetPos; onLateFrame then steps towards it
 * frame by frame and calls the callbacks that are due. A target that is not a number means that no
 * move is under way, and a scrollFactor that is not a number means that the move is eased. Limits
 * are worked out as a distance from m_cameraStartPos towards the end, which lets both directions
 * share the arithmetic.
 */
#include "core/time/ActorClock.h"
#include "engine/scene/Clock.h"
#include "engine/scene/Transform.h"
#include "ui/lists/pooled/BrelmScrollView.h"

/// How the grid list moves. Towards its end a vertical one raises the item root, a horizontal one moves it to the left.
namespace brelm {

namespace {

/// Clears it first: it may set its own successor.
void callOnce(Delegate<void()>& callback) {
  if (const auto due = std::exchange(callback, nullptr)) due();
}

/// Where the bounds cross, the lower one counts. Bounds that are no numbers hold nothing.
float heldTo(float value, float low, float high) {
  // Comparisons with NaN are false, so such bounds let the value through. std::clamp would not do
  // here, as it is undefined for crossed bounds.
  return value < low || high < low ? low : value > high ? high : value;
}

}  // namespace

float BrelmScrollView::RootPos() const { return Along(m_useItemRoot->localPosition().xy()); }

void BrelmScrollView::SetRootPos(float position) {
  Vector3 place = m_useItemRoot->localPosition();
  (IsVertical() ? place.y : place.x) = position;
  m_useItemRoot->setLocalPosition(place);
}

// With the start at 100, content 900 long and a view of 400, there is room for 500: a vertical
// root at 700 is brought to 600. Content shorter than the view has no room and belongs at the
// start.
float BrelmScrollView::RootPosInside() const {
  const float onwards = IsVertical() ? 1 : -1, start = Along(m_cameraStartPos.xy());
  const float room = std::max(m_scrollGrid.GetBottomPos() - Along(ViewSize()), 0.0f);
  return start + std::clamp((RootPos() - start) * onwards, 0.0f, room) * onwards;
}

void BrelmScrollView::HoldInside() {
  // While m_limitDragCamera is on, onLateFrame holds the root between bounds of its own.
  if (!m_limitDragCamera) SetRootPos(RootPosInside());
}

// ---- Dragging

// By the length of the list: the lines that exist at the moment do not reach to its ends.
Vector2 BrelmScrollView::CaculateContrainRect(const Vector2&, const Vector2&, const Vector2&, const Vector2&) {
  const float way = m_IsCaluatePos ? RootPosInside() - RootPos() : 0;
  const Vector3 inWorld = transform()->toWorldVector(IsVertical() ? Vector3(0, way) : Vector3(way, 0));
  CheckSlideOver();
  return inWorld.xy();
}

void BrelmScrollView::CheckSlideOver() {
  constexpr float kPause = 2, kFarOver = 100;
  if (!m_onSlideOverCall) return;
  const double now = ActorClock::Now().scalarD();
  if (now - m_lastSlideOverTime <= kPause) return;
  // With a bottom of 1000 and an area size of 400, a vertical list has to be raised beyond 900. A
  // horizontal one skips this test.
  const float end = m_scrollGrid.GetBottomPos() - m_scrollGrid.GetAreaSize() / 2;
  if (IsVertical() && RootPos() <= std::max(m_cameraStartPos.y, end + kFarOver)) return;
  // Noted before the call, so that a callback leading back here runs into the pause.
  m_lastSlideOverTime = now;
  m_onSlideOverCall();
}

Vector2 BrelmScrollView::CaculateDragOffset(const Vector2& offset) {
  if (!HasItems()) return {};
  if (m_canDrogOut) return offset;

  // Counted from the start towards the end.
  const float onwards = IsVertical() ? 1 : -1;
  const float here = (RootPos() - Along(m_cameraStartPos.xy())) * onwards, step = Along(offset) * onwards;
  const float end = m_scrollGrid.GetBottomPos() - Along(ViewSize());
  float allowed = step;
  // Towards the start at most the way already gone is allowed: 30 from the start, a step of -50
  // becomes -30. With the end at 500, a step of 50 from 480 becomes 20. If the content is shorter
  // than the view, end is negative and the list stays at its start.
  if (step < 0) {
    allowed = std::max(step, -here);
  } else if (std::abs(here + step) > end) {
    allowed = std::max(end, 0.0f) - here;
  }
  return IsVertical() ? Vector2(offset.x, allowed) : Vector2(-allowed, offset.y);
}

// ---- Moves

void BrelmScrollView::onLateFrame() {
  if (!m_useItemRoot) return;
  if (m_limitDragCamera) {
    const Vector3 place = m_useItemRoot->localPosition();
    m_useItemRoot->setLocalPosition({heldTo(place.x, m_limitMin, m_limitMax), place.y, place.z});
  }
  // A pending reset suspends the move but keeps its target.
  if (std::isnan(m_targetPos) || m_resetCamera) return;

  StepToTarget();
  if (std::isnan(m_targetPos)) callOnce(CameraMoveToCallback);
  // Zero marks the distance as reached; StepToTarget sets it once less than that distance is left.
  if (m_cameraCallBackDistance == 0) callOnce(CameraMoveToCallbackByDistance);
}

void BrelmScrollView::StepToTarget() {
  constexpr float kEasePerSecond = 10;
  const float closeEnough = IsVertical() ? 5 : 1;
  const float distance = std::abs(m_targetPos - RootPos());
  if (m_cameraCallBackDistance > distance) m_cameraCallBackDistance = 0;

  // An eased step covers a share of what is left, a fifth at 0.02 seconds per frame, and would
  // never quite arrive. The move therefore counts as over once it is close enough.
  if (distance > closeEnough) {
    if (std::isnan(scrollFactor)) return SetRootPos(lerp(RootPos(), m_targetPos, Clock::delta() * kEasePerSecond));
    // The step may be that of an earlier move, which went the other way.
    const float step = std::copysign(scrollFactor, m_targetPos - RootPos());
    // From 30 away, a step of 8 leaves 22, 14 and 6; the last step lands on the target instead of
    // passing it.
    if (distance > std::abs(step)) return SetRootPos(RootPos() + step);
    SetRootPos(m_targetPos);
  }
  m_targetPos = scrollFactor = NAN;
}

void BrelmScrollView::MoveTo(const Ptr<Transform>& item) {
  // The grid answers with the place to look at; the root has to go the opposite way to bring it
  // into view.
  if (item) m_targetPos = -m_scrollGrid.GetCameraPosByTrans(item);
}

void BrelmScrollView::MoveTo(const std::string& name, int number, bool ignoreLimit) {
  m_targetPos = -m_scrollGrid.GetCameraPosByNameAndIndex(name, number, ignoreLimit);
}

float BrelmScrollView::ScrollCameraMoveTo(const std::string& name, int number, bool ignoreLimit, float speed,
                                          const Ptr<Object>& onArrival) {
  MoveTo(name, number, ignoreLimit);
  const float distance = std::abs(m_targetPos - RootPos());
  if (distance > 0) scrollFactor = speed;
  SetCameraMoveToCallback(onArrival);
  // For an item that is not there the target is not a number and onLateFrame would not get to the
  // callback, so it is called here. The distance returned is then not a number either.
  if (std::isnan(m_targetPos)) callOnce(CameraMoveToCallback);
  return distance;
}

void BrelmScrollView::ScrollCameraImmediately(const std::string& name, int number, bool ignoreLimit) {
  scrollFactor = NAN;
  const float target = -m_scrollGrid.GetCameraPosByNameAndIndex(name, number, ignoreLimit);
  if (std::isnan(target)) return;
  if (!m_IsCaluatePos) FixInitOffset();
  // A reset still pending would take the list back to its start and undo the jump.
  m_resetCamera = m_isRefilled = false;
  SetRootPos(target);
  m_targetPos = NAN;
  UpdateGrid();
}

void BrelmScrollView::SetCameraCallBackByDistance(const Ptr<Object>& function, float distance) {
  Keep(CameraMoveToCallbackByDistance, function);
  m_cameraCallBackDistance = distance;
}

void BrelmScrollView::DragCameraMoveToNext(int direction, int minCount) {
  if (!m_needDragToNext || m_itemCount < minCount) return;
  const float onwards = IsVertical() ? 1 : -1, start = Along(m_cameraStartPos.xy());
  const float next =
      (RootPos() - start) * onwards + m_scrollGrid.GetItemSize(m_defaultName) * static_cast<float>(direction);
  // At 300 with items of 300, a content length of 1200 and a view of 600, one item on leads to
  // 600, and the next step stays there.
  m_targetPos = start + heldTo(next, 0, m_useItemsLength - Along(ViewSize())) * onwards;
}

void BrelmScrollView::MoveToPosition(const std::string& name, int number, float extraOffset, const Ptr<Object>& onNear,
                                     bool, float distance) {
  // Old limits must not hold the root back on its way to the new item.
  m_limitDragCamera = m_canDrag = false;
  const float centered = -m_scrollGrid.GetItemPosByIndex(name, number);
  m_targetPos = centered - extraOffset;
  // An item of 900 in a view of 600 may be dragged 150 to either side. With its middle at 500 and
  // no extra offset, the root stays between -650 and -350. The centered place is always within the
  // bounds, whatever the extra offset.
  const float overhang = std::max(m_scrollGrid.GetItemSize(name) - ViewSize().x, 0.0f) / 2;
  m_limitMin = std::min(m_targetPos - overhang, centered);
  m_limitMax = std::max(m_targetPos + overhang, centered);
  SetCameraCallBackByDistance(onNear, distance);
}

}  // namespace brelm
