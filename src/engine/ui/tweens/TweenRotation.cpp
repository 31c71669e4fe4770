/*
 * Ties the tween's value to local Euler angles, or turns between both ends as rotations.
 */
#include "engine/ui/tweens/TweenRotation.h"

#include "engine/scene/Transform.h"

namespace engine {

Vector3 TweenRotation::value() const { return transform()->localEulerAngles(); }
void TweenRotation::setValue(const Vector3& angles) { transform()->setLocalEulerAngles(angles); }

void TweenRotation::onUpdate(float factor, bool isFinished) {
  if (takesShortestTurn) {
    // From 350 to 10 degrees this turns by 20, where the plain angle would run back through 340.
    transform()->setLocalRotation(Rotation::slerp(Rotation::euler(from), Rotation::euler(to), factor));
  } else {
    ValueTween::onUpdate(factor, isFinished);
  }
}

}  // namespace engine
