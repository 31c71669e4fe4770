#pragma once
#include "math/VInt3.h"

namespace brelm {

/// A 3x3 matrix for turns in battle logic: the way from the quaternion to Euler angles and back. Its columns are the
/// images of the three axes. Each term of a product is cut to the scale on its own.
class VIntMatrix33 {
 public:
  constexpr VIntMatrix33() = default;
  constexpr VIntMatrix33(const VInt3& column0, const VInt3& column1, const VInt3& column2)
      : m00(column0.x),
        m10(column0.y),
        m20(column0.z),
        m01(column1.x),
        m11(column1.y),
        m21(column1.z),
        m02(column2.x),
        m12(column2.y),
        m22(column2.z) {}

  static const VIntMatrix33 zero, identity;

  /// Counted down the columns, row + 3 x column. Throws IndexOutOfRange.
  VInt& operator[](int32_t index);
  VInt operator[](int32_t index) const { return const_cast<VIntMatrix33&>(*this)[index]; }
  /// Only the sum is checked: (3, 0) is (0, 1).
  VInt& operator()(int32_t row, int32_t column) { return (*this)[row + column * 3]; }
  VInt operator()(int32_t row, int32_t column) const { return (*this)[row + column * 3]; }

  /// Throw IndexOutOfRange, as the setters do.
  VInt3 GetColumn(int32_t index) const;
  VInt3 GetRow(int32_t index) const;
  void SetColumn(int32_t index, const VInt3& column);
  void SetRow(int32_t index, const VInt3& row);

  friend constexpr VInt3 operator*(const VIntMatrix33& m, const VInt3& v) {
    return {m.m00 * v.x + m.m01 * v.y + m.m02 * v.z, m.m10 * v.x + m.m11 * v.y + m.m12 * v.z,
            m.m20 * v.x + m.m21 * v.y + m.m22 * v.z};
  }
  friend constexpr VIntMatrix33 operator*(const VIntMatrix33& a, const VIntMatrix33& b) {
    return {a * VInt3(b.m00, b.m10, b.m20), a * VInt3(b.m01, b.m11, b.m21), a * VInt3(b.m02, b.m12, b.m22)};
  }
  friend constexpr bool operator==(const VIntMatrix33& a, const VIntMatrix33& b) = default;
  bool Equals(const VIntMatrix33& other) const { return *this == other; }
  /// False for anything but an equal matrix.
  bool Equals(const Ptr<Object>& other) const {
    return holds<VIntMatrix33>(other) && *this == unbox<VIntMatrix33>(other);
  }
  int32_t GetHashCode() const;

  VInt m00, m10, m20, m01, m11, m21, m02, m12, m22;
};
inline constexpr VIntMatrix33 VIntMatrix33::zero;
inline constexpr VIntMatrix33 VIntMatrix33::identity{VInt3::right, VInt3::up, VInt3::forward};

}  // namespace brelm
