/*
 * Builds, combines and blends turns in fixed-point numbers and converts them to and from Euler
 * angles, axis with angle, and matrices. Euler angles are read by way of a matrix, and
 * LookRotation builds a matrix of three axes before it makes the quaternion. The blends all end in
 * LerpUnclamped, which restores length 1; products, Euler and AngleAxis leave the length as
 * rounding makes it.
 */
#include "math/VIntQuaternion.h"

namespace brelm {
namespace {

/// Everything from the tables comes in by way of a float.
VInt valueOf(const VFactor& fraction) { return VInt(fraction.single()); }

/// One turn added or taken off at most.
VInt withinOneTurn(VInt radians) {
  if (radians < VInt::zero) return radians + VInt::PI2;
  return radians > VInt::PI2 ? radians - VInt::PI2 : radians;
}

}  // namespace

VInt& VIntQuaternion::operator[](int32_t index) {
  VInt* const components[] = {&x, &y, &z, &w};
  if (index < 0 || index > 3) throw IndexOutOfRange("Invalid VIntQuaternion index!");
  return *components[index];
}

VIntQuaternion operator*(const VIntQuaternion& lhs, const VIntQuaternion& rhs) {
  return {lhs.w * rhs.x + lhs.x * rhs.w + lhs.y * rhs.z - lhs.z * rhs.y,
          lhs.w * rhs.y + lhs.y * rhs.w + lhs.z * rhs.x - lhs.x * rhs.z,
          lhs.w * rhs.z + lhs.z * rhs.w + lhs.x * rhs.y - lhs.y * rhs.x,
          lhs.w * rhs.w - lhs.x * rhs.x - lhs.y * rhs.y - lhs.z * rhs.z};
}

VInt3 operator*(const VIntQuaternion& rotation, const VInt3& point) {
  const VIntQuaternion& q = rotation;
  const VInt x2 = q.x * VInt::Two, y2 = q.y * VInt::Two, z2 = q.z * VInt::Two;
  // The terms of the rotation matrix for a quaternion of length 1. (0, 1, 0, 0) gives yy = 2 and 0
  // for the others, so x and z change sign and y stays: a half turn about y.
  const VInt xx = x2 * q.x, yy = y2 * q.y, zz = z2 * q.z;
  const VInt xy = y2 * q.x, xz = z2 * q.x, yz = z2 * q.y;
  const VInt wx = x2 * q.w, wy = y2 * q.w, wz = z2 * q.w;
  // In the middle row the plain 1 is meant: this one difference passes through floats.
  return {point.x * (VInt::One - (yy + zz)) + point.y * (xy - wz) + (xz + wy) * point.z,
          (xy + wz) * point.x + point.y * (1 - (xx + zz)) + point.z * (yz - wx),
          point.x * (xz - wy) + (yz + wx) * point.y + point.z * (VInt::One - (xx + yy))};
}

VIntQuaternion VIntQuaternion::Euler(VInt x, VInt y, VInt z) {
  const auto halfOf = [](VInt degrees, VInt& s, VInt& c) {
    // Both factors are raw, so the product carries the scale twice and PrecisionSquare is its
    // denominator; no digit is cut before the lookup.
    const int64_t radians = VInt::HalfDeg2Rad.i * degrees.i;
    s = valueOf(IntMath::sin(radians, VIntConst::PrecisionSquare));
    c = valueOf(IntMath::cos(radians, VIntConst::PrecisionSquare));
  };
  VIntQuaternion aboutX, aboutY, aboutZ;
  halfOf(x, aboutX.x, aboutX.w);
  halfOf(y, aboutY.y, aboutY.w);
  halfOf(z, aboutZ.z, aboutZ.w);
  return aboutY * aboutX * aboutZ;
}

VInt3 VIntQuaternion::eulerAngles() const { return MatrixToEuler(QuaternionToMatrix(*this)) * VInt::Rad2Deg; }

VIntMatrix33 VIntQuaternion::QuaternionToMatrix(const VIntQuaternion& quat) {
  // This is 1 at the scale of a product of two raw numbers. Each sum is built at that scale and
  // cut once by element; the diagonal relies on a quaternion of length 1.
  constexpr int64_t kOne = VIntConst::PrecisionSquare;
  const int64_t x = quat.x.i, y = quat.y.i, z = quat.z.i, w = quat.w.i;
  const int64_t x2 = x << 1, y2 = y << 1, z2 = z << 1;
  const auto element = [](int64_t sum) { return VInt::Raw(sum / VIntConst::Precision); };
  return {{element(kOne - y * y2 - z * z2), element(y2 * x + z2 * w), element(z2 * x - w * y2)},
          {element(y2 * x - z2 * w), element(kOne - x * x2 - z * z2), element(z2 * y + w * x2)},
          {element(z2 * x + w * y2), element(z2 * y - w * x2), element(kOne - x * x2 - y * y2)}};
}

VInt3 VIntQuaternion::MatrixToEuler(const VIntMatrix33& m) {
  VInt3 radians;
  // m12 is minus the sine of the turn about x. Strictly between the limits, the other elements
  // tell y and z apart.
  if (m.m12 < VInt::One && m.m12 > VInt::negativeOne) {
    radians = {valueOf(IntMath::asin(-m.m12.i, VIntConst::Precision)), valueOf(IntMath::atan2(m.m02.i, m.m22.i)),
               valueOf(IntMath::atan2(m.m10.i, m.m11.i))};
  } else if (m.m12 <= VInt::negativeOne) {
    // At a quarter turn about x the matrix shows only the difference of y and z, so z is set to 0
    // and y takes it all.
    radians = {VInt::HalfPI, valueOf(IntMath::atan2(m.m01.i, m.m00.i)), 0};
  } else {
    // Here only the sum of y and z shows, hence the changed sign of m01.
    radians = {-VInt::HalfPI, valueOf(IntMath::atan2(-m.m01.i, m.m00.i)), 0};
  }
  return {withinOneTurn(radians.x), withinOneTurn(radians.y), withinOneTurn(radians.z)};
}

VInt VIntQuaternion::Angle(const VIntQuaternion& a, const VIntQuaternion& b) {
  // A quaternion and its negative are the same turn, so the sign is dropped; the cap keeps
  // rounding errors within the range of the arc cosine. That yields half the angle, hence the
  // doubling.
  const VInt cosine = VInt::Min(VInt::Abs(Dot(a, b)), VInt::One);
  return valueOf(IntMath::acos(cosine.i, VIntConst::Precision)) * VInt::Two * VInt::Rad2Deg;
}

VIntQuaternion VIntQuaternion::AngleAxis(VInt angle, const VInt3& axis) {
  const VInt half = angle * VInt::Deg2Rad * VInt::PointFive;
  const VInt3 part = axis.normalized() * valueOf(IntMath::sin(half.i, VIntConst::Precision));
  return {part.x, part.y, part.z, valueOf(IntMath::cos(half.i, VIntConst::Precision))};
}

void VIntQuaternion::ToAngleAxis(VInt& angle, VInt3& axis) const {
  const VFactor half = IntMath::acos(w.i, VIntConst::Precision);
  // Without a turn any axis fits, and the sine used as divisor below would be 0.
  if (half.IsZero()) {
    angle = VInt::zero;
    axis = VInt3::right;
    return;
  }
  angle = VInt(half * 2) * VInt::Rad2Deg;
  // x, y and z hold the axis times the sine of the half angle, and the root is that sine.
  axis = VInt3(x, y, z) * (VInt::One / IntMath::Sqrt(VInt::One - w * w));
}

VIntQuaternion VIntQuaternion::Normalized() const {
  const VInt length = IntMath::Sqrt(Dot(*this, *this));
  return {x / length, y / length, z / length, w / length};
}

VIntQuaternion VIntQuaternion::LerpUnclamped(const VIntQuaternion& a, const VIntQuaternion& b, VInt t) {
  // Of the two quaternions for the turn b, the nearer one is taken.
  const bool isNear = Dot(a, b) >= VInt::zero;
  const auto between = [&](VInt from, VInt to) { return from + ((isNear ? to : -to) - from) * t; };
  // The straight line runs inside the unit sphere: halfway from (0, 0, 0, 1) to (0, 1, 0, 0) the
  // length is only about 0.71.
  return VIntQuaternion(between(a.x, b.x), between(a.y, b.y), between(a.z, b.z), between(a.w, b.w)).Normalized();
}

VIntQuaternion VIntQuaternion::Lerp(const VIntQuaternion& a, const VIntQuaternion& b, VInt t) {
  return LerpUnclamped(a, b, VInt::Clamp01(t));
}

VIntQuaternion VIntQuaternion::SlerpUnclamped(const VIntQuaternion& q1, const VIntQuaternion& q2, VInt t) {
  return Lerp(q1, q2, t);
}
VIntQuaternion VIntQuaternion::Slerp(const VIntQuaternion& a, const VIntQuaternion& b, VInt t) { return Lerp(a, b, t); }

VIntQuaternion VIntQuaternion::RotateTowards(const VIntQuaternion& from, const VIntQuaternion& to,
                                             VInt maxDegreesDelta) {
  const VInt angle = Angle(from, to);
  if (angle == VInt::zero) return to;
  // At 90 degrees apart and a limit of 30, t is a third; within the limit it is 1 and the target
  // is reached. As the blend is straight, a partial step only approximates maxDegreesDelta.
  return SlerpUnclamped(from, to, VInt::Min(VInt::One, maxDegreesDelta / angle));
}

VIntQuaternion VIntQuaternion::LookRotation(const VInt3& forward, const VInt3& upwards) {
  return MatrixToQuaternion(LookRotationToMatrix(forward, upwards));
}

VIntMatrix33 VIntQuaternion::LookRotationToMatrix(const VInt3& viewVec, const VInt3& upVec) {
  const VInt3 zAxis = viewVec / viewVec.magnitude();
  // The order matters: up x forward is right, and swapped factors would point the side axis the
  // other way. The view must be neither zero nor parallel to upVec, or no side direction exists.
  const VInt3 aside = VInt3::Cross(upVec, zAxis);
  const VInt3 xAxis = aside / aside.magnitude();
  return {xAxis, VInt3::Cross(zAxis, xAxis), zAxis};
}

VIntQuaternion VIntQuaternion::MatrixToQuaternion(const VIntMatrix33& m) {
  const VInt trace = m.m00 + m.m11 + m.m22;
  if (trace.i >= 1) {
    // root is twice w, so factor is 1 / (4w). The identity has trace 3, root 2 and w = 1.
    const VInt root = IntMath::Sqrt(trace + VInt::One), factor = VInt::PointFive / root;
    return VIntQuaternion((m.m21 - m.m12) * factor, (m.m02 - m.m20) * factor, (m.m10 - m.m01) * factor,
                          VInt::PointFive * root)
        .Normalized();
  }
  // The largest element of the diagonal leads; equal ones leave the lead to the first.
  int32_t i = m.m11 > m.m00 ? 1 : 0;
  if (m.m22 > m(i, i)) i = 2;
  const int32_t j = (i + 1) % 3, k = (j + 1) % 3;
  // root is twice component i, and leading with the largest keeps the divisor well away from 0. A
  // half turn about y has the diagonal -1, 1, -1: i = 1, root = 2, q.y = 1.
  const VInt root = IntMath::Sqrt(m(i, i) - m(j, j) - m(k, k) + 1);
  if (root < VInt::zero) throw IndexOutOfRange("error!");
  const VInt factor = VInt::PointFive / root;
  VIntQuaternion q;
  q[i] = VInt::PointFive * root;
  q[j] = (m(j, i) + m(i, j)) * factor;
  q[k] = (m(k, i) + m(i, k)) * factor;
  q.w = (m(k, j) - m(j, k)) * factor;
  return q.Normalized();
}

VIntQuaternion VIntQuaternion::FromToRotation(const VInt3&, const VInt3&) { throw IndexOutOfRange("Not Available!"); }
void VIntQuaternion::SetFromToRotation(const VInt3& fromDirection, const VInt3& toDirection) {
  *this = FromToRotation(fromDirection, toDirection);
}

int32_t VIntQuaternion::GetHashCode() const {
  // The unequal shifts let swapped components give different hashes.
  return x.GetHashCode() ^ (y.GetHashCode() << 2) ^ (z.GetHashCode() >> 2) ^ (w.GetHashCode() >> 1);
}

std::string VIntQuaternion::ToString() const {
  return concat("(", x.ToString(), ", ", y.ToString(), ", ", z.ToString(), ", ", w.ToString(), ")");
}

}  // namespace brelm
