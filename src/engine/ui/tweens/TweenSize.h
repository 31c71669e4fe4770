#pragma once
#include "engine/math/Vector2.h"
#include "engine/ui/tweens/ValueTween.h"

namespace engine {

/// Changes width and height of the widget on its object. Without one it does nothing.
class TweenSize : public ValueTween<Vector2> {
 public:
  TweenSize() : ValueTween({100, 100}, {100, 100}) {}
  Vector2 value() const override;
  void setValue(const Vector2& size) override;
};

}  // namespace engine
