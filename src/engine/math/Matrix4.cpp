/*
 * Builds, combines and takes apart 4x4 matrices whose translation sits in the last column. The
 * builders start from the default identity and overwrite the rows or columns that differ. Points
 * go through a product with w set to 1, and only projectedPoint divides by the resulting w. The
 * inverse is worked out in double and rounded to float at the end. The rotation and scale readers
 * go by the first three columns, as placement filled them.
 */
#include "engine/math/Matrix4.h"

namespace engine {

const Matrix4 Matrix4::identity;
const Matrix4 Matrix4::zero = [] {
  Matrix4 result;
  // A new matrix is the identity, so clearing the diagonal is enough.
  for (int i = 0; i < 4; ++i) result(i, i) = 0;
  return result;
}();

Matrix4 Matrix4::placement(const Vector3& position, const Rotation& rotation, const Vector3& scale) {
  Matrix4 result;
  // The first three columns are where the unit axes end up, each stretched by its own scale: the
  // product move * turn * scale written out directly.
  result.setColumn(0, Vector4(rotation * Vector3::right * scale.x));
  result.setColumn(1, Vector4(rotation * Vector3::up * scale.y));
  result.setColumn(2, Vector4(rotation * Vector3::forward * scale.z));
  result.setColumn(3, Vector4(position, 1));
  return result;
}

Matrix4 Matrix4::orthographic(float left, float right, float bottom, float top, float near, float far) {
  Matrix4 result;
  // With left 0 and right 800 the row is 2/800 and -1, so x = 0 gives -1 and x = 800 gives 1.
  // Equal opposite edges would divide by 0.
  result.setRow(0, {2 / (right - left), 0, 0, -(right + left) / (right - left)});
  result.setRow(1, {0, 2 / (top - bottom), 0, -(top + bottom) / (top - bottom)});
  result.setRow(2, {0, 0, -2 / (far - near), -(far + near) / (far - near)});
  return result;
}

Matrix4 Matrix4::perspective(float fieldOfView, float aspect, float near, float far) {
  const SinCos half = sinCosOfDegrees(fieldOfView / 2);
  const auto zoom = static_cast<float>(half.cos / half.sin);
  Matrix4 result;
  result.setRow(0, {zoom / aspect, 0});
  result.setRow(1, {0, zoom});
  // With near 1 and far 3 the row ends in -2 and -3. A point at z = -1 gets depth -1 over w 1, one
  // at z = -3 gets 3 over w 3, so the range runs from -1 to 1 after the division by w.
  result.setRow(2, {0, 0, -(far + near) / (far - near), -2 * far * near / (far - near)});
  result.setRow(3, {0, 0, -1, 0});
  return result;
}

void Matrix4::setRow(int index, const Vector4& values) {
  float* row = rows_[index];
  row[0] = values.x, row[1] = values.y, row[2] = values.z, row[3] = values.w;
}

void Matrix4::setColumn(int index, const Vector4& values) {
  rows_[0][index] = values.x, rows_[1][index] = values.y, rows_[2][index] = values.z, rows_[3][index] = values.w;
}

Matrix4 operator*(const Matrix4& a, const Matrix4& b) {
  Matrix4 result;
  for (int row = 0; row < 4; ++row) {
    for (int column = 0; column < 4; ++column) {
      float sum = a(row, 0) * b(0, column);
      for (int i = 1; i < 4; ++i) sum += a(row, i) * b(i, column);
      result(row, column) = sum;
    }
  }
  return result;
}

bool operator==(const Matrix4& a, const Matrix4& b) {
  return a.row(0) == b.row(0) && a.row(1) == b.row(1) && a.row(2) == b.row(2) && a.row(3) == b.row(3);
}

Vector3 Matrix4::projectedPoint(const Vector3& p) const {
  // Under a perspective matrix w is -p.z, the distance ahead of the camera; w must not be 0 here.
  const Vector4 place = *this * Vector4(p, 1);
  return place.xyz() / place.w;
}

Matrix4 Matrix4::transposed() const {
  Matrix4 result;
  for (int i = 0; i < 4; ++i) result.setRow(i, column(i));
  return result;
}

Matrix4 Matrix4::inverse() const {
  // Row by row, each time with the largest pivot that is left.
  double left[4][8] = {};
  for (int row = 0; row < 4; ++row) {
    for (int column = 0; column < 4; ++column) left[row][column] = rows_[row][column];
    // The right half starts as the identity. Every row operation works on all eight columns, so
    // once the left half is the identity the right half holds the inverse.
    left[row][4 + row] = 1;
  }
  for (int step = 0; step < 4; ++step) {
    int best = step;
    for (int row = step + 1; row < 4; ++row) {
      if (std::abs(left[row][step]) > std::abs(left[best][step])) best = row;
    }
    if (left[best][step] == 0) return zero;
    std::swap(left[best], left[step]);
    // Copied first, because the division turns left[step][step] itself into 1.
    const double pivot = left[step][step];
    for (double& value : left[step]) value /= pivot;
    for (int row = 0; row < 4; ++row) {
      // The pivot row must not be subtracted from itself, hence the factor 0. Elsewhere the factor
      // is copied because its own cell becomes 0 during the loop.
      const double factor = row == step ? 0 : left[row][step];
      for (int column = 0; factor != 0 && column < 8; ++column) left[row][column] -= factor * left[step][column];
    }
  }
  Matrix4 result;
  for (int row = 0; row < 4; ++row) {
    for (int column = 0; column < 4; ++column) result(row, column) = static_cast<float>(left[row][4 + column]);
  }
  return result;
}

// look makes both directions length 1, so scale drops out. Column 0 is not consulted, so a
// mirrored x axis leaves no trace in the result.
Rotation Matrix4::rotation() const { return Rotation::look(column(2).xyz(), column(1).xyz()); }

// Lengths carry no sign: a scale of -2 reads back as 2.
Vector3 Matrix4::scale() const { return {column(0).length(), column(1).length(), column(2).length()}; }

}  // namespace engine
