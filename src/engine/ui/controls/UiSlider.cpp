#include "engine/ui/controls/UiSlider.h"

#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/touch/UiCamera.h"
#include "engine/ui/touch/UiTouch.h"
#include "engine/ui/widgets/UiPicture.h"

namespace engine {
namespace {

/// On the thumb: hands its touches on to the slider.
class Thumb : public Component, public UiEventReceiver {
 public:
  Ptr<UiSlider> slider;
  void onDrag(const Vector2& way) override { slider->onDrag(way); }
};

}  // namespace

void UiSlider::onWake() {
  UiProgressBar::onWake();
  if (!thumb || thumb->object() == object()) return;
  Ptr<Thumb> handle = thumb->object()->component<Thumb>();
  if (!handle) handle = thumb->object()->addComponent<Thumb>();
  handle->slider = this;
}

void UiSlider::onPress(bool pressed) {
  if (pressed) followTouch();
}
void UiSlider::onDrag(const Vector2&) { followTouch(); }

void UiSlider::followTouch() {
  const Ptr<UiPicture> picture = this->picture();
  const Ptr<UiTouch>& touch = UiCamera::currentTouch();
  Vector2 place;
  if (!isActive() || !picture || !touch || !touch->placeOn(*picture->transform(), place)) return;
  const Rect rect = picture->localRect();
  const float share = isHorizontal() ? (place.x - rect.x) / rect.width : (place.y - rect.y) / rect.height;
  setValue(isReversed() ? 1 - share : share);
}

}  // namespace engine
