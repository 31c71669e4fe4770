/*
 * Brings the fourth component to the shared vector code. The operators of the base build their
 * results through each and measure through dot, so a change to the components must keep those two
 * functions right.
 */
#pragma once
#include "engine/math/Vector3.h"

namespace engine {

/// Four numbers that belong together: a row of a matrix, a value for a shader.
class Vector4 : public Vector<Vector4> {
 public:
  constexpr Vector4() = default;
  constexpr Vector4(float x, float y, float z = 0, float w = 0) : x(x), y(y), z(z), w(w) {}
  constexpr explicit Vector4(const Vector3& vector, float w = 0) : x(vector.x), y(vector.y), z(vector.z), w(w) {}

  constexpr Vector3 xyz() const { return {x, y, z}; }

  static constexpr float dot(const Vector4& a, const Vector4& b) {
    return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
  }
  template <class F>
  static constexpr Vector4 each(const Vector4& a, const Vector4& b, F apply) {
    return {apply(a.x, b.x), apply(a.y, b.y), apply(a.z, b.z), apply(a.w, b.w)};
  }

  static const Vector4 zero, one;

  float x = 0, y = 0, z = 0, w = 0;
};
// Defined after the class, because the type is not yet complete inside its own body.
inline constexpr Vector4 Vector4::zero{0, 0, 0, 0}, Vector4::one{1, 1, 1, 1};

template <>
struct Convert<Vector4> : ConvertNumbers<Vector4, 4> {};

}  // namespace engine
