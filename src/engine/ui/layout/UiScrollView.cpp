#include "engine/ui/layout/UiScrollView.h"

#include "engine/scene/Clock.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/UiTools.h"
#include "engine/ui/tweens/Springs.h"
#include "engine/ui/tweens/UiSpringPanel.h"
#include "engine/ui/widgets/UiPanel.h"
#include "engine/ui/widgets/UiRoot.h"

namespace engine {
namespace {

constexpr float kFriction = 9, kWheelFriction = 20;
/// Units of momentum for each unit of the wheel.
constexpr float kWheelPower = 20;
constexpr float kSpringStrength = 13;
/// Less than this moves nothing.
constexpr float kLeastMomentum = 0.01f, kLeastWayBack = 0.1f;

/// The way that brings a span back: a longer one has to cover the view, a shorter one to lie in it.
float wayBackInto(float viewLow, float viewHigh, float low, float high) {
  const float atLow = viewLow - low, atHigh = viewHigh - high;
  return high - low > viewHigh - viewLow ? std::min(atLow, 0.0f) + std::max(atHigh, 0.0f)
                                         : std::max(atLow, 0.0f) + std::min(atHigh, 0.0f);
}

/// What the content may fill, as the panel sees it.
Rect viewOf(const UiPanel& panel) {
  Rect view = panel.localRect();
  if (panel.clip != UiPanel::Clip::Soft || !panel.keepsSoftEdgeFree) return view;
  return {view.min() + panel.softness, view.size() - panel.softness * 2};
}

}  // namespace

Ptr<UiPanel> UiScrollView::panel() const { return object()->component<UiPanel>(); }

Vector2 UiScrollView::share() const {
  switch (movement) {
    case Movement::Horizontal:
      return {1, 0};
    case Movement::Vertical:
      return {0, 1};
    case Movement::Unrestricted:
      return {1, 1};
    default:
      return customMovement;
  }
}

// ---- The content

const Bounds& UiScrollView::content() const {
  if (!content_) content_ = UiTools::bounds(*transform(), *transform());
  return *content_;
}

bool UiScrollView::contentFits() const {
  const Vector3 size = content().size();
  const Vector2 view = viewOf(*panel()).size();
  return (!movesHorizontally() || size.x <= view.x) && (!movesVertically() || size.y <= view.y);
}

Vector2 UiScrollView::wayBack() const {
  const Vector3 low = content().min(), high = content().max();
  if (low == high) return {};
  const Vector2 from = viewOf(*panel()).min(), to = viewOf(*panel()).max();
  return {movesHorizontally() ? wayBackInto(from.x, to.x, low.x, high.x) : 0,
          movesVertically() ? wayBackInto(from.y, to.y, low.y, high.y) : 0};
}

// ---- Moving

void UiScrollView::move(const Vector2& way) {
  transform()->setLocalPosition(transform()->localPosition() + Vector3(way));
  panel()->clipOffset -= way;
}

void UiScrollView::showPart(float horizontal, float vertical) {
  stop();
  contentChanged();
  const Vector3 low = content().min(), high = content().max();
  if (low == high) return;
  const Rect view = viewOf(*panel());
  const Vector2 half = view.size() / 2;
  const Vector2 wanted(low.x + half.x + (high.x - low.x - view.width) * horizontal,
                       high.y - half.y - (high.y - low.y - view.height) * vertical);
  const Vector2 way = view.center() - wanted;
  move({movesHorizontally() ? way.x : 0, movesVertically() ? way.y : 0});
}

void UiScrollView::reset() {
  const Vector2 pivot = UiWidget::pointOf(contentPivot);
  showPart(pivot.x, 1 - pivot.y);
}

bool UiScrollView::bringBack(bool atOnce) {
  const Vector2 way = wayBack();
  if (way.length() < kLeastWayBack) return false;
  if (atOnce) {
    move(way);
  } else {
    UiSpring::begin<UiSpringPanel>(object(), transform()->localPosition() + Vector3(way), kSpringStrength);
  }
  return true;
}

void UiScrollView::stopSpring() {
  if (const auto spring = object()->component<UiSpringPanel>()) spring->setEnabled(false);
}

void UiScrollView::stop() {
  stopSpring();
  momentum = {};
  wheel_ = 0;
}

Vector2 UiScrollView::wayToCome() const { return momentum * (60 / kFriction); }

// ---- Touches

void UiScrollView::press(bool pressed, int touch) {
  if (pressed ? heldBy_.has_value() : heldBy_ != touch) return;
  contentChanged();
  if (pressed) {
    heldBy_ = touch;
    stop();
    return;
  }
  heldBy_.reset();
  isMoving_ = true;
  if (keepsContentInside && dragEffect == DragEffect::MomentumAndSpring) bringBack(false);
  if (std::exchange(isDragged_, false) && onDragFinished) onDragFinished();
}

void UiScrollView::drag(const Vector2& way, int touch) {
  if (!isActive() || heldBy_ != touch || (isFixedIfContentFits && contentFits())) return;
  if (!std::exchange(isDragged_, true)) {
    if (onDragStarted) onDragStarted();
    if (ignoresFirstDrag) return;
  }
  const Ptr<UiRoot> root = UiRoot::of(transform());
  const Vector2 step = Vector2::scale(way, share()) * (root ? root->pixelSize() : 1);
  move(step);
  if (dragEffect != DragEffect::None) momentum += step * (momentumAmount * 0.01f * 0.67f);
  if (keepsContentInside && dragEffect != DragEffect::MomentumAndSpring && bringBack(true)) momentum = {};
}

void UiScrollView::scroll(float wheel) {
  if (!isActive() || wheelFactor == 0 || (isFixedIfContentFits && contentFits())) return;
  if (!isMoving_) contentChanged();
  stopSpring();
  // A turn the other way takes effect at once.
  if (wheel_ * wheel < 0) wheel_ = 0;
  wheel_ += wheel * wheelFactor;
  isMoving_ = true;
}

void UiScrollView::onDisable() {
  // It hears no more of the finger, which may have pulled the content out of place.
  comesBack_ |= heldBy_.has_value();
  heldBy_.reset();
  isDragged_ = isMoving_ = false;
  momentum = {};
  wheel_ = 0;
}

void UiScrollView::onLateFrame() {
  if (std::exchange(comesBack_, false) && keepsContentInside) {
    contentChanged();
    bringBack(true);
  }
  const float seconds = Clock::unscaledDelta();
  // A finger that comes to rest before it lets go flings nothing.
  if (heldBy_) springCarry(momentum, kFriction, seconds);
  if (!isMoving_ || heldBy_) return;
  // Turning the wheel up shows what is above or to the left.
  const Vector2 along = movesVertically() ? Vector2::up : Vector2::right;
  momentum -= along * (springCarry(wheel_, kWheelFriction, seconds) * kWheelPower);
  if (momentum.length() > kLeastMomentum) {
    const Vector2 way = springCarry(momentum, kFriction, seconds);
    move(way);
    if (!keepsContentInside) return;
    const bool atOnce = dragEffect != DragEffect::MomentumAndSpring;
    if (!bringBack(atOnce)) {
      // Content that glides back in by itself must not be pulled to the edge.
      stopSpring();
    } else if (atOnce) {
      momentum = {};
    }
    return;
  }
  momentum = {};
  wheel_ = 0;
  const auto spring = object()->component<UiSpringPanel>();
  if (spring && spring->isActive()) return;
  isMoving_ = false;
  if (onStoppedMoving) onStoppedMoving();
}

}  // namespace engine
