#include "engine/ui/controls/UiButton.h"

#include "engine/scene/Clock.h"
#include "engine/scene/Transform.h"

namespace engine {

void UiButton::onPress(bool pressed) {
  if (!isActive()) return;
  isPressed_ = pressed;
  if (pressed && share_ == 0) size_ = shown_ = target()->localScale();
}

void UiButton::onClick() {
  if (isActive() && onClicked) onClicked->call();
}

void UiButton::onFrame() {
  const float wanted = isPressed_ ? 1 : 0;
  if (share_ == wanted) return;
  showPressed(duration > 0 ? moveTowards(share_, wanted, Clock::unscaledDelta() / duration) : wanted);
}

void UiButton::showPressed(float share) {
  // A tween may be at work on the same object: what it has set is the size from now on.
  if (target()->localScale() != shown_) size_ = target()->localScale();
  share_ = share;
  shown_ = size_ * lerp(1, pressedScale, share);
  target()->setLocalScale(shown_);
}

void UiButton::onDisable() {
  isPressed_ = false;
  if (share_ != 0) showPressed(0);
}

}  // namespace engine
