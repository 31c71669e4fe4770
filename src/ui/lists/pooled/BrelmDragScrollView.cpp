#include "ui/lists/pooled/BrelmDragScrollView.h"

#include "engine/scene/Clock.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/tweens/Springs.h"
#include "engine/ui/tweens/UiSpringPosition.h"
#include "engine/ui/widgets/UiPanel.h"
#include "engine/ui/widgets/UiRoot.h"
#include "ui/lists/pooled/BrelmScrollViewBase.h"
#include "ui/widgets/placement/BrWidgetUtil.h"

namespace brelm {

namespace {

// Strengths of springs.
constexpr float kMomentumDamping = 9, kWheelDamping = 20, kSpringBack = 13;

constexpr float kWheelToMomentum = 20;
constexpr float kLeastMomentum = 0.01f;
/// How much of a step's momentum is taken over at once.
constexpr float kMomentumUptake = 0.67f;
/// Squared, in the world, where a pixel measures some thousandths.
constexpr float kLeastWayBack = 1e-8f;

}  // namespace

void BrelmDragScrollView::onWake() {
  mRoot = UiRoot::of(transform());
  if (!scrollView) scrollView = object()->componentInParents<BrelmScrollViewBase>();
}

// An item that is cleared away under the finger never hears of the release, and would hold the list's spring for good.
void BrelmDragScrollView::onDisable() {
  mPressed = false;
  Halt();
}

void BrelmDragScrollView::onDestroy() {
  scrollView = nullptr;
  m_CaculateBoundFunc = nullptr;
}

void BrelmDragScrollView::onPress(bool pressed) {
  // A finger is also lifted from a page that was hidden under it, which is not to stay pulled out of place.
  if (scrollView && (isActive() || !pressed)) Press(pressed);
}

void BrelmDragScrollView::onDrag(const Vector2& way) {
  if (!isActive() || !scrollView) return;
  // The list may have been filled anew since the press.
  mPressed = true;
  Drag(way);
}

void BrelmDragScrollView::onScroll(float wheel) {
  if (scrollView) Scroll(wheel);
}

Ptr<Transform> BrelmDragScrollView::rootForBounds() const {
  return scrollView ? scrollView->mItemRootTrans() : nullptr;
}

Vector2 BrelmDragScrollView::Axis() const {
  return scrollView->mDirection() == ViewDirection::Horizontal ? Vector2::right : Vector2::up;
}

void BrelmDragScrollView::Move(const Vector2& way) const {
  const Ptr<Transform> root = rootForBounds();
  root->setLocalPosition(root->localPosition() + Vector3(way));
}

void BrelmDragScrollView::Halt() {
  currentMomentum = {};
  mScroll = 0;
}

// ---- The finger and the wheel

void BrelmDragScrollView::Press(bool pressed) {
  if (pressed) mDragStarted = false;
  if (!rootForBounds()) return;
  mPressed = pressed;
  if (pressed) {
    MeasureBounds();
    scrollView->Halt();
  } else if (dragEffect == UiScrollView::DragEffect::MomentumAndSpring) {
    BoundsChanged(false);
  }
}

void BrelmDragScrollView::Drag(const Vector2& delta) {
  if (!rootForBounds() || !scrollView->CanDrag() || !enabled()) return;
  if (smoothDragStart && !std::exchange(mDragStarted, true)) return;

  const Vector2 inUnits = mRoot ? delta * mRoot->pixelSize() : delta;
  const Vector2 offset = scrollView->CaculateDragOffset(Vector2::scale(inUnits, Axis()));
  Move(offset);
  currentMomentum += offset * (momentumAmount * 0.01f * kMomentumUptake);
  if (dragEffect != UiScrollView::DragEffect::MomentumAndSpring && ConstrainToBounds(true)) Halt();
}

void BrelmDragScrollView::Scroll(float delta) {
  if (!isActive()) return;
  if ((mScroll < 0) != (delta < 0)) mScroll = 0;
  mScroll += scrollWheelFactor * delta;
}

// ---- After it

void BrelmDragScrollView::onFrame() {
  // Of the many in a list at most one has something to do.
  const bool isIdle = !mPressed && mScroll == 0 && currentMomentum == Vector2::zero;
  if (isIdle || !rootForBounds()) return;

  const float seconds = Clock::unscaledDelta();
  if (mPressed) {
    scrollView->OnDisableSpringPosition();
  } else if (Glide(seconds)) {
    return;
  }
  mScroll = 0;
  springCarry(currentMomentum, kMomentumDamping, seconds);
}

bool BrelmDragScrollView::Glide(float seconds) {
  currentMomentum += Axis() * (mScroll * kWheelToMomentum);
  mScroll -= mScroll * springShare(kWheelDamping, seconds);
  if (currentMomentum.length() <= kLeastMomentum) return false;

  Move(springCarry(currentMomentum, kMomentumDamping, seconds));
  if (!BoundsChanged(dragEffect == UiScrollView::DragEffect::None)) scrollView->OnDisableSpringPosition();
  return true;
}

// ---- Bounds

void BrelmDragScrollView::MeasureBounds() {
  const Ptr<Transform> root = rootForBounds();
  mBounds =
      m_CaculateBoundFunc ? m_CaculateBoundFunc(root) : BrWidgetUtil::CacluateScrollViewConnectAbsoluteBounds(root);
}

Vector3 BrelmDragScrollView::CalculateConstrainOffset() const {
  const Ptr<Transform> root = rootForBounds();
  if (!root || root->childCount() == 0) return {};
  const auto corners = scrollView->mUIPanel->worldCorners();
  return Vector3(
      scrollView->CaculateContrainRect(mBounds.min().xy(), mBounds.max().xy(), corners[0].xy(), corners[2].xy()));
}

bool BrelmDragScrollView::ConstrainToBounds(bool immediate) {
  const Ptr<Transform> root = rootForBounds();
  if (!root) return false;
  const Vector3 offset = CalculateConstrainOffset();
  if (offset.lengthSquared() <= kLeastWayBack || !m_Spring) return false;

  if (immediate) {
    root->setPosition(root->position() + offset);
  } else {
    // Inside the list, which may be moved or parked on the way.
    const Vector3 target = root->localPosition() + root->parent()->toLocalVector(offset);
    UiSpring::begin<UiSpringPosition>(root->object(), target, kSpringBack)->ignoresTimeScale = true;
  }
  return true;
}

bool BrelmDragScrollView::BoundsChanged(bool immediate) {
  MeasureBounds();
  return ConstrainToBounds(immediate);
}

}  // namespace brelm
