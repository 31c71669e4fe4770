#include "engine/ui/tweens/Tween.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Text.h"
#include "engine/scene/Clock.h"

namespace engine {
namespace {

/// Falls to 1 and springs back three times, less high each time.
float bounceOut(float share) {
  struct Arc {
    float end, lowest, height;
  };
  static constexpr Arc kArcs[] = {
      {1 / 2.75f, 0, 0}, {2 / 2.75f, 1.5f / 2.75f, 0.75f}, {2.5f / 2.75f, 2.25f / 2.75f, 0.9375f}};
  static constexpr Arc kLast = {1, 2.625f / 2.75f, 0.984375f};
  const auto* found = std::find_if(std::begin(kArcs), std::end(kArcs), [&](const Arc& arc) { return share < arc.end; });
  const Arc& arc = found == std::end(kArcs) ? kLast : *found;
  return 7.5625f * (share - arc.lowest) * (share - arc.lowest) + arc.height;
}

using Bend = float (*)(float share);
/// In the order of Tween::Method.
constexpr Bend kMethods[] = {
    [](float share) { return share; },
    [](float share) { return 1 - std::cos(share * kPi / 2); },
    [](float share) { return std::sin(share * kPi / 2); },
    [](float share) { return (1 - std::cos(share * kPi)) / 2; },
    [](float share) { return 1 - bounceOut(1 - share); },
    &bounceOut,
};

}  // namespace

float Tween::step() const noexcept {
  // What takes no time is through with the next frame, however short that is.
  const float step = duration > 0 ? 1 / duration : 1e6f;
  return isForward_ ? step : -step;
}

bool Tween::isThrough() const noexcept { return style == Style::Once && (isForward_ ? factor_ >= 1 : factor_ <= 0); }

void Tween::wait() {
  waited_ = 0;
  waitsSince_ = Clock::frameCount();
}

void Tween::begin(float duration, float delay) {
  this->duration = duration;
  this->delay = delay;
  factor_ = 0;
  isForward_ = true;
  wait();
  setEnabled(true);
}

void Tween::play(bool forward) {
  isForward_ = forward;
  setEnabled(true);
  sample(factor_, false);
}

void Tween::reset() {
  wait();
  factor_ = isForward_ ? 0 : 1;
  sample(factor_, false);
}

void Tween::sample(float factor, bool isFinished) {
  if (static_cast<size_t>(method) >= std::size(kMethods))
    throw InvalidArgument(concat("a tween has no method ", method));
  const float share = clamp01(factor);
  onUpdate(curve.keys().empty() ? kMethods[static_cast<int>(method)](share) : curve.evaluate(share), isFinished);
}

void Tween::onFrame() {
  // The time of a frame has passed before anything in it was enabled.
  const bool isNew = waitsSince_ == Clock::frameCount();
  const float passed = isNew ? 0 : ignoresTimeScale ? Clock::unscaledDelta() : Clock::delta();
  waited_ += passed;
  if (waited_ < delay && !isThrough()) return;
  // Of the frame in which the delay ends only the rest counts.
  advance(std::min(passed, std::max(waited_ - delay, 0.0f)));
}

void Tween::advance(float seconds) {
  factor_ += step() * seconds;
  if (style == Style::Loop) {
    if (factor_ < 0 || factor_ > 1) factor_ -= std::floor(factor_);
  } else if (style == Style::PingPong) {
    // There and back is one round of length 2.
    const float place = repeat(isForward_ ? factor_ : 2 - factor_, 2);
    isForward_ = place <= 1;
    factor_ = isForward_ ? place : 2 - place;
  } else if (isThrough()) {
    factor_ = isForward_ ? 1 : 0;
    sample(factor_, true);
    setEnabled(false);
    if (onFinished) onFinished->call();
    return;
  }
  sample(factor_, false);
}

}  // namespace engine
