#include "engine/ui/layout/UiDragScrollView.h"

#include "engine/scene/SceneObject.h"
#include "engine/ui/layout/UiScrollView.h"
#include "engine/ui/touch/UiCamera.h"
#include "engine/ui/touch/UiTouch.h"

namespace engine {
namespace {

int idOfTouch() { return UiCamera::currentTouch() ? UiCamera::currentTouch()->id : 0; }

}  // namespace

Ptr<UiScrollView> UiDragScrollView::target() const {
  if (!isActive()) return nullptr;
  return scrollView ? scrollView : object()->componentInParents<UiScrollView>();
}

void UiDragScrollView::onPress(bool pressed) {
  const int touch = idOfTouch();
  if (pressed && !held_) {
    held_ = target();
    touch_ = touch;
    if (held_) held_->press(true, touch);
  } else if (!pressed && touch == touch_) {
    letGo();
  }
}

void UiDragScrollView::onDrag(const Vector2& way) {
  if (held_ && idOfTouch() == touch_) held_->drag(way, touch_);
}

void UiDragScrollView::letGo() {
  if (const Ptr<UiScrollView> view = std::exchange(held_, nullptr)) view->press(false, touch_);
}

void UiDragScrollView::onScroll(float wheel) {
  if (const Ptr<UiScrollView> view = target()) view->scroll(wheel);
}

/// The object may go, or serve another item, under the finger.
void UiDragScrollView::onDisable() { letGo(); }

}  // namespace engine
