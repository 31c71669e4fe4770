/*
 * Fits two shadow receivers to models in a window: one lays its corners out in world space, the
 * other brings its mesh up to date just before it is drawn.
 */
#include "view/shadows/UIModelShadowReceivers.h"

#include "engine/effects/Projector.h"
#include "engine/math/Plane.h"
#include "engine/scene/Transform.h"

namespace brelm {

void UIModelInfinitePlaneShadowReceiver::updatePlane(const Plane& plane) {
  const auto corners = projector ? projector->cornersOn(plane) : std::nullopt;
  if (!corners) return;
  transform()->setPosition(Vector3::zero);
  transform()->setRotation(Rotation::identity);
  // Divides out the whole scale: local 0.5 under a parent of 4 gives 2, so local becomes 0.25 and
  // the whole 1. A zero on one axis cannot be divided out.
  if (const Vector3 scale = transform()->scale(); scale != Vector3::one && scale.x * scale.y * scale.z != 0)
    transform()->setLocalScale(Vector3::scale(transform()->localScale(), {1 / scale.x, 1 / scale.y, 1 / scale.z}));
  showCorners(*corners, plane.normal);
}

void UIModelMeshShadowReceiver::onWillBeDrawn(const Ptr<Camera>&) {
  if (predicts) return;
  synchronize();
  swapMeshes();
}

}  // namespace brelm
