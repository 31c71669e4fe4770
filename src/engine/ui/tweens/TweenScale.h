/*
 * Declares the tween for an object's scale; both ends begin at one, the unscaled size, not at
 * zero.
 */
#pragma once
#include "engine/math/Vector3.h"
#include "engine/ui/tweens/ValueTween.h"

namespace engine {

/// Scales its object.
class TweenScale : public ValueTween<Vector3> {
 public:
  TweenScale() : ValueTween(Vector3::one, Vector3::one) {}
  Vector3 value() const override;
  void setValue(const Vector3& scale) override;
};

}  // namespace engine
