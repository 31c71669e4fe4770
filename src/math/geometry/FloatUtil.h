#pragma once

namespace brelm {

class FloatUtil {
 public:
  /// Whether a number is 0 but for 0.00001.
  static constexpr bool Equals0(float f) { return f <= 0.00001f && f >= -0.00001f; }
};

}  // namespace brelm
