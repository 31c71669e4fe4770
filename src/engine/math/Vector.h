#pragma once
#include "engine/math/Scalars.h"
#include "engine/math/Trigonometry.h"

namespace engine {

/// What all vectors share. A vector of its own kind adds `dot` and `each`, which makes a vector by applying a function
/// to every component (of two vectors).
template <class V>
class Vector {
 public:
  friend constexpr V operator+(const V& a, const V& b) {
    return V::each(a, b, [](float x, float y) { return x + y; });
  }
  friend constexpr V operator-(const V& a, const V& b) {
    return V::each(a, b, [](float x, float y) { return x - y; });
  }
  friend constexpr V operator-(const V& a) {
    return V::each(a, a, [](float x, float) { return -x; });
  }
  friend constexpr V operator*(const V& a, float factor) {
    return V::each(a, a, [factor](float x, float) { return x * factor; });
  }
  friend constexpr V operator*(float factor, const V& a) { return a * factor; }
  friend constexpr V operator/(const V& a, float divisor) {
    return V::each(a, a, [divisor](float x, float) { return x / divisor; });
  }
  friend constexpr V& operator+=(V& a, const V& b) { return a = a + b; }
  friend constexpr V& operator-=(V& a, const V& b) { return a = a - b; }
  friend constexpr V& operator*=(V& a, float factor) { return a = a * factor; }
  friend constexpr V& operator/=(V& a, float divisor) { return a = a / divisor; }

  /// Vectors count as equal when they lie closer together than 0.00001.
  friend constexpr bool operator==(const V& a, const V& b) { return V::dot(a - b, a - b) < 9.9999994e-11f; }

  constexpr float lengthSquared() const { return V::dot(self(), self()); }
  float length() const { return std::sqrt(lengthSquared()); }
  /// Of length 1; zero when the vector is shorter than 0.00001.
  V normalized() const {
    const float size = length();
    return size > 1e-5f ? self() / size : V();
  }

  static float distance(const V& a, const V& b) { return (a - b).length(); }
  /// Degrees between the directions, 0 to 180; 0 when one of them has no length.
  static float angle(const V& a, const V& b) {
    const float size = std::sqrt(a.lengthSquared() * b.lengthSquared());
    return size < 1e-15f ? 0 : static_cast<float>(arcCosine(V::dot(a, b) / size)) * kRadiansToDegrees;
  }
  /// The factor is held to 0..1.
  static constexpr V lerp(const V& from, const V& to, float factor) { return from + (to - from) * clamp01(factor); }
  /// Never goes past the target.
  static V moveTowards(const V& current, const V& target, float step) {
    const V way = target - current;
    const float size = way.length();
    return size <= step || size == 0 ? target : current + way / size * step;
  }
  static constexpr V scale(const V& a, const V& b) {
    return V::each(a, b, [](float x, float y) { return x * y; });
  }
  static constexpr V min(const V& a, const V& b) {
    return V::each(a, b, [](float x, float y) { return y < x ? y : x; });
  }
  static constexpr V max(const V& a, const V& b) {
    return V::each(a, b, [](float x, float y) { return x < y ? y : x; });
  }

 private:
  constexpr const V& self() const { return static_cast<const V&>(*this); }
};

}  // namespace engine
