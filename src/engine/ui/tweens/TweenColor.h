#pragma once
#include "engine/math/Color.h"
#include "engine/ui/tweens/ValueTween.h"

namespace engine {

/// Changes the colour of the widget on its object, or of the first one below it. Without any it does nothing.
class TweenColor : public ValueTween<Color> {
 public:
  TweenColor() : ValueTween(Color::white, Color::white) {}
  Color value() const override;
  void setValue(const Color& color) override;
};

}  // namespace engine
