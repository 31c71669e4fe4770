#pragma once
#include <optional>

#include "engine/physics/Collider.h"
#include "math/VInt3.h"

namespace brelm {

/// One step of an actor among the colliders of the scene: it slides along them and round their corners. Who stands in a
/// wall is pushed out of it, and who is too broad for the gap that he stands in moves along it.
/// What he could step over, and what only begins above his waist, is no wall.
///
/// For maps without lockstep: physics differ between devices.
class WallSlide {
 public:
  /// The colliders of the model, and of its children, are none to the actor.
  WallSlide(const Ptr<SceneObject>& model, const VInt3& from, VInt radius)
      : m_model(model), m_from(from), m_radius(radius) {}

  /// What the walls leave of the step; nothing if they bar it.
  std::optional<VInt3> Along(const VInt3& step) const;

 private:
  /// Where a wall is met, and the way out of it over the ground.
  struct Touch {
    VInt3 point, normal;
    float distance = 0;
    /// He stands in it.
    bool isInside = false;
  };
  std::optional<VInt3> Slide(VInt3 step) const;
  static VInt3 WayOut(const VInt3& normal, const VInt3& formerNormal);
  List<Touch> TouchesOn(const VInt3& step) const;
  std::optional<Touch> TouchOf(const Collider& wall, const Vector3& way) const;
  std::optional<VInt3> AlongGap(VInt3 step) const;
  VInt DepthIn(const Touch& wall, const VInt3& step) const {
    return VInt3::Dot2D(wall.normal, wall.point - m_from - step) + m_radius;
  }

  const Ptr<SceneObject> m_model;
  const VInt3 m_from;
  const VInt m_radius;
};

}  // namespace brelm
