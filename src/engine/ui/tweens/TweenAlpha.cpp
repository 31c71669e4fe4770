/*
 * Looks the UiRect up anew for every read and write, so one replaced in between is found; without
 * any the value reads as 0.
 */
#include "engine/ui/tweens/TweenAlpha.h"

#include "engine/ui/widgets/UiRect.h"

namespace engine {
namespace {

Ptr<UiRect> rectOf(const Component& tween) { return tween.object()->componentInChildren<UiRect>(true); }

}  // namespace

float TweenAlpha::value() const {
  const Ptr<UiRect> rect = rectOf(*this);
  return rect ? rect->alpha() : 0;
}
void TweenAlpha::setValue(const float& alpha) {
  if (const Ptr<UiRect> rect = rectOf(*this)) rect->setAlpha(alpha);
}

}  // namespace engine
