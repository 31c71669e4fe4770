#pragma once
#include <span>

#include "engine/math/Vector3.h"
#include "math/VInt2.h"

namespace brelm {

/// A place, direction or speed in a battle. What passes through floats says so: it must be computed in just this way on
/// every player's machine.
class VInt3 : public VIntVector<VInt3> {
 public:
  constexpr VInt3() = default;
  constexpr VInt3(VInt x, VInt y, VInt z) : x(x), y(y), z(z) {}
  constexpr VInt3(std::same_as<float> auto x, std::same_as<float> auto y, std::same_as<float> auto z)
      : x(x), y(y), z(z) {}
  explicit constexpr VInt3(const Vector3& vector) : VInt3(vector.x, vector.y, vector.z) {}
  /// One to three whole units, 0 for the rest; any other count gives zero.
  explicit VInt3(std::span<const int32_t> list);

  static const VInt3 zero, one, half, forward, up, right;

  constexpr void SetX(VInt value) { x = value; }
  constexpr void SetY(VInt value) { y = value; }
  constexpr void SetZ(VInt value) { z = value; }
  constexpr Vector3 vec3() const { return {x.scalar(), y.scalar(), z.scalar()}; }
  explicit constexpr operator Vector3() const { return vec3(); }
  constexpr VInt2 xz() const { return {x, z}; }

  // ---- Lengths; "2D" leaves the height out

  VInt Magnitude() const { return magnitude(); }
  VInt magnitude2D() const { return xz().magnitude(); }
  VInt Magnitude2D() const { return magnitude2D(); }
  float costMagnitude() const { return magnitude().scalar(); }
  /// In units; passes through floats.
  constexpr VInt sqrMagnitude() const { return VInt(vec3().lengthSquared()); }
  constexpr VInt sqrMagnitude2D() const { return xz().sqrMagnitude(); }
  /// In raw units.
  constexpr int64_t sqrMagnitudeL() const { return RawDot(*this, *this); }
  /// Of whole units, fractions cut off.
  constexpr int64_t sqrMagnitudeLong() const { return sqrMagnitudeLong2D() + Squared(y); }
  constexpr int64_t sqrMagnitudeLong2D() const { return Squared(x) + Squared(z); }

  static VInt Distance(const VInt3& a, const VInt3& b) { return (a - b).magnitude(); }
  /// Passes through floats.
  static constexpr VInt DistanceSqr2D(const VInt3& a, const VInt3& b) { return (a - b).sqrMagnitude2D(); }

  // ---- Products

  static constexpr VInt Dot(const VInt3& a, const VInt3& b) { return VInt::Raw(DotLong(a, b) / VIntConst::Precision); }
  constexpr VInt VDot(const VInt3& b) const { return Dot(*this, b); }
  static constexpr VInt Dot2D(const VInt3& a, const VInt3& b) {
    return VInt::Raw(DotXZLong(a, b) / VIntConst::Precision);
  }
  /// The raw sums.
  static constexpr int64_t DotLong(const VInt3& a, const VInt3& b) { return RawDot(a, b); }
  static constexpr int64_t DotXZLong(const VInt3& a, const VInt3& b) { return a.x.i * b.x.i + a.z.i * b.z.i; }
  /// Passes through floats.
  static constexpr VInt3 Cross(const VInt3& a, const VInt3& b) { return VInt3(Vector3::cross(a.vec3(), b.vec3())); }
  /// Whole degrees, 0 to 180.
  static int32_t Angle(const VInt3& a, const VInt3& b);
  static VInt3 Reflect(const VInt3& v, const VInt3& n);

  friend constexpr VInt3 operator*(const VInt3& a, VInt b) {
    return Each(a, a, [b](VInt x, VInt) { return b * x; });
  }
  friend constexpr VInt3 operator*(const VInt3& a, std::same_as<double> auto b) {
    return Each(a, a, [b](VInt x, VInt) { return x * b; });
  }
  friend constexpr VInt3 operator*(const VInt3& a, const Vector3& b) { return {a.x * b.x, a.y * b.y, a.z * b.z}; }
  friend constexpr bool operator==(const VInt3& a, const VInt3& b) { return a.IsEqualXZ(b) && a.y == b.y; }
  constexpr bool IsEqualXZ(const VInt3& b) const { return x == b.x && z == b.z; }
  constexpr VInt3 abs() const { return {VInt::Abs(x), VInt::Abs(y), VInt::Abs(z)}; }

  // ---- Turns

  /// About the height axis; the result lies on the ground.
  VInt3 RotateY(const VFactor& radians) const;
  VInt3 RotateY(int32_t degrees) const;
  /// About z, then x, then y.
  VInt3 RotateEuler(int32_t xDegree, int32_t yDegree, int32_t zDegree) const;
  VInt3 RotateEuler(const VInt3& euler) const {
    return RotateEuler(euler.x.scalari(), euler.y.scalari(), euler.z.scalari());
  }
  /// Makes the vector n units long, each component cut to whole units, and returns it.
  VInt3 NormalizeTo(int32_t n);
  /// Whole units.
  static VInt3 Lerp(const VInt3& a, const VInt3& b, float t);

  constexpr int32_t GetHashCode() const { return HashOf(x.i, y.i, z.i); }
  /// In hexadecimal digits, none for the zero vector.
  std::string GetHashCodeString() const;
  std::string ToString() const;
  operator std::string() const { return ToString(); }
  /// A box of something else throws InvalidCast.
  bool Equals(const Ptr<Object>& other) const { return *this == unbox<VInt3>(other); }

  template <class F>
  static constexpr VInt3 Each(const VInt3& a, const VInt3& b, F apply) {
    return {apply(a.x, b.x), apply(a.y, b.y), apply(a.z, b.z)};
  }
  static constexpr int64_t RawDot(const VInt3& a, const VInt3& b) {
    return a.x.i * b.x.i + a.y.i * b.y.i + a.z.i * b.z.i;
  }

  VInt x, y, z;

 private:
  static constexpr int64_t Squared(VInt a) {
    const auto whole = static_cast<int64_t>(a);
    return whole * whole;
  }
};
inline constexpr VInt3 VInt3::zero{0, 0, 0}, VInt3::one{1, 1, 1};
inline constexpr VInt3 VInt3::half{VInt::PointFive, VInt::PointFive, VInt::PointFive};
inline constexpr VInt3 VInt3::forward{0, 0, 1}, VInt3::up{0, 1, 0}, VInt3::right{1, 0, 0};

}  // namespace brelm

template <>
struct engine::Convert<brelm::VInt3> : ConvertNumbers<brelm::VInt3, 3> {};
