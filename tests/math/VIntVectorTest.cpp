/*
 * Checks the fixed-point vectors and the rectangle built on the same numbers: lengths, angles,
 * turns, conversions and edges. Most expected values are exact, also where square roots and turns
 * are involved. Whole arguments mean units, while the helper below takes raw steps for the cases
 * where rounding shows.
 */
#include "ExactCases.h"
#include "math/geometry/LRectExt.h"
#include "math/geometry/VRect.h"

using namespace brelm;

namespace {

constexpr VInt3 raw(int64_t x, int64_t y, int64_t z) { return {VInt::Raw(x), VInt::Raw(y), VInt::Raw(z)}; }

TEST(VInt3, MeasuresExactly) {
  // Normalize changes the vector and returns its former raw length, so these three are changed by
  // the list below and looked at again afterwards.
  VInt3 place(3, 0, 4), tiny = raw(1, 1, 0), none;
  EXPECT_EQ(place.normalized(), raw(6000, 0, 8000));
  // The squares differ in scale: 25 units are raw 250000, while the raw square is 30000 * 30000 +
  // 40000 * 40000. The square of whole units cuts first, so 3.9999 and 1.9999 give 9 + 1. In the
  // last row the sum 12000 is divided once and gives 1; dividing each 4000 alone would give 0.
  expectExact({
      {"length from before", place.Normalize(), 50000},
      {"tiny length", tiny.Normalize(), 1},
      {"no length", none.Normalize(), 0},
      {"magnitude", VInt3(3, 0, 4).magnitude().i, 50000},
      {"square", VInt3(3, 0, 4).sqrMagnitude().i, 250000},
      {"raw square", VInt3(3, 0, 4).sqrMagnitudeL(), 2500000000},
      {"square of whole units", raw(39999, 19999, 0).sqrMagnitudeLong(), 10},
      {"a right angle", VInt3::Angle(VInt3::right, VInt3::forward), 90},
      {"a straight angle", VInt3::Angle(VInt3::right, -VInt3::right), 180},
      {"no angle", VInt3::Angle({1, 2, 3}, {1, 2, 3}), 0},
      {"angle with nothing", VInt3::Angle(VInt3::zero, {1, 2, 3}), 0},
      {"one division of the sum", VInt3::Dot(raw(1, 1, 1), raw(4000, 4000, 4000)).i, 1},
  });
  // The length 1.41 is reported as 1, yet the direction is precise. Dividing by the reported
  // length would have given 10000 twice.
  EXPECT_EQ(tiny, raw(7071, 7071, 0));
  EXPECT_EQ(VInt3::zero.normalized(), VInt3::zero);
}

TEST(VInt3, TurnsAndScales) {
  EXPECT_EQ(VInt3::forward.RotateY(90), VInt3::right);
  EXPECT_EQ(VInt3(0, 7, 1).RotateY(VFactor(15708, 10000)), VInt3::right) << "the result lies on the ground";
  // The turns apply about z, then x, then y: up tips to forward about x, and forward swings to
  // right about y. In the next check, right rises to up about z and then tips to forward about x.
  EXPECT_EQ(VInt3::up.RotateEuler(90, 90, 0), VInt3::right);
  EXPECT_EQ(VInt3::right.RotateEuler(VInt3(90, 0, 90)), VInt3::forward);
  EXPECT_EQ(VInt3(0.5f, 0.0f, 0.0f).NormalizeTo(5), VInt3(5, 0, 0));
  EXPECT_EQ(VInt3().NormalizeTo(5), VInt3::zero);
  EXPECT_EQ(VInt3::Reflect({1, -1, 0}, VInt3::up), VInt3(1, 1, 0));
  EXPECT_EQ(VInt3::Cross(VInt3::up, VInt3::forward), VInt3::right);
  // The results are whole units with ties to even: 2.5 and 1.5 both become 2.
  EXPECT_EQ(VInt3::Lerp({0, 0, 0}, {5, 10, 3}, 0.5f), VInt3(2, 5, 2));
  EXPECT_EQ(VInt3(1, 2, 3) / VInt::zero, VInt3(VInt::MaxValue, VInt::MaxValue, VInt::MaxValue));
  EXPECT_EQ(raw(3, 5, -3) * 0.5f, raw(2, 2, -2));
}

TEST(VInt3, ComesFromListsAndGoesToText) {
  const List<int32_t> four{1, 2, 3, 4}, two{1, 2};
  // A list with more than three numbers gives zero instead of its first three. VInt2 does take the
  // first two of a longer list.
  EXPECT_EQ(VInt3(four), VInt3::zero);
  EXPECT_EQ(VInt3(two), VInt3(1, 2, 0));
  EXPECT_EQ(VInt2(four), VInt2(1, 2));
  EXPECT_EQ(VInt3(1, 2, 3).GetHashCodeString(), "df8f6060");
  EXPECT_EQ(VInt3::zero.GetHashCodeString(), "");
  EXPECT_EQ(VInt3(1.5f, 2.0f, -3.0f).ToString(), "( 1.5, 2, -3)");
  EXPECT_EQ(VInt2(1, 2).ToString(), "(1, 2)");
}

TEST(VInt2, TurnsAgainstTheClock) {
  VInt2 vector(1, 0);
  vector.RotateDegree(90);
  EXPECT_EQ(vector, VInt2::up);
  // This overload takes radians as a fraction, here close to half of pi.
  vector.Rotate(VFactor(15708, 10000));
  EXPECT_EQ(vector, -VInt2::right);
  EXPECT_EQ(VInt2::Dot({1, 2}, {3, 4}), 11);
  EXPECT_EQ(VInt2(3, 4).magnitude(), 5);
}

TEST(VRect, HoldsItsLowerEdges) {
  // The numbers are the lower corner, then the upper one. Lower edges belong to the rectangle and
  // upper ones do not, so neighbours that touch do not overlap.
  const VRect rect(0, 0, 10, 10);
  EXPECT_TRUE(rect.Contains(VInt2::zero) && rect.Contains(VInt2(9.9999f, 5.0f)));
  EXPECT_FALSE(rect.Contains(VInt2(10, 5)) || rect.Contains(VInt2(5, 10)));
  EXPECT_FALSE(rect.Overlaps(VRect(10, 0, 20, 10)));
  EXPECT_TRUE(rect.Encapsulates(rect) && rect.Overlaps(VRect(9, 9, 20, 20)));
  EXPECT_EQ(VRect::OrderMinMax({10, 0, 0, 10}), rect);
  EXPECT_EQ(rect.ToString(), "(x:0, y:0, width:10, height:10)");
  // The second part of the flat vector becomes z, and the extra argument becomes the height.
  EXPECT_EQ(LRectExt::ToLVector3({1, 3}, 2), VInt3(1, 2, 3));
}

TEST(VRect, KeepsItsCentreWhenResized) {
  VRect rect;
  rect.xMaxRaw = rect.yMaxRaw = 10;
  rect.width(VInt::Raw(3));
  // The centre is at 5 and half of 3 counts as 2 downwards: 5 - 2 is 3, and 3 + 3 is 6.
  EXPECT_TRUE(rect.xMinRaw == 3 && rect.xMaxRaw == 6);
  rect.xMaxRaw = 8;
  rect.center(VInt2::zero);
  // The edges 3 and 8 are 5 apart. Half of that is cut to 2 on each side of the new centre, which
  // leaves 4.
  EXPECT_EQ(rect.width().i, 4) << "an odd width loses a step";
}

}  // namespace
