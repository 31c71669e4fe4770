/*
 * Turns ground vectors in raw integers: both products are summed before the single division back
 * to scale, so each new component loses precision only once.
 */
#include "math/VInt2.h"

namespace brelm {

VInt2::VInt2(std::span<const int32_t> list) {
  if (list.size() > 0) x = list[0];
  if (list.size() > 1) y = list[1];
}

// Both results are computed from the old x and y before the assignment.
void VInt2::Rotate(const VFactor& radians) {
  VFactor s, c;
  IntMath::sincos(s, c, radians);
  *this = {VInt::Raw(Quotient(x.i * c.nom - y.i * s.nom, s.den)),
           VInt::Raw(Quotient(x.i * s.nom + y.i * c.nom, s.den))};
}

void VInt2::RotateDegree(int32_t degrees) {
  const int64_t s = IntMath::sinByDegreeFast(degrees), c = IntMath::cosByDegreeFast(degrees);
  *this = {VInt::Raw((x.i * c - y.i * s) / VIntConst::Precision),
           VInt::Raw((x.i * s + y.i * c) / VIntConst::Precision)};
}

std::string VInt2::ToString() const { return concat("(", x.ToString(), ", ", y.ToString(), ")"); }

}  // namespace brelm
