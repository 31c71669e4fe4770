/*
 * Looks the widget up anew for every read and write instead of keeping a pointer to it; without
 * any the colour reads as black.
 */
#include "engine/ui/tweens/TweenColor.h"

#include "engine/ui/widgets/UiWidget.h"

namespace engine {
namespace {

Ptr<UiWidget> widgetOf(const Component& tween) { return tween.object()->componentInChildren<UiWidget>(true); }

}  // namespace

Color TweenColor::value() const {
  const Ptr<UiWidget> widget = widgetOf(*this);
  return widget ? widget->color() : Color::black;
}
void TweenColor::setValue(const Color& color) {
  if (const Ptr<UiWidget> widget = widgetOf(*this)) widget->setColor(color);
}

}  // namespace engine
