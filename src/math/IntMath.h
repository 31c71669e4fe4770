#pragma once
#include <span>

#include "math/LookupTables.h"
#include "math/VFactor.h"

namespace brelm {

class VInt2;
class VInt3;

/// Integer maths below the fixed-point types. Angles are fractions in radians or whole degrees; sines and arcs come
/// from tables, as fractions over 10000.
class IntMath {
 public:
  // ---- Division by the rule of battle logic (Integers.h), component by component

  static constexpr int64_t Divide(int64_t a, int64_t b) { return Quotient(a, b); }
  template <Int32 A, Int32 B>
  static constexpr int32_t Divide(A a, B b) {
    return Quotient<int32_t>(a, b);
  }
  static constexpr VInt Divide(VInt a, int64_t b) { return VInt::Raw(Quotient(a.i, b)); }
  static VInt2 Divide(const VInt2& a, int64_t b);
  static VInt3 Divide(const VInt3& a, int64_t b);
  /// Times m, then by b.
  static VInt2 Divide(const VInt2& a, int64_t m, int64_t b);
  static VInt3 Divide(const VInt3& a, int64_t m, int64_t b);
  /// The fraction passes through a float; `MaxValue` everywhere when it is 0.
  static VInt2 Divide(const VInt2& a, const VFactor& b);
  static VInt3 Divide(const VInt3& a, const VFactor& b);

  // ---- Square roots, without their fraction; 0 for negative numbers

  static uint32_t Sqrt32(uint32_t a) { return FloorSqrt(a); }
  static uint32_t Sqrt64(uint64_t a) { return FloorSqrt(a); }
  static int64_t SqrtLong(int64_t a) { return a < 1 ? 0 : FloorSqrt(static_cast<uint64_t>(a)); }
  /// For numbers below 2^62: the root of a larger one does not fit and comes out negative.
  static int32_t Sqrt(int64_t a) { return static_cast<int32_t>(SqrtLong(a)); }
  static VInt Sqrt(VInt a) { return VInt::Raw(Sqrt(a.i * VIntConst::Precision)); }
  /// The length that belongs to a squared raw length.
  static VInt SqrtAndMulPrecisionFactor(int64_t squared) { return VInt::Raw(Sqrt(squared)); }

  // ---- Trigonometry

  static VFactor sin(int64_t nom, int64_t den);
  static VFactor cos(int64_t nom, int64_t den);
  static void sincos(VFactor& s, VFactor& c, int64_t nom, int64_t den);
  static void sincos(VFactor& s, VFactor& c, const VFactor& radians) { sincos(s, c, radians.nom, radians.den); }
  static constexpr VFactor degToRad(VInt degrees) { return {VIntConst::Pi * degrees.i, VIntConst::PrecisionSqrMul180}; }
  static VFactor sinByDegree(VInt degrees);
  static VFactor cosByDegree(VInt degrees);
  /// x 10000.
  static int32_t sinByDegreeFast(int32_t degrees);
  static int32_t cosByDegreeFast(int32_t degrees);
  /// The angle of (x, y), -pi to pi.
  static VFactor atan2(int64_t y, int64_t x);
  /// What lies outside -1..1 counts as the nearer end.
  static VFactor acos(int64_t nom, int64_t den);
  static VFactor asin(int64_t nom, int64_t den);
  /// The yaw of a direction in degrees, from +z towards +x, -180 to 180.
  static VInt GetEulerYByDir(const VInt3& dir);

  // ---- Whole numbers

  static constexpr int64_t Clamp(int64_t a, int64_t min, int64_t max) { return a < min ? min : a > max ? max : a; }
  static constexpr int64_t Max(int64_t a, int64_t b) { return a > b ? a : b; }
  /// The part nom / den of the way.
  static constexpr int64_t Lerp(int64_t src, int64_t dest, int64_t nom, int64_t den) {
    return Quotient(src * den + (dest - src) * nom, den);
  }
  /// With 32-bit numbers all steps wrap at 32 bits.
  template <Int32 A, Int32 B, Int32 C, Int32 D>
  static constexpr int32_t Lerp(A src, B dest, C nom, D den) {
    return Quotient<int32_t>(src * den + (dest - src) * nom, den);
  }
  /// The factor is held to 0..1.
  static constexpr VInt Lerp(VInt src, VInt dest, VInt t) { return src + (dest - src) * VInt::Clamp01(t); }
  /// True for 0 as well.
  static constexpr bool IsPowerOfTwo(int32_t x) { return ((x - 1) & x) == 0; }
  /// The next power of two that is no smaller; 0 for 0.
  static int32_t CeilPowerOfTwo(int32_t x);

  // ---- Segments and polygons on the ground, in whole units: fractions are cut off first. A segment is a start and a
  // way.

  /// The line a x + b y + c = 0 through the segment.
  static void SegvecToLinegen(const VInt2& src, const VInt2& vec, int64_t& a, int64_t& b, int64_t& c);
  /// For a point of the segment's line.
  static bool IsPointOnSegment(const VInt2& src, const VInt2& vec, int64_t x, int64_t y);
  /// The point is where the two lines cross, even when the segments do not reach it; zero for parallel ones.
  static bool IntersectSegment(const VInt2& src1, const VInt2& vec1, const VInt2& src2, const VInt2& vec2,
                               VInt2& point);
  /// Where a movement first meets the outline, and what is left of it then, slid along the edge that it met.
  static bool SegIntersectPlg(const VInt2& src, const VInt2& vec, std::span<const VInt2> polygon, VInt2& nearPoint,
                              VInt2& projectVec);

  // ---- Points of a local frame. An axis is 1000 units long, and so is the scale that changes nothing.

  static VInt3 Transform(const VInt3& point, const VInt3& axis_x, const VInt3& axis_y, const VInt3& axis_z,
                         const VInt3& trans);
  /// In whole units.
  static VInt3 Transform(const VInt3& point, const VInt3& axis_x, const VInt3& axis_y, const VInt3& axis_z,
                         const VInt3& trans, const VInt3& scale);
  /// The frame that looks along `forward`.
  static VInt3 Transform(const VInt3& point, const VInt3& forward, const VInt3& trans);
  static VInt3 Transform(const VInt3& point, const VInt3& forward, const VInt3& trans, const VInt3& scale);
};

}  // namespace brelm
