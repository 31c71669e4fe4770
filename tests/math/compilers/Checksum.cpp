// A program of its own: runs the arithmetic that battles stand on, with odd inputs and all, and prints a checksum of
// the results. It includes the sources, so that the compiler at hand compiles every part of them.
#include <bit>
#include <cstdio>

#include "engine/base/Error.cpp"
#include "engine/base/Text.cpp"
#include "engine/math/Rotation.cpp"
#include "engine/math/Trigonometry.cpp"
#include "math/IntMath.cpp"
#include "math/LookupTables.cpp"
#include "math/VFactor.cpp"
#include "math/VInt.cpp"
#include "math/VInt2.cpp"
#include "math/VInt3.cpp"
#include "math/VIntMatrix33.cpp"
#include "math/VIntQuaternion.cpp"
#include "math/geometry/MathUtil.cpp"
#include "math/random/SubtractiveRandom.cpp"

using namespace brelm;

namespace {

/// Random bits for the inputs, and the checksum of what came out.
class Mill {
 public:
  /// Of any size, small ones as often as large ones.
  int64_t number() {
    // Unsigned arithmetic wraps by definition, so the sequence is the same on all platforms.
    m_bits = m_bits * 6364136223846793005u + 1442695040888963407u;
    // The low bits of such a sequence repeat after short periods; folding higher bits into them
    // hides that.
    const uint64_t mixed = m_bits ^ (m_bits >> 29);
    // The top six bits choose a shift from 0 to 63. It keeps the sign, so a shift of 0 leaves a
    // full 64-bit number and one of 63 leaves just 0 or -1. Zero divisors and extreme values
    // therefore both turn up.
    return static_cast<int64_t>(mixed) >> (m_bits >> 58);
  }
  VInt scalar() { return VInt::Raw(number()); }
  /// Within the places and directions of a battle.
  VInt near() { return VInt::Raw(number() >> 40); }
  // Braces evaluate from left to right, so x, y and z get the same draws under every compiler.
  // Function arguments in parentheses have no such order.
  VInt3 place() { return {near(), near(), near()}; }
  VIntQuaternion turn() {
    // Drawn in a statement of its own: as two arguments of one call, the places could be drawn in
    // either order, and the checksum would depend on the compiler.
    const VInt3 forward = place();
    return VIntQuaternion::LookRotation(forward, place());
  }

  void take(AnyInteger auto result) {
    // The old sum is multiplied by an odd number and rotated, which loses no bits, before the
    // result is mixed in. The order of the results therefore counts as well as their values.
    m_sum = std::rotl(m_sum * 0x9E3779B97F4A7C15u, 23) ^ static_cast<uint64_t>(result);
  }
  void take(VInt result) { take(result.i); }
  void take(VInt2 result) { take(result.x), take(result.y); }
  void take(const VInt3& result) { take(result.xz()), take(result.y); }
  void take(const VIntQuaternion& result) { take(VInt3(result.x, result.y, result.z)), take(result.w); }
  // By its bits, so that a difference in the last place shows, and also one between 0 and -0.
  void take(float result) { take(std::bit_cast<int32_t>(result)); }
  uint64_t sum() const { return m_sum; }

 private:
  // The fixed start makes each run draw the same inputs.
  uint64_t m_bits = 1, m_sum = 0;
};

void scalars(Mill& mill) {
  const VInt a = mill.scalar(), b = mill.scalar();
  // Numbers that do not fit keep their lower 32 bits, so the sign can change.
  const auto n = static_cast<int32_t>(mill.number());
  const int64_t wide = mill.number();
  // Dividing by 3 gives fractions that are rarely exact in binary, so the roundings get work.
  const float f = b.scalar() / 3;
  // Each kind of operand goes through its own overload with its own rounding, so one of them
  // cannot stand for the others.
  for (const VInt result : {a + b, a + n, a + f, a - b, a - n, a - wide, a - f, n - a, wide - a, f - a})
    mill.take(result);
  // The divisors b, n and f are 0 in some rounds, which brings the answers for division by zero
  // into the sum.
  for (const VInt result : {a * b, a * n, a * f, a * static_cast<double>(f), a / b, a / n, a / f}) mill.take(result);
  for (const VInt result :
       {VInt(VFactor(wide, n)), VFactor(wide, n).VInt(), a * VFactor(n, wide), a / VFactor(n, wide)})
    mill.take(result);
  mill.take(a.scalari());
  mill.take(a.scalarL());
  mill.take(static_cast<int64_t>(a));
  mill.take(IntMath::Sqrt(a));
  mill.take(IntMath::Lerp(a, b, mill.near()));
}

void angles(Mill& mill) {
  const int64_t nom = mill.number(), den = mill.number();
  // Both parts can be 0 or negative. Only the numerators of the results are added to the sum.
  for (const VFactor& result : {IntMath::sin(nom, den), IntMath::cos(nom, den), IntMath::atan2(nom, den),
                                IntMath::acos(nom, den), IntMath::asin(nom, den)})
    mill.take(result.nom);
  mill.take(VInt::SinByDegree(mill.near()));
  mill.take(VInt::CosByDegreeFast(static_cast<int32_t>(nom)));
}

void vectors(Mill& mill) {
  const VInt3 a = mill.place(), b = mill.place();
  // The shift leaves 30 bits. The value fits an int32, and so does its negation further down.
  const auto degrees = static_cast<int32_t>(mill.number() >> 34);
  const float f = mill.near().scalar();
  for (const VInt3& result :
       {VInt3::Cross(a, b), a.normalized(), a * f, a / VInt(f), VInt3::Reflect(a, b.normalized()), a.RotateY(degrees),
        a.RotateEuler(degrees, degrees / 2, -degrees), VInt3::Lerp(a, b, f), MathUtil::RotateRound(a, b, degrees),
        VInt3(a).NormalizeTo(degrees), IntMath::Transform(a, b, a)})
    mill.take(result);
  mill.take(VInt3::Angle(a, b));
  mill.take(a.sqrMagnitude());
  mill.take(VInt2::Dot(a.xz(), b.xz()));
  mill.take(MathUtil::IsPositionInSector(a, b, a.normalized(), VInt::PointFive, mill.near()) ? 1 : 0);
  mill.take(MathUtil::CompressMoveDir(a.vec3()));
  mill.take(MathUtil::LerpAngleClamp(a.x.scalar(), b.x.scalar(), f, 1, 50));
}

void turns(Mill& mill) {
  const VIntQuaternion a = mill.turn(), b = mill.turn();
  const VInt3 place = mill.place();
  mill.take(a * b);
  mill.take(a * place);
  mill.take(a.eulerAngles());
  mill.take(VIntQuaternion::Euler(place));
  mill.take(VIntQuaternion::RotateTowards(a, b, mill.near()));
  mill.take(VIntQuaternion::AngleAxis(mill.near(), place));
}

void chance(Mill& mill) {
  SubtractiveRandom random(static_cast<int32_t>(mill.number()));
  const auto a = static_cast<int32_t>(mill.number()), b = static_cast<int32_t>(mill.number());
  // DrawRange throws when the lower bound is above the upper one, so the pair is put in order
  // first.
  for (int i = 0; i < 3; ++i) mill.take(random.DrawRange(std::min(a, b), std::max(a, b)));
  // The cast chooses the overload for floats, since there is none for double.
  mill.take(static_cast<float>(random.DrawFraction()));
}

}  // namespace

int main() {
  Mill mill;
  // All rounds share one mill, and the parts run in a fixed order. One draw more or less in any
  // part shifts the inputs of everything after it and changes the sum, even where the arithmetic
  // is the same.
  for (int round = 0; round < 20000; ++round) {
    for (const auto part : {scalars, angles, vectors, turns, chance}) part(mill);
  }
  // Two builds agree if they print the same 16 digits; the program itself judges nothing.
  std::printf("%016llx\n", static_cast<unsigned long long>(mill.sum()));
}
