#pragma once
#include "engine/base/Containers.h"
#include "engine/math/Vector3.h"

namespace engine {

/// The start, each point where the way turns, and the end.
struct NavigationPath {
  enum class Status { None, Partial, Complete };

  Status status = Status::None;
  List<Vector3> corners;
};

/// Questions about the meshes of all surfaces that are switched on. Obstacles count as they are at this moment.
/// The same question has the same answer on every machine; without a mesh there is none.
class Navigation {
 public:
  /// How far from the mesh the ends of a path may lie.
  static constexpr float kReach = 2;

  /// The walkable point nearest to the position. Gives false when none lies within the radius.
  static bool nearestPoint(const Vector3& position, float radius, Vector3& found);
  /// The shortest way. Where none leads to the end it is partial and goes as near as it can.
  static NavigationPath path(const Vector3& from, const Vector3& to);
};

/// Registers the classes of this folder.
void registerNavigation();

}  // namespace engine
