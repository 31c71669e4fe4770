/*
 * Reaches matrix elements by one running index and moves whole rows and columns in and out. The
 * call operators turn row and column into that index, so the element accesses made here end at the
 * check in operator[].
 */
#include "math/VIntMatrix33.h"

namespace brelm {

VInt& VIntMatrix33::operator[](int32_t index) {
  VInt* const elements[] = {&m00, &m10, &m20, &m01, &m11, &m21, &m02, &m12, &m22};
  if (index < 0 || index > 8) throw IndexOutOfRange("Invalid matrix index!");
  return *elements[index];
}

VInt3 VIntMatrix33::GetColumn(int32_t index) const {
  if (index < 0 || index > 2) throw IndexOutOfRange("Invalid column index!");
  return {(*this)(0, index), (*this)(1, index), (*this)(2, index)};
}

VInt3 VIntMatrix33::GetRow(int32_t index) const {
  // Needed because (3, 0) and (3, 1) would pass the element check as indices 3 and 6.
  if (index < 0 || index > 2) throw IndexOutOfRange("Invalid row index!");
  return {(*this)(index, 0), (*this)(index, 1), (*this)(index, 2)};
}

void VIntMatrix33::SetColumn(int32_t index, const VInt3& column) {
  (*this)(0, index) = column.x;
  (*this)(1, index) = column.y;
  (*this)(2, index) = column.z;
}

void VIntMatrix33::SetRow(int32_t index, const VInt3& row) {
  (*this)(index, 0) = row.x;
  (*this)(index, 1) = row.y;
  (*this)(index, 2) = row.z;
}

int32_t VIntMatrix33::GetHashCode() const {
  // The unequal shifts let the order of the columns count.
  return GetColumn(0).GetHashCode() ^ (GetColumn(1).GetHashCode() << 2) ^ (GetColumn(2).GetHashCode() >> 2);
}

}  // namespace brelm
