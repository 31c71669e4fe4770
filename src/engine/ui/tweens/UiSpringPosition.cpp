/*
 * Brings a world target into the parent's space on each call, so a parent that moves is followed.
 */
#include "engine/ui/tweens/UiSpringPosition.h"

#include "engine/scene/Transform.h"

namespace engine {

Vector3 UiSpringPosition::localTarget() const {
  const Ptr<Transform>& parent = transform()->parent();
  return isInWorld && parent ? parent->toLocalPoint(target) : target;
}

}  // namespace engine
