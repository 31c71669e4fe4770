#pragma once
#include "Ground.h"
#include "engine/math/Vector3.h"

namespace brelm {

struct CameraTuning;

/// The part of the ground in which a locked enemy may stand without the camera turning: a wedge that opens from the
/// focus, a little box behind it, and a lane that goes on ahead.
struct LockArea {
  /// The heading that brings what lies this way from the focus to the edge of the area; zero when it is inside.
  static Vector3 GoalFor(const CameraTuning& tuning, const Vector3& toTarget, const Vector3& heading);
};

}  // namespace brelm
