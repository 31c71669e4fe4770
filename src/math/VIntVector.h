#pragma once
#include "math/IntMath.h"

namespace brelm {

/// What the two vectors of battle logic share. Each of them adds `Each`, which makes a vector by applying a function to
/// every component (of two vectors), and `RawDot`, the sum of the raw products.
template <class V>
class VIntVector {
 public:
  friend constexpr V operator+(const V& a, const V& b) {
    return V::Each(a, b, [](VInt x, VInt y) { return x + y; });
  }
  friend constexpr V operator-(const V& a, const V& b) {
    return V::Each(a, b, [](VInt x, VInt y) { return x - y; });
  }
  friend constexpr V operator-(const V& a) {
    return Each(a, [](VInt x) { return -x; });
  }
  friend constexpr V operator*(const V& a, const V& b) {
    return V::Each(a, b, [](VInt x, VInt y) { return x * y; });
  }
  friend constexpr V operator*(const V& a, Int32 auto times) {
    return Each(a, [times](VInt x) { return x * times; });
  }
  friend constexpr V operator*(const V& a, std::same_as<float> auto factor) {
    return Each(a, [factor](VInt x) { return x * factor; });
  }
  friend constexpr V operator*(const V& a, const VFactor& fraction) {
    return Each(a, [&](VInt x) { return x * fraction; });
  }
  /// `MaxValue` in every component when divided by zero.
  friend constexpr V operator/(const V& a, VInt divisor) {
    return Each(a, [divisor](VInt x) { return x / divisor; });
  }
  friend constexpr V operator/(const V& a, Int32 auto parts) {
    return Each(a, [parts](VInt x) { return x / parts; });
  }
  friend constexpr V operator/(const V& a, const VFactor& fraction) {
    return Each(a, [divisor = fraction.single()](VInt x) { return x / divisor; });
  }
  constexpr V& operator+=(const V& b) { return self() = self() + b; }
  constexpr V& operator-=(const V& b) { return self() = self() - b; }
  constexpr V& operator*=(auto b) { return self() = self() * b; }
  constexpr V& operator/=(auto b) { return self() = self() / b; }

  /// The exact length, cut to the step below.
  VInt magnitude() const { return IntMath::SqrtAndMulPrecisionFactor(V::RawDot(self(), self())); }

  /// Of length 1, zero for the zero vector. Right for vectors shorter than about 2372 units.
  V normalized() const {
    V result = self();
    return result.MakeUnit() == 0 ? V() : result;
  }
  /// Returns the raw length from before. The zero vector stays, and gives 0.
  int64_t Normalize() { return MakeUnit() >> kFineBits; }

 private:
  /// Short vectors are normalised with more bits than they have.
  static constexpr int kFineBits = 7;

  /// Returns the length with the additional bits, 0 when nothing was done.
  int64_t MakeUnit() {
    const V fine = Each(self(), [](VInt x) { return x << kFineBits; });
    const int64_t squared = V::RawDot(fine, fine);
    if (squared < 1) return 0;
    const int64_t length = IntMath::Sqrt(squared);
    self() = Each(fine, [length](VInt x) { return VInt::Raw(Quotient(x.i * VIntConst::Precision, length)); });
    return length;
  }
  template <class F>
  static constexpr V Each(const V& a, F apply) {
    return V::Each(a, a, [&](VInt x, VInt) { return apply(x); });
  }
  constexpr V& self() { return static_cast<V&>(*this); }
  constexpr const V& self() const { return static_cast<const V&>(*this); }
};

}  // namespace brelm
