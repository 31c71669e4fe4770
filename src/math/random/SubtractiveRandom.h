#pragma once
#include <array>
#include <cstdint>

namespace brelm {

/// The generator of lockstep battles: equal seeds give equal numbers on every machine. Each number is the difference of
/// two of the last 55.
class SubtractiveRandom {
 public:
  /// A seed and its negative are the same.
  explicit SubtractiveRandom(int32_t seed);

  /// 0 to 2147483646.
  int32_t Draw();
  /// From 0 up to, but without, 1.
  double DrawFraction();
  /// From 0 up to, but without, max. Throws InvalidArgument when max is negative.
  int32_t DrawBelow(int32_t max);
  /// From min up to, but without, max; min when the two are equal. Throws InvalidArgument when min is above max.
  int32_t DrawRange(int32_t min, int32_t max);

 private:
  static constexpr int32_t kModulus = INT32_MAX;

  /// Entry 0 is never read.
  std::array<int32_t, 56> m_seedArray{};
  int m_next = 0, m_lagged = 21;
};

}  // namespace brelm
