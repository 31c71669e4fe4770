#pragma once
#include "Ground.h"
#include "engine/math/Vector3.h"

namespace brelm {

/// Between the world and the interface.
class BaseUITools {
 public:
  /// From the middle of the screen, in the interface's own pixels.
  static Vector3 WorldToScreenPos(const Vector3& worldPos);
};

}  // namespace brelm
