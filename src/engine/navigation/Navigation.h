#pragma once
#include "engine/base/Containers.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

namespace engine {

class NavigationMesh;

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

/// Brings a mesh into the world for as long as it is switched on.
class NavigationSurface : public Component {
 public:
  Ptr<NavigationMesh> mesh;

  void onEnable() override;
  void onDisable() override;
};

/// A box that nobody can walk through while it is switched on and `carving`.
class NavigationObstacle : public Component {
 public:
  Vector3 center, size = Vector3::one;
  bool carving = false;

  void onEnable() override;
  void onDisable() override;
};

/// The settings of a character that would steer by itself. Nothing here does: the game moves its characters.
class NavigationAgent : public Component {
 public:
  float radius = 0.5f;
  bool avoidsObstacles = true;
};

/// Registers the classes of this folder.
void registerNavigation();

}  // namespace engine
