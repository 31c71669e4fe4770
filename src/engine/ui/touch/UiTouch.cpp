/*
 * Turns the touch's position into a ray from its camera, takes it into the face's own space and
 * cuts it with the plane z = 0.
 */
#include "engine/ui/touch/UiTouch.h"

#include <cmath>

#include "engine/math/Ray.h"
#include "engine/render/Camera.h"
#include "engine/scene/Transform.h"

namespace engine {

bool UiTouch::placeOn(const Transform& face, Vector2& place) const {
  if (!camera) return false;
  const Ray ray = camera->screenRay(position);
  const Vector3 from = face.toLocalPoint(ray.origin), way = face.toLocalVector(ray.direction);
  if (way.z == 0) return false;
  place = (from - way * (from.z / way.z)).xy();
  return std::isfinite(place.x) && std::isfinite(place.y);
}

}  // namespace engine
