#pragma once
#include "math/VIntMatrix33.h"

namespace brelm {

/// A turn in battle logic. Of length 1 only where an operation says so. Angles are degrees; those given as Euler angles
/// or with an axis come out about 0.3 % short, because the factor to radians has four decimals.
class VIntQuaternion {
 public:
  constexpr VIntQuaternion() = default;
  constexpr VIntQuaternion(VInt x, VInt y, VInt z, VInt w) : x(x), y(y), z(z), w(w) {}
  constexpr VIntQuaternion(std::same_as<float> auto x, std::same_as<float> auto y, std::same_as<float> auto z,
                           std::same_as<float> auto w)
      : x(x), y(y), z(z), w(w) {}

  static const VIntQuaternion identity;

  /// x, y, z, w. Throws IndexOutOfRange.
  VInt& operator[](int32_t index);
  VInt operator[](int32_t index) const { return const_cast<VIntQuaternion&>(*this)[index]; }
  constexpr void Set(VInt new_x, VInt new_y, VInt new_z, VInt new_w) { *this = {new_x, new_y, new_z, new_w}; }

  /// Turns about z first, then about x, then about y.
  static VIntQuaternion Euler(VInt x, VInt y, VInt z);
  static VIntQuaternion Euler(const VInt3& euler) { return Euler(euler.x, euler.y, euler.z); }
  /// 0 to 360 degrees.
  VInt3 eulerAngles() const;
  void eulerAngles(const VInt3& value) { *this = Euler(value); }

  static VIntQuaternion AngleAxis(VInt angle, const VInt3& axis);
  void ToAngleAxis(VInt& angle, VInt3& axis) const;
  /// Turns forward into the direction.
  static VIntQuaternion LookRotation(const VInt3& forward, const VInt3& upwards = VInt3::up);
  void SetLookRotation(const VInt3& view, const VInt3& up = VInt3::up) { *this = LookRotation(view, up); }
  /// Not available: both throw IndexOutOfRange.
  static VIntQuaternion FromToRotation(const VInt3& fromDirection, const VInt3& toDirection);
  void SetFromToRotation(const VInt3& fromDirection, const VInt3& toDirection);
  static VIntMatrix33 QuaternionToMatrix(const VIntQuaternion& quat);

  static constexpr VInt Dot(const VIntQuaternion& a, const VIntQuaternion& b) {
    return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
  }
  /// Degrees between the two.
  static VInt Angle(const VIntQuaternion& a, const VIntQuaternion& b);
  /// The opposite turn of a quaternion of length 1.
  static constexpr VIntQuaternion Inverse(const VIntQuaternion& rotation) {
    return {-rotation.x, -rotation.y, -rotation.z, rotation.w};
  }

  /// Straight between the two, made to length 1 again. Only `LerpUnclamped` lets t leave 0..1.
  static VIntQuaternion LerpUnclamped(const VIntQuaternion& a, const VIntQuaternion& b, VInt t);
  static VIntQuaternion Lerp(const VIntQuaternion& a, const VIntQuaternion& b, VInt t);
  /// The same as `Lerp`: no arc is computed.
  static VIntQuaternion SlerpUnclamped(const VIntQuaternion& q1, const VIntQuaternion& q2, VInt t);
  static VIntQuaternion Slerp(const VIntQuaternion& a, const VIntQuaternion& b, VInt t);
  static VIntQuaternion RotateTowards(const VIntQuaternion& from, const VIntQuaternion& to, VInt maxDegreesDelta);

  /// First the right one, then the left one.
  friend VIntQuaternion operator*(const VIntQuaternion& lhs, const VIntQuaternion& rhs);
  friend VInt3 operator*(const VIntQuaternion& rotation, const VInt3& point);
  friend constexpr bool operator==(const VIntQuaternion& a, const VIntQuaternion& b) = default;
  /// False for anything but an equal quaternion.
  bool Equals(const Ptr<Object>& other) const {
    return holds<VIntQuaternion>(other) && *this == unbox<VIntQuaternion>(other);
  }
  int32_t GetHashCode() const;
  std::string ToString() const;

  VInt x, y, z, w;

 private:
  static VInt3 MatrixToEuler(const VIntMatrix33& m);
  static VIntMatrix33 LookRotationToMatrix(const VInt3& viewVec, const VInt3& upVec);
  static VIntQuaternion MatrixToQuaternion(const VIntMatrix33& m);
  VIntQuaternion Normalized() const;
};
inline constexpr VIntQuaternion VIntQuaternion::identity{0, 0, 0, 1};

}  // namespace brelm
