/*
 * Ties the tween's value to the local position of its transform, both ways.
 */
#include "engine/ui/tweens/TweenPosition.h"

#include "engine/scene/Transform.h"

namespace engine {

Vector3 TweenPosition::value() const { return transform()->localPosition(); }
void TweenPosition::setValue(const Vector3& position) { transform()->setLocalPosition(position); }

}  // namespace engine
