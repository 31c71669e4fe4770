#pragma once
#include "engine/math/Vector3.h"
#include "engine/ui/tweens/ValueTween.h"

namespace engine {

/// Moves its object, as the parent sees it.
class TweenPosition : public ValueTween<Vector3> {
 public:
  Vector3 value() const override;
  void setValue(const Vector3& position) override;
};

}  // namespace engine
