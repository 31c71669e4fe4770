/*
 * Shows a shadow as a flat four-cornered mesh where the projector meets the target's plane.
 */
#include "engine/effects/PlaneShadowReceiver.h"

#include "engine/effects/Projector.h"
#include "engine/math/Plane.h"
#include "engine/render/shapes/Mesh.h"
#include "engine/scene/Transform.h"

namespace engine {

void PlaneShadowReceiver::updateShadow() {
  if (target) updatePlane(Plane(target->up(), target->position()));
}

void PlaneShadowReceiver::updatePlane(const Plane& plane) {
  auto corners = projector ? projector->cornersOn(plane) : std::nullopt;
  // Without a projector or corners the last shadow stays.
  if (!corners) return;
  // Vertices are relative to this object, the corners to the world.
  for (Vector3& corner : *corners) corner = transform()->toLocalPoint(corner);
  showCorners(*corners, transform()->toLocalDirection(plane.normal));
}

void PlaneShadowReceiver::showCorners(std::span<const Vector3> corners, const Vector3& normal) {
  swapMeshes();
  mesh()->setVertices({corners.begin(), corners.end()});
  mesh()->setNormals(std::vector<Vector3>(corners.size(), normal));
  // Two triangles share the diagonal from 0 to 2. The indices never change, so each mesh gets them
  // once.
  if (mesh()->submeshCount() == 0) mesh()->setTriangles({0, 1, 2, 0, 2, 3});
  mesh()->updateBounds();
}

}  // namespace engine
