#pragma once
#include <span>

#include "engine/math/Vector2.h"
#include "math/VIntVector.h"

namespace brelm {

/// A point or direction on the ground of a battle; its y is the world's z.
class VInt2 : public VIntVector<VInt2> {
 public:
  constexpr VInt2() = default;
  constexpr VInt2(VInt x, VInt y) : x(x), y(y) {}
  constexpr VInt2(std::same_as<float> auto x, std::same_as<float> auto y) : x(x), y(y) {}
  explicit constexpr VInt2(const Vector2& vector) : VInt2(vector.x, vector.y) {}
  /// Whole units: the first two of the list, 0 for what it does not have.
  explicit VInt2(std::span<const int32_t> list);

  static const VInt2 zero, one, up, right;

  constexpr Vector2 vec2() const { return {x.scalar(), y.scalar()}; }
  explicit constexpr operator Vector2() const { return vec2(); }

  /// In units; passes through floats.
  constexpr VInt sqrMagnitude() const { return Dot(*this, *this); }
  /// In raw units.
  constexpr int64_t sqrMagnitudeLong() const { return RawDot(*this, *this); }
  /// Passes through floats.
  static constexpr VInt Dot(const VInt2& a, const VInt2& b) { return VInt(Vector2::dot(a.vec2(), b.vec2())); }
  constexpr VInt Dot(const VInt2& b) const { return Dot(*this, b); }

  /// The scalar passes through a float.
  friend constexpr VInt2 operator*(const VInt2& a, VInt b) { return a * b.scalar(); }
  friend constexpr bool operator==(const VInt2& a, const VInt2& b) { return a.x == b.x && a.y == b.y; }

  /// Against the clock, x towards y.
  void Rotate(const VFactor& radians);
  void RotateDegree(int32_t degrees);

  constexpr int32_t GetHashCode() const {
    return static_cast<int32_t>(static_cast<int64_t>(x)) * 49157 +
           static_cast<int32_t>(static_cast<int64_t>(y)) * 98317;
  }
  std::string ToString() const;
  /// A box of something else throws InvalidCast.
  bool Equals(const Ptr<Object>& other) const { return *this == unbox<VInt2>(other); }

  template <class F>
  static constexpr VInt2 Each(const VInt2& a, const VInt2& b, F apply) {
    return {apply(a.x, b.x), apply(a.y, b.y)};
  }
  static constexpr int64_t RawDot(const VInt2& a, const VInt2& b) { return a.x.i * b.x.i + a.y.i * b.y.i; }

  VInt x, y;
};
inline constexpr VInt2 VInt2::zero{0, 0}, VInt2::one{1, 1}, VInt2::up{0, 1}, VInt2::right{1, 0};

}  // namespace brelm

template <>
struct engine::Convert<brelm::VInt2> : ConvertNumbers<brelm::VInt2, 2> {};
