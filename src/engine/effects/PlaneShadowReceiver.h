#pragma once
#include <span>

#include "engine/effects/ShadowReceiver.h"

namespace engine {

class Plane;
class Vector3;

/// Shows the shadow on an endless floor on which a target stands.
class PlaneShadowReceiver : public ShadowReceiver {
 public:
  /// The floor goes through its position; its up is that of the floor. Without one the shadow stays where it is.
  Ptr<Transform> target;

  void updateShadow() override;

 protected:
  /// Fits the mesh to the light on the floor. Whoever does it differently overrides this and ends with `showCorners`.
  virtual void updatePlane(const Plane& plane);
  /// Swaps the meshes and gives the one that is now drawn these four corners, relative to this object.
  void showCorners(std::span<const Vector3> corners, const Vector3& normal);
};

}  // namespace engine
