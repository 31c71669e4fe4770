#include "engine/ui/controls/UiProgressBar.h"

#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/UiPlace.h"
#include "engine/ui/widgets/UiPicture.h"

namespace engine {

Ptr<UiPicture> UiProgressBar::picture() const { return foreground ? foreground : object()->component<UiPicture>(); }

void UiProgressBar::setValue(float value) {
  // Who divides by a limit that is 0 means an empty bar.
  value = value > 0 ? clamp01(value) : 0;
  if (value == value_) return;
  value_ = value;
  if (object() && !object()->isAsleep()) show();
  if (onChange) onChange->call();
}

void UiProgressBar::show() {
  const Ptr<UiPicture> picture = this->picture();
  if (!picture) return;
  const float low = isReversed() ? 1 - value_ : 0;
  if (picture->type() == UiPicture::Type::Filled) {
    picture->setFillAmount(value_);
  } else {
    picture->setDrawnPart(isHorizontal() ? Rect(low, 0, value_, 1) : Rect(0, low, 1, value_));
  }
  if (!thumb) return;
  const Rect rect = picture->localRect();
  const float end = isReversed() ? low : value_;
  const Vector2 share = isHorizontal() ? Vector2(end, 0.5f) : Vector2(0.5f, end);
  const Vector2 place = rect.min() + Vector2::scale(rect.size(), share);
  thumb->setLocalPosition(UiWay(*picture->transform(), thumb->parent().raw())(Vector3(place)));
}

}  // namespace engine
