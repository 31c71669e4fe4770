/*
 * Carries a widget's whole-number size as floats, and looks for the widget on the object itself
 * only.
 */
#include "engine/ui/tweens/TweenSize.h"

#include <cmath>

#include "engine/ui/widgets/UiWidget.h"

namespace engine {

Vector2 TweenSize::value() const {
  const auto widget = object()->component<UiWidget>();
  return widget ? Vector2(static_cast<float>(widget->width()), static_cast<float>(widget->height())) : Vector2();
}
void TweenSize::setValue(const Vector2& size) {
  const auto widget = object()->component<UiWidget>();
  if (!widget) return;
  // Rounded first, since truncating alone would make 99 of 99.9.
  widget->setSize(truncateTo<int>(std::nearbyint(size.x)), truncateTo<int>(std::nearbyint(size.y)));
}

}  // namespace engine
