#pragma once
#include "engine/ui/tweens/ValueTween.h"

namespace engine {

/// Fades the widget or panel of its object, or the first one below it. Without any it does nothing.
class TweenAlpha : public ValueTween<float> {
 public:
  TweenAlpha() : ValueTween(1, 1) {}
  float value() const override;
  void setValue(const float& alpha) override;
};

}  // namespace engine
