#pragma once
#include "map/paths/SceneNavType.h"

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

}  // namespace brelm
