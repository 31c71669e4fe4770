#pragma once
#include "Ground.h"
#include "engine/math/Vector2.h"

namespace brelm {

/// Compares sizes.
class Vector2Util {
 public:
  /// The area.
  static constexpr float Bound(const Vector2& v) { return v.x * v.y; }
  /// The size with the larger area, b when they are equal.
  static constexpr Vector2 MaxBound(const Vector2& a, const Vector2& b) { return Bound(a) > Bound(b) ? a : b; }
  /// Tells whether it is a.
  static constexpr bool MaxBound(const Vector2& a, const Vector2& b, Vector2& maxVec) {
    maxVec = MaxBound(a, b);
    return Bound(a) > Bound(b);
  }
};

}  // namespace brelm
