/*
 * Compares integer math with exact results, so that each machine computes the same numbers.
 * Scalars and factors count in ten-thousandths, so 7071 stands for 0.7071. Results that come from
 * lookup tables are given as the tables yield them, including their coarseness, and a separate
 * test recomputes each table entry from the standard functions. The rest covers the borders: zero
 * divisors, overflow, parallel lines and empty polygons.
 */
#include "ExactCases.h"
#include "math/BitScale.h"
#include "math/VInt3.h"

using namespace brelm;

namespace {

TEST(IntMath, TakesExactRoots) {
  expectExact({
      {"99", IntMath::Sqrt(99), 9},
      {"100", IntMath::Sqrt(100), 10},
      {"0", IntMath::Sqrt(0), 0},
      {"-4", IntMath::Sqrt(-4), 0},
      {"scalar 2", IntMath::Sqrt(VInt(2)).i, 14142},
      {"all bits of 32", IntMath::Sqrt32(UINT32_MAX), 65535},
      {"all bits of 64", IntMath::Sqrt64(UINT64_MAX), UINT32_MAX},
  });
  // Squares are where a root taken as a double goes wrong.
  for (uint64_t root = 1; root < (uint64_t{1} << 32); root = root * 17 / 16 + 1) {
    // The roots grow by a sixteenth plus one and stay below 2^32, so their squares fit 64 bits.
    ASSERT_EQ(IntMath::Sqrt64(root * root), root);
    // One below a square has to give the next smaller root; near 2^64 a double rounds it up to the
    // square.
    ASSERT_EQ(IntMath::Sqrt64(root * root - 1), root - 1);
  }
}

TEST(IntMath, ReadsAnglesFromTables) {
  // A turn has 4096 entries and the index is cut towards zero before it wraps: 1 radian is 651.9,
  // so 651, and -1 radian is 4096 - 651 = 3445. One degree is 11.4 entries, and entry 11 gives 169
  // where the true sine is 175.
  expectExact({
      {"index of 1 radian", SinCosLookupTable::getIndex(10000, 10000), 651},
      {"index just below 0", SinCosLookupTable::getIndex(-1, 10000), 0},
      {"index of -1 radian", SinCosLookupTable::getIndex(-10000, 10000), 3445},
      {"sin 1 radian", IntMath::sin(10000, 10000).nom, 8407},
      {"cos 1 radian", IntMath::cos(10000, 10000).nom, 5415},
      {"sin 1 degree is coarse", IntMath::sinByDegreeFast(1), 169},
      {"cos 30", IntMath::cosByDegreeFast(30), 8663},
      {"sin 60", IntMath::sinByDegreeFast(60), 8655},
      {"sin 359", IntMath::sinByDegreeFast(359), -184},
      {"sin -90", IntMath::sinByDegreeFast(-90), -10000},
      {"cos 720", IntMath::cosByDegreeFast(720), 10000},
      {"sin 45 degrees", VInt::SinByDegree(45).i, 7071},
      {"atan2 nowhere", IntMath::atan2(0, 0).nom, 0},
      {"atan2 back", IntMath::atan2(0, -5).nom, 31416},
      {"atan2 back and down", IntMath::atan2(-1, -1).nom, -23562},
      {"atan2 1 1", IntMath::atan2(1, 1).nom, 7854},
      {"atan2 1 0", IntMath::atan2(1, 0).nom, 15708},
      {"acos 0", IntMath::acos(0, 1).nom, 15708},
      {"acos 5", IntMath::acos(5, 1).nom, 0},
      {"acos -1", IntMath::acos(-1, 1).nom, 31416},
      {"asin 1", IntMath::asin(1, 1).nom, 15707},
      {"asin -1", IntMath::asin(-1, 1).nom, -15707},
      {"yaw forward", IntMath::GetEulerYByDir(VInt3::forward).i, 0},
      {"yaw right", IntMath::GetEulerYByDir(VInt3::right).i, 900000},
  });
  // The results are not looked at; the calls only have to cope with arguments whose negation or
  // product overflows.
  for (const int64_t wild : {INT64_MAX, INT64_MIN, INT64_MAX / 100}) IntMath::atan2(wild, INT64_MIN);
}

TEST(IntMath, TablesAreTheRoundedFunctions) {
  for (int k = 0; k < 4096; ++k) {
    const auto index = static_cast<size_t>(k);
    ASSERT_EQ(SinCosLookupTable::sin_table[index], std::lround(std::sin(k * (2 * M_PI / 4096)) * 10000)) << k;
    ASSERT_EQ(SinCosLookupTable::cos_table[index], std::lround(std::cos(k * (2 * M_PI / 4096)) * 10000)) << k;
  }
  // Rows are y and columns x, 128 of each, and the division is an integer one: entry 129 is
  // atan2(1, 1), 7854.
  for (int k = 0; k < 16384; ++k)
    ASSERT_EQ(Atan2LookupTable::table[static_cast<size_t>(k)], std::lround(std::atan2(k / 128, k % 128) * 10000)) << k;
  // There are 1025 entries for -1 to 1, with 0 at entry 512, so both ends are exact.
  for (int k = 0; k <= 1024; ++k) {
    const auto index = static_cast<size_t>(k);
    ASSERT_EQ(AcosLookupTable::table[index], std::lround(std::acos((k - 512) / 512.0) * 10000)) << k;
    // Cut and not rounded, unlike the arc cosine above: 1.570796 gives 15707 here and 15708 there.
    ASSERT_EQ(AsinLookupTable::table[index], static_cast<int32_t>(std::asin((k - 512) / 512.0) * 10000)) << k;
  }
  // Each entry is i * 255 / 7, cut: 3 gives 109.3, so 109.
  EXPECT_EQ(BitScale::BITSCALE_3_TO_8, (std::array<uint8_t, 8>{0, 36, 72, 109, 145, 182, 218, 255}));
  // Nine is 9 * 31 / 255 = 1.09 on the 5-bit scale, so the floor is 1 and the ceiling 2. Seventeen
  // is exactly 1 on the 4-bit scale and its ceiling stays 1.
  EXPECT_TRUE(BitScale::BITSCALE_5_TO_8[5] == 41 && BitScale::BITSCALE_8_TO_5_FLOOR[9] == 1);
  EXPECT_TRUE(BitScale::BITSCALE_8_TO_5_CEIL[9] == 2 && BitScale::BITSCALE_8_TO_4_CEIL[17] == 1);
}

TEST(IntMath, DividesAndInterpolates) {
  const int32_t far = 2000000000;
  // The wrapped step is 2000000000 * 3 = 6000000000, which leaves 1705032704 in 32 bits, and a
  // quarter of that is 426258176. With VInt the fraction is limited to 0 to 1.
  expectExact({
      {"by 0", IntMath::Divide(7, 0), 0},
      {"smallest by -1", IntMath::Divide(INT64_MIN, int64_t{-1}), INT64_MIN},
      {"remainder by 0", Remainder(7, 0), 7},
      {"32-bit steps wrap", IntMath::Lerp(0, far, 3, 4), 426258176},
      {"64-bit steps do not", IntMath::Lerp(int64_t{0}, int64_t{far}, 3, 4), 1500000000},
      {"below the start", IntMath::Lerp(VInt(1), VInt(2), VInt::Raw(-1)).i, 10000},
      {"beyond the end", IntMath::Lerp(VInt(1), VInt(2), VInt(2)).i, 20000},
      {"17", IntMath::CeilPowerOfTwo(17), 32},
      {"16", IntMath::CeilPowerOfTwo(16), 16},
      {"0", IntMath::CeilPowerOfTwo(0), 0},
  });
  // Multiplies by 3 and divides by 2, so 1, 2, 3 become 1.5, 3, 4.5.
  EXPECT_EQ(IntMath::Divide(VInt3(1, 2, 3), 3, 2), VInt3(VInt::Raw(15000), VInt(3), VInt::Raw(45000)));
  // Dividing by a factor of zero gives the largest value, whereas the plain integers above give 0.
  EXPECT_EQ(IntMath::Divide(VInt2(1, 2), VFactor(0, 1)), VInt2(VInt::MaxValue, VInt::MaxValue));
}

TEST(IntMath, MeetsSegmentsAndPolygons) {
  VInt2 point, rest;
  // The second and fourth arguments are directions, not ends: (0, 10) plus half of (10, -10) is
  // (5, 5).
  EXPECT_TRUE(IntMath::IntersectSegment({0, 0}, {10, 10}, {0, 10}, {10, -10}, point));
  EXPECT_EQ(point, VInt2(5, 5));
  EXPECT_FALSE(IntMath::IntersectSegment({0, 0}, {2, 2}, {0, 10}, {10, -10}, point));
  EXPECT_EQ(point, VInt2(5, 5)) << "the lines still cross there";
  // Parallel lines have no crossing, so the point is set to zero and does not keep the former
  // result.
  EXPECT_FALSE(IntMath::IntersectSegment({0, 0}, {10, 0}, {0, 1}, {10, 0}, point));
  EXPECT_EQ(point, VInt2::zero);

  const VInt2 square[] = {{10, 0}, {20, 0}, {20, 10}, {10, 10}};
  // The way starts at (0, 2) and goes by (24, 6). It reaches x 10 at y 4.5, kept as 4 in whole
  // units. Of the remaining (14, 4) only (0, 4) runs along that side.
  EXPECT_TRUE(IntMath::SegIntersectPlg({0, 2}, {24, 6}, square, point, rest));
  EXPECT_EQ(point, VInt2(10, 4)) << "the nearer side";
  EXPECT_EQ(rest, VInt2(0, 4)) << "what is left slides along it";
  // This way ends at x 5, short of the square.
  EXPECT_FALSE(IntMath::SegIntersectPlg({0, 2}, {5, 0}, square, point, rest));
  EXPECT_FALSE(IntMath::SegIntersectPlg({0, 2}, {5, 0}, {}, point, rest));
}

TEST(IntMath, TransformsByLongAxes) {
  // Axes are 1000 long for a length of one, so the result is divided by 1000 and only the shift by
  // 1 remains.
  const VInt3 x(1000, 0, 0), y(0, 1000, 0), z(0, 0, 1000), trans(1, 1, 1), point(2, 3, 4);
  EXPECT_EQ(IntMath::Transform(point, x, y, z, trans), VInt3(3, 4, 5));
  // The scale counts in thousandths too: y is 3 * 2 + 1 = 7, and the shift itself is not scaled.
  EXPECT_EQ(IntMath::Transform(point, x, y, z, trans, VInt3(1000, 2000, 1000)), VInt3(3, 7, 5));
}

}  // namespace
