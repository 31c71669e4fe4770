/*
 * Holds the parts of `VInt` that need the full `VFactor` or the tables behind `IntMath`, and the
 * conversion of script values into `VInt`.
 */
#include "math/VInt.h"

#include "math/IntMath.h"

namespace brelm {

// Cut towards zero, so 2/3 becomes 6666 raw; a zero denominator gives 0 here, not `MaxValue`.
VInt::VInt(const VFactor& fraction) : i(Quotient(fraction.nom * VIntConst::Precision, fraction.den)) {}

std::string VInt::ToString() const { return roundedText(scalar(), 7); }

bool VInt::Equals(const Ptr<Object>& other) const { return other != nullptr && *this == unbox<VInt>(other); }

VInt VInt::SinByDegreeFast(int32_t degrees) { return Raw(IntMath::sinByDegreeFast(degrees)); }
VInt VInt::CosByDegreeFast(int32_t degrees) { return Raw(IntMath::cosByDegreeFast(degrees)); }
// The table's answer comes as a fraction and is brought to raw steps by `VFactor::VInt`; the fast
// variants above get raw steps directly.
VInt VInt::SinByDegree(VInt degrees) { return IntMath::sinByDegree(degrees).VInt(); }
VInt VInt::CosByDegree(VInt degrees) { return IntMath::cosByDegree(degrees).VInt(); }
VInt VInt::SinByRadian(const VFactor& radians) { return IntMath::sin(radians.nom, radians.den).VInt(); }
VInt VInt::CosByRadian(const VFactor& radians) { return IntMath::cos(radians.nom, radians.den).VInt(); }

}  // namespace brelm

namespace engine {

using brelm::VInt;

Fit Convert<VInt>::fit(const Value& value) {
  if (value.kind() == Value::Kind::Object) return holds<VInt>(value.object()) ? Fit::Exact : Fit::No;
  return value.kind() == Value::Kind::Integer || value.kind() == Value::Kind::Number ? Fit::Converted : Fit::No;
}

VInt Convert<VInt>::from(const Value& value) {
  // Whole units: 3 becomes 30000 raw, and the largest 64-bit number becomes `MaxValue`.
  if (value.kind() == Value::Kind::Integer) return value.integer();
  if (value.kind() == Value::Kind::Number) return VInt(static_cast<float>(value.number()));
  return unbox<VInt>(value.object());
}

}  // namespace engine
