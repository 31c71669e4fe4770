#pragma once
#include "engine/math/Rotation.h"
#include "engine/math/Vector4.h"

namespace engine {

/// A 4x4 matrix for column vectors: `a * b` applies b first.
class Matrix4 {
 public:
  /// The identity.
  constexpr Matrix4() = default;

  static const Matrix4 identity, zero;

  /// Scales, then turns, then moves.
  static Matrix4 placement(const Vector3& position, const Rotation& rotation, const Vector3& scale = Vector3::one);
  /// Projections of a camera that looks along -z; depth becomes -1 at `near` to 1 at `far`.
  static Matrix4 orthographic(float left, float right, float bottom, float top, float near, float far);
  /// `fieldOfView` is the vertical angle in degrees, `aspect` width by height.
  static Matrix4 perspective(float fieldOfView, float aspect, float near, float far);

  constexpr float& operator()(int row, int column) { return rows_[row][column]; }
  constexpr float operator()(int row, int column) const { return rows_[row][column]; }
  constexpr Vector4 row(int index) const {
    return {rows_[index][0], rows_[index][1], rows_[index][2], rows_[index][3]};
  }
  constexpr Vector4 column(int index) const {
    return {rows_[0][index], rows_[1][index], rows_[2][index], rows_[3][index]};
  }
  void setRow(int index, const Vector4& values);
  void setColumn(int index, const Vector4& values);

  friend Matrix4 operator*(const Matrix4& a, const Matrix4& b);
  friend constexpr Vector4 operator*(const Matrix4& m, const Vector4& v) {
    return {Vector4::dot(m.row(0), v), Vector4::dot(m.row(1), v), Vector4::dot(m.row(2), v), Vector4::dot(m.row(3), v)};
  }
  friend bool operator==(const Matrix4& a, const Matrix4& b);

  /// The place of a point, without projection: the last row is taken for (0, 0, 0, 1).
  constexpr Vector3 point(const Vector3& p) const {
    return {rows_[0][0] * p.x + rows_[0][1] * p.y + rows_[0][2] * p.z + rows_[0][3],
            rows_[1][0] * p.x + rows_[1][1] * p.y + rows_[1][2] * p.z + rows_[1][3],
            rows_[2][0] * p.x + rows_[2][1] * p.y + rows_[2][2] * p.z + rows_[2][3]};
  }
  /// The place of a point, divided by its depth.
  Vector3 projectedPoint(const Vector3& p) const;
  /// A direction is turned and scaled, but not moved.
  constexpr Vector3 direction(const Vector3& d) const {
    return {rows_[0][0] * d.x + rows_[0][1] * d.y + rows_[0][2] * d.z,
            rows_[1][0] * d.x + rows_[1][1] * d.y + rows_[1][2] * d.z,
            rows_[2][0] * d.x + rows_[2][1] * d.y + rows_[2][2] * d.z};
  }

  Matrix4 transposed() const;
  /// All zeros when there is no inverse.
  Matrix4 inverse() const;

  /// What `placement` was made of, as far as it can still be told.
  Vector3 position() const { return {rows_[0][3], rows_[1][3], rows_[2][3]}; }
  Rotation rotation() const;
  Vector3 scale() const;

 private:
  float rows_[4][4] = {{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}};
};

}  // namespace engine
