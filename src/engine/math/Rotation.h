#pragma once
#include "engine/math/Vector3.h"

namespace engine {

/// A turn in space, held as a quaternion. Left-handed: a positive angle about y turns forward to the right.
class Rotation {
 public:
  constexpr Rotation() = default;
  constexpr Rotation(float x, float y, float z, float w) : x(x), y(y), z(z), w(w) {}

  static const Rotation identity;

  /// Degrees; turns about z first, then about x, then about y.
  static Rotation euler(const Vector3& degrees);
  static Rotation euler(float x, float y, float z) { return euler(Vector3(x, y, z)); }
  /// Each angle in [0, 360).
  Vector3 eulerAngles() const;

  /// The identity when the axis has no length.
  static Rotation angleAxis(float degrees, const Vector3& axis);
  /// 0 to 360 degrees about an axis of length 1; the x axis when nothing is turned.
  void toAngleAxis(float& degrees, Vector3& axis) const;

  /// Turns forward into the direction, with up as near to `up` as it can be. The identity for a direction without
  /// length.
  static Rotation look(const Vector3& forward, const Vector3& up = Vector3::up);
  /// The shortest turn from one direction into the other.
  static Rotation between(const Vector3& from, const Vector3& to);

  static constexpr float dot(const Rotation& a, const Rotation& b) {
    return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
  }
  /// Degrees from one to the other, 0 to 180.
  static float angle(const Rotation& a, const Rotation& b);
  /// Straight between the two, made to length 1 again; the factor is held to 0..1.
  static Rotation lerp(const Rotation& from, const Rotation& to, float factor);
  /// At an even speed along the shorter arc; the factor is held to 0..1.
  static Rotation slerp(const Rotation& from, const Rotation& to, float factor);
  /// Never turns past the target.
  static Rotation rotateTowards(const Rotation& from, const Rotation& to, float degrees);

  constexpr Rotation inverse() const { return {-x, -y, -z, w}; }
  /// The identity when there is no length to speak of.
  Rotation normalized() const;

  /// First the right one, then the left one.
  friend constexpr Rotation operator*(const Rotation& a, const Rotation& b) {
    return {a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y, a.w * b.y + a.y * b.w + a.z * b.x - a.x * b.z,
            a.w * b.z + a.z * b.w + a.x * b.y - a.y * b.x, a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z};
  }
  friend constexpr Vector3 operator*(const Rotation& turn, const Vector3& vector) {
    const Vector3 axis(turn.x, turn.y, turn.z), swing = Vector3::cross(axis, vector) * 2;
    return vector + swing * turn.w + Vector3::cross(axis, swing);
  }
  /// Rotations count as equal when they differ by less than about 0.16 degrees, whatever their sign.
  friend constexpr bool operator==(const Rotation& a, const Rotation& b) {
    const float cosine = dot(a, b);
    return cosine > 1 - 1e-6f || cosine < -(1 - 1e-6f);
  }

  float x = 0, y = 0, z = 0, w = 1;
};
inline constexpr Rotation Rotation::identity{0, 0, 0, 1};

/// In asset text a rotation is a list of three Euler angles or of the four numbers of the quaternion.
template <>
struct Convert<Rotation> {
  static Fit fit(const Value& value);
  static Rotation from(const Value& value);
  static Value to(const Rotation& value) { return box(value); }
};

}  // namespace engine
