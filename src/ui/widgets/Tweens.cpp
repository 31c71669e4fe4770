/*
 * Starts the tweens and connects them with what they move: a delegate, the text of a label, the
 * value of a bar or the active state of an object. `Begin` sets up the ends, and the steps then
 * write to the target through `setValue`. Label and bar are looked up at every read and write, so
 * nothing here holds on to them.
 */
#include "ui/widgets/Tweens.h"

#include <cmath>

#include "core/tools/BrelmTools/Scene.h"
#include "engine/ui/controls/UiProgressBar.h"
#include "engine/ui/text/UiLabel.h"

namespace brelm {

namespace {

// Both ends are set before anything is sampled. Without a duration the end value is written right
// here and the tween is switched off.
template <class Kind, class T>
Ptr<Kind> beginBetween(const Ptr<SceneObject>& object, float duration, T from, T to) {
  const Ptr<Kind> tween = Tween::begin<Kind>(object, duration);
  tween->from = from;
  tween->to = to;
  if (duration <= 0) {
    tween->sample(1, true);
    tween->setEnabled(false);
  }
  return tween;
}

}  // namespace

Ptr<TweenFloat> TweenFloat::Begin(const Ptr<SceneObject>& object, float duration, float from, float to,
                                  const Setter& setter, const Getter& getter) {
  // The setter has to be in place first: with a duration of 0 `beginBetween` samples at once and
  // would find no setter to call.
  const auto tween = BrelmTools::GetOrAddComponent<TweenFloat>(object);
  tween->settter = setter;
  tween->getter = getter;
  return beginBetween<TweenFloat>(object, duration, from, to);
}

void TweenFloat::setValue(const float& value) {
  if (settter) settter(value);
}

void TweenFloat::onDestroy() {
  Tween::onDestroy();
  settter = nullptr;
  getter = nullptr;
}

Ptr<TweenScore> TweenScore::Begin(const Ptr<SceneObject>& object, float duration, float to) {
  return tweenTo<TweenScore>(object, duration, to);
}

float TweenScore::value() const {
  float number = 0;
  if (const auto label = object()->component<UiLabel>()) parseNumber(label->text(), number);
  return number;
}

void TweenScore::setValue(const float& value) {
  // Rounding comes before the cut to an integer, so 41.6 shows as 42 and not as 41.
  if (const auto label = object()->component<UiLabel>()) label->setText(concat(truncateTo<int64_t>(std::round(value))));
}

Ptr<TweenSlider> TweenSlider::Begin(const Ptr<SceneObject>& object, float duration, float fill) {
  return tweenTo<TweenSlider>(object, duration, fill);
}

float TweenSlider::value() const {
  const auto bar = object()->component<UiProgressBar>();
  return bar ? bar->value() : 0;
}

void TweenSlider::setValue(const float& value) {
  if (const auto bar = object()->component<UiProgressBar>()) bar->setValue(value);
}

Ptr<TweenActive> TweenActive::Begin(const Ptr<SceneObject>& object, float duration, bool from, bool to) {
  return beginBetween<TweenActive>(object, duration, from, to);
}

bool TweenActive::value() const { return go && go->activeSelf(); }

void TweenActive::setValue(bool active) const { BrelmTools::SetActive(go, active); }

}  // namespace brelm
