#pragma once
#include "math/VInt3.h"

namespace brelm {

/// The map that the player is on.
class MapDatas {
 public:
  /// The height of the ground at the position.
  static VInt GetMapHeight(const VInt3& position);
};

}  // namespace brelm
