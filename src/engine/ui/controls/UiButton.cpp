#include "engine/ui/controls/UiButton.h"

#include "engine/scene/Clock.h"
#include "engine/scene/Transform.h"

namespace engine {

void UiButton::onPress(bool pressed) {
  if (!isActive()) return;
  isPressed_ = pressed;
  if (pressed && share_ == 0) size_ = (scaleTarget ? scaleTarget : transform())->localScale();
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
  share_ = share;
  (scaleTarget ? scaleTarget : transform())->setLocalScale(size_ * lerp(1, pressedScale, share));
}

void UiButton::onDisable() {
  isPressed_ = false;
  if (share_ != 0) showPressed(0);
}

}  // namespace engine
