/*
 * Computes angles, reflections, turns, rescaling and blends of battle vectors. The turns stay in
 * integers: products of raw values are summed at the doubled scale and then divided back. Angle
 * and Lerp pass through floats on the way. NormalizeTo changes its own vector, while the others
 * return new values.
 */
#include "math/VInt3.h"

#include <charconv>

#include "engine/math/Trigonometry.h"

namespace brelm {

VInt3::VInt3(std::span<const int32_t> list) {
  // A longer list is dropped whole, which also keeps the loop within the three pointers.
  if (list.size() > 3) return;
  VInt* const components[] = {&x, &y, &z};
  for (size_t n = 0; n < list.size(); ++n) *components[n] = list[n];
}

int32_t VInt3::Angle(const VInt3& a, const VInt3& b) {
  const VInt lengths = VInt::Raw(b.magnitude().i * a.magnitude().i / VIntConst::Precision);
  // Rounding can push the quotient just past 1 or -1, where the arc cosine has no value.
  const VInt cosine = VInt::Clamp(Dot(a, b) / lengths, VInt::negativeOne, VInt::One);
  const VInt radians(static_cast<float>(arcCosine(cosine.scalar())));
  return (radians * VInt::Rad2Deg).scalari();
}

// Takes away twice the part of v along n, which must have length 1: (1, -1, 0) on up becomes (1,
// 1, 0).
VInt3 VInt3::Reflect(const VInt3& v, const VInt3& n) { return v - n * (Dot(v, n) * VInt::Two); }

VInt3 VInt3::RotateY(const VFactor& radians) const {
  VFactor s, c;
  IntMath::sincos(s, c, radians);
  return {VInt::Raw(Quotient(x.i * c.nom + z.i * s.nom, s.den)), 0,
          VInt::Raw(Quotient(z.i * c.nom - x.i * s.nom, s.den))};
}

VInt3 VInt3::RotateY(int32_t degrees) const {
  const int64_t s = IntMath::sinByDegreeFast(degrees), c = IntMath::cosByDegreeFast(degrees);
  return {VInt::Raw(VInt::Sum(x.i * c, z.i * s) / VIntConst::Precision), 0,
          VInt::Raw(VInt::Sum(-(s * x.i), z.i * c) / VIntConst::Precision)};
}

VInt3 VInt3::RotateEuler(int32_t xDegree, int32_t yDegree, int32_t zDegree) const {
  // Every product of sines is cut to the scale at once: another grouping would give other last digits.
  const auto times = [](int64_t a, int64_t b) { return a * b / VIntConst::Precision; };
  const int64_t sx = IntMath::sinByDegreeFast(xDegree), cx = IntMath::cosByDegreeFast(xDegree);
  const int64_t sy = IntMath::sinByDegreeFast(yDegree), cy = IntMath::cosByDegreeFast(yDegree);
  const int64_t sz = IntMath::sinByDegreeFast(zDegree), cz = IntMath::cosByDegreeFast(zDegree);
  const int64_t sxsy = times(sy, sx), sxcy = times(cy, sx);

  const int64_t wide = VInt::Sum(
      VInt::Sum(x.i * (times(sxsy, sz) + times(cy, cz)), y.i * (times(sxsy, cz) - times(cy, sz))), z.i * times(cx, sy));
  const int64_t high = VInt::Sum(x.i * times(cx, sz), y.i * times(cx, cz)) - z.i * sx;
  const int64_t deep = VInt::Sum(
      VInt::Sum(x.i * (times(sxcy, sz) - times(sy, cz)), y.i * (times(sxcy, cz) + times(sy, sz))), z.i * times(cx, cy));
  return VInt3(VInt::Raw(wide), VInt::Raw(high), VInt::Raw(deep)) / VIntConst::Precision;
}

// Hundredths keep two decimals of the direction: (3, 0, 4) with n = 10 gives 300 and 400, a length
// of 500, then 6 and 8. If no component reaches a hundredth, the vector stays as it is.
VInt3 VInt3::NormalizeTo(int32_t n) {
  const auto hundredths = [](VInt a) { return static_cast<int64_t>(a * 100); };
  const int64_t hx = hundredths(x), hy = hundredths(y), hz = hundredths(z);
  const int64_t squared = hx * hx + hy * hy + hz * hz;
  if (squared == 0) return *this;
  const int64_t length = IntMath::Sqrt(squared);
  const auto rescaled = [&](int64_t h) { return static_cast<int32_t>(Quotient(h * n, length)); };
  return *this = {rescaled(hx), rescaled(hy), rescaled(hz)};
}

// Each share is rounded on its own, halves to even: from 3 to 5 at t = 0.5 gives 2 + 2.
VInt3 VInt3::Lerp(const VInt3& a, const VInt3& b, float t) {
  return Each(a, b, [t](VInt from, VInt to) {
    return VInt(RoundHalfEven<int32_t>((1 - t) * from.scalar()) + RoundHalfEven<int32_t>(to.scalar() * t));
  });
}

std::string VInt3::GetHashCodeString() const {
  // Unsigned, so that a negative hash prints without a sign and fits the eight digits.
  const auto hash = static_cast<uint32_t>(GetHashCode());
  if (hash == 0) return "";
  char digits[8];
  return std::string(digits, std::to_chars(digits, digits + sizeof digits, hash, 16).ptr);
}

std::string VInt3::ToString() const { return concat("( ", x.ToString(), ", ", y.ToString(), ", ", z.ToString(), ")"); }

}  // namespace brelm
