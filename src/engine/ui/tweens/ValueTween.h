#pragma once
#include "engine/ui/tweens/Tween.h"

namespace engine {

/// A tween that leads one value from `from` to `to`. A curve or method that overshoots takes the value along.
template <class T>
class ValueTween : public Tween {
 public:
  T from{}, to{};

  virtual T value() const = 0;
  virtual void setValue(const T& value) = 0;
  void setStartToCurrentValue() override { from = value(); }
  void setEndToCurrentValue() override { to = value(); }

 protected:
  ValueTween() = default;
  ValueTween(const T& from, const T& to) : from(from), to(to) {}
  void onUpdate(float factor, bool) override { setValue(from + (to - from) * factor); }
};

/// Leads a value of an object from what it is now to another one: `tweenTo<TweenAlpha>(object, 0.5f, 0)`. Without a
/// duration it is there at once.
template <class Kind, class T>
Ptr<Kind> tweenTo(const Ptr<SceneObject>& object, float duration, const T& to) {
  const Ptr<Kind> tween = Tween::begin<Kind>(object, duration);
  tween->from = tween->value();
  tween->to = to;
  if (duration <= 0) {
    tween->sample(1, true);
    tween->setEnabled(false);
  }
  return tween;
}

}  // namespace engine
