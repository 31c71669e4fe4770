#include "engine/ui/UiDragScrollView.h"

#include "engine/scene/SceneObject.h"
#include "engine/ui/UiCamera.h"
#include "engine/ui/UiScrollView.h"
#include "engine/ui/UiTouch.h"

namespace engine {

Ptr<UiScrollView> UiDragScrollView::target() const {
  if (!isActive()) return nullptr;
  return scrollView ? scrollView : object()->componentInParents<UiScrollView>();
}

void UiDragScrollView::onPress(bool pressed) {
  if (pressed) {
    held_ = target();
    touch_ = UiCamera::currentTouch() ? UiCamera::currentTouch()->id : 0;
  }
  if (held_) held_->press(pressed, touch_);
  if (!pressed) held_ = nullptr;
}

void UiDragScrollView::onDrag(const Vector2& way) {
  if (held_) held_->drag(way, touch_);
}

void UiDragScrollView::onScroll(float wheel) {
  if (const Ptr<UiScrollView> view = target()) view->scroll(wheel);
}

/// The object may go, or serve another item, under the finger.
void UiDragScrollView::onDisable() {
  if (held_) onPress(false);
}

}  // namespace engine
