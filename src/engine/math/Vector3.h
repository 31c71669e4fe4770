#pragma once
#include "engine/math/Vector2.h"

namespace engine {

/// A point, direction or size in space: x to the right, y up, z forward.
class Vector3 : public Vector<Vector3> {
 public:
  constexpr Vector3() = default;
  constexpr Vector3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
  constexpr explicit Vector3(const Vector2& flat, float z = 0) : x(flat.x), y(flat.y), z(z) {}

  constexpr Vector2 xy() const { return {x, y}; }

  static constexpr float dot(const Vector3& a, const Vector3& b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
  /// right x up is forward.
  static constexpr Vector3 cross(const Vector3& a, const Vector3& b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
  }
  /// The part of the vector along the other; zero when that has no length.
  static constexpr Vector3 project(const Vector3& vector, const Vector3& onto) {
    const float size = onto.lengthSquared();
    return size < 1e-15f ? Vector3() : onto * (dot(vector, onto) / size);
  }
  template <class F>
  static constexpr Vector3 each(const Vector3& a, const Vector3& b, F apply) {
    return {apply(a.x, b.x), apply(a.y, b.y), apply(a.z, b.z)};
  }

  static const Vector3 zero, one, up, down, right, left, forward, back;

  float x = 0, y = 0, z = 0;
};
inline constexpr Vector3 Vector3::zero{0, 0, 0}, Vector3::one{1, 1, 1};
inline constexpr Vector3 Vector3::up{0, 1, 0}, Vector3::down{0, -1, 0};
inline constexpr Vector3 Vector3::right{1, 0, 0}, Vector3::left{-1, 0, 0};
inline constexpr Vector3 Vector3::forward{0, 0, 1}, Vector3::back{0, 0, -1};

template <>
struct Convert<Vector3> : ConvertNumbers<Vector3, 3> {};

}  // namespace engine
