#pragma once
#include "math/VInt3.h"

namespace brelm {

/// Between places in space and on the ground.
class LRectExt {
 public:
  static constexpr VInt2 ToLVector2XZ(const VInt3& v) { return v.xz(); }
  /// The height in whole units.
  static constexpr VInt3 ToLVector3(const VInt2& v, int32_t y) { return {v.x, y, v.y}; }
  static constexpr VInt3 ToLVector3XZ(const VInt2& v, VInt y) { return {v.x, y, v.y}; }
};

}  // namespace brelm
