/*
 * Ties the tween's value to the local scale of its transform, both ways.
 */
#include "engine/ui/tweens/TweenScale.h"

#include "engine/scene/Transform.h"

namespace engine {

Vector3 TweenScale::value() const { return transform()->localScale(); }
void TweenScale::setValue(const Vector3& scale) { transform()->setLocalScale(scale); }

}  // namespace engine
