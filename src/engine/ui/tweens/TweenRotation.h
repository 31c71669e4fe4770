#pragma once
#include "engine/math/Vector3.h"
#include "engine/ui/tweens/ValueTween.h"

namespace engine {

/// Turns its object, as the parent sees it. The values are Euler angles in degrees.
class TweenRotation : public ValueTween<Vector3> {
 public:
  /// Takes the shortest turn from one end to the other. Otherwise each angle changes by itself, several full turns if
  /// the values say so.
  bool takesShortestTurn = false;

  Vector3 value() const override;
  void setValue(const Vector3& angles) override;

 protected:
  void onUpdate(float factor, bool isFinished) override;
};

}  // namespace engine
