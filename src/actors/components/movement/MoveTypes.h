#pragma once

namespace brelm {

enum class EMoveType {
  None,
  Run,
  FullSpeedRun,
  WalkForward,
  WalkBackward,
  WalkLeft,
  WalkRight,
  Walk,
  Sprint,
  Fly,
  /// The run of a routed monster.
  Collapse,
};

/// Sides of an actor, one bit each.
enum class EMoveDirection { None = 0, Forward = 1, Backward = 2, Left = 4, Right = 8, Default = 16 };

/// Why an actor follows a path.
enum class SceneNavType { None, Manual, AutoFight, FollowLeader, PVEEscort };

}  // namespace brelm
