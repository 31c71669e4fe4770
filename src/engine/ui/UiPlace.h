#pragma once
#include "engine/math/Rotation.h"
#include "engine/math/Vector3.h"

namespace engine {

class Transform;

// Where nodes of the interface lie to each other.
//
// Windows are filled while they still grow or slide in. By way of the world everything below a sheet that grows from
// nothing lies on one spot then, and what is placed by that stays wrong. So whoever measures one node in the space of
// another goes by `UiWay`, and who places something once goes by how things will be at rest: when all tweens that move
// or scale the nodes in question are through.

/// How a node stands to one above it, or in the world.
struct UiPlace {
  /// In the world, and at rest. None is the world itself.
  static UiPlace atRest(const Transform* node);

  Vector3 toAbove(const Vector3& point) const { return position + rotation * Vector3::scale(scale, point); }
  /// Along an axis without extent everything lies at 0.
  Vector3 fromAbove(const Vector3& point) const;

  Vector3 position;
  Rotation rotation;
  Vector3 scale = Vector3::one;
};

/// The way from the space of one node to that of another, over the nearest node above both.
class UiWay {
 public:
  enum When { Now, AtRest };
  /// None leads to the world.
  UiWay(const Transform& from, const Transform* to, When when = Now);
  Vector3 operator()(const Vector3& point) const { return to_.fromAbove(from_.toAbove(point)); }

 private:
  UiPlace from_, to_;
};

}  // namespace engine
