/*
 * Computes the tables of sines, arc tangents, arc cosines and arc sines during compilation, from
 * short series and a Newton root. Helpers approximate each function over a narrow range, the entry
 * functions bring an index into that range, and `tableOf` collects the scaled integers. The sine
 * table must stay first, since the cosines read from it and the degree tables read from both.
 */
#include "math/LookupTables.h"

#include <numbers>

#include "math/VInt.h"

namespace brelm {
namespace {

// The compiler computes the tables. No entry lies so near to a rounding edge that the last digits of a series matter.
constexpr double kPiExact = std::numbers::pi;

/// For angles from 0 to a quarter turn.
constexpr double sineOf(double angle) {
  // Nested from the innermost term outwards: n runs from 21 down to 3, so the series ends at the
  // 21st power.
  double sum = 1;
  for (int n = 21; n > 1; n -= 2) sum = 1 - sum * angle * angle / (n * (n - 1));
  return angle * sum;
}

constexpr double rootOf(double value) {
  double root = 1;
  for (int i = 0; i < 40; ++i) root = (root + value / root) / 2;
  return root;
}

/// For slopes from 0 to 1. The angle of slope 1/2 is taken off first, so that the series is short.
constexpr double arcTangentOfSlope(double slope) {
  const double rest = (slope - 0.5) / (1 + slope * 0.5);
  double sum = 0;
  for (int n = 35; n > 0; n -= 2) sum = 1.0 / n - rest * rest * sum;
  return 0.46364760900080612 + rest * sum;
}
constexpr double arcTangent(double y, double x) {
  // Also keeps (0, 0) from dividing 0 by 0.
  if (y == 0) return 0;
  return y <= x ? arcTangentOfSlope(y / x) : kPiExact / 2 - arcTangentOfSlope(x / y);
}
constexpr double arcSine(double sine) {
  const double size = sine < 0 ? -sine : sine;
  const double angle = size == 1 ? kPiExact / 2 : arcTangent(size, rootOf(1 - size * size));
  return sine < 0 ? -angle : angle;
}

constexpr int32_t nearest(double value) { return static_cast<int32_t>(value < 0 ? value - 0.5 : value + 0.5); }

template <size_t kCount, class Entry>
constexpr std::array<int32_t, kCount> tableOf(Entry entry) {
  std::array<int32_t, kCount> table{};
  for (size_t i = 0; i < kCount; ++i) table[i] = entry(static_cast<int>(i));
  return table;
}

constexpr int32_t sineEntry(int index) {
  constexpr int kQuarter = SinCosLookupTable::COUNT / 4;
  const int quarter = index / kQuarter % 4, rest = index % kQuarter;
  // Odd quarters are read backwards and the second half turn is negated. Index 3072 is quarter 3
  // with rest 0, so it takes the sine of 1024 steps, a quarter turn, and stores -10000.
  const double sine = sineOf((quarter % 2 == 0 ? rest : kQuarter - rest) * (kPiExact / 2 / kQuarter));
  return nearest((quarter < 2 ? sine : -sine) * SinCosLookupTable::FACTOR);
}

constexpr double ratioAt(int index) {
  return static_cast<double>(index - AcosLookupTable::HALF_COUNT) / AcosLookupTable::HALF_COUNT;
}

}  // namespace

constexpr std::array<int32_t, SinCosLookupTable::COUNT> SinCosLookupTable::sin_table = tableOf<COUNT>(sineEntry);
constexpr std::array<int32_t, SinCosLookupTable::COUNT> SinCosLookupTable::cos_table =
    tableOf<COUNT>([](int index) { return sin_table[static_cast<size_t>(index + COUNT / 4) & MASK]; });
// The position is cut to a whole step: 30 degrees give 512 * 30 / 45 = 341, and so 4996 instead of
// 5000.
constexpr std::array<int32_t, 360> SinCosLookupTable::degree_sin_table =
    tableOf<360>([](int degree) { return sin_table[static_cast<size_t>(512 * degree / 45)]; });
constexpr std::array<int32_t, 360> SinCosLookupTable::degree_cos_table =
    tableOf<360>([](int degree) { return cos_table[static_cast<size_t>(512 * degree / 45)]; });

constexpr std::array<int32_t, Atan2LookupTable::COUNT> Atan2LookupTable::table = tableOf<COUNT>([](int index) {
  const int y = index / DIM, x = index % DIM;
  return nearest(arcTangent(y, x) * 10000);
});
constexpr std::array<int32_t, AcosLookupTable::COUNT + 1> AcosLookupTable::table =
    tableOf<COUNT + 1>([](int index) { return nearest((kPiExact / 2 - arcSine(ratioAt(index))) * 10000); });
// Entry 768 stands for 0.5 and holds 5235, while the arc cosine there is 10472.
constexpr std::array<int32_t, AsinLookupTable::COUNT + 1> AsinLookupTable::table =
    tableOf<COUNT + 1>([](int index) { return static_cast<int32_t>(arcSine(ratioAt(index)) * 10000); });

int32_t SinCosLookupTable::getIndex(int64_t nom, int64_t den) {
  // A quarter turn, 15708 / 10000, gives 1024. The mask wraps further turns and negative angles:
  // -1024 becomes 3072. A zero denominator gives entry 0.
  return static_cast<int32_t>(Quotient(nom * NOM_MUL, den * VIntConst::Pi2) & MASK);
}

}  // namespace brelm
