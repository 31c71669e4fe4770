/*
 * Checks fixed-point rotations: what the identity leaves alone, how degrees and directions become
 * quaternions and come back, and how two of them are blended. Results that go through tables are
 * pinned to their exact raw values or given a small margin. The matrix of the same number type is
 * checked at the end, for its products and its index rules.
 */
#include "math/VIntQuaternion.h"

#include "ExactCases.h"

using namespace brelm;

namespace {

constexpr VIntQuaternion raw(int64_t x, int64_t y, int64_t z, int64_t w) {
  return {VInt::Raw(x), VInt::Raw(y), VInt::Raw(z), VInt::Raw(w)};
}
// Its length is about 0.975, not 1, so an operation that normalized its result would show.
const VIntQuaternion kSome = raw(1000, 2000, 3000, 9000);

TEST(VIntQuaternion, LeavesThingsAloneAsIdentity) {
  const VIntQuaternion identity = VIntQuaternion::identity;
  EXPECT_EQ(identity * kSome, kSome);
  EXPECT_EQ(identity * VInt3(1, 2, 3), VInt3(1, 2, 3));
  EXPECT_EQ(VIntQuaternion::Euler(0, 0, 0), identity);
  EXPECT_EQ(VIntQuaternion::Angle(identity, identity), 0);
  EXPECT_EQ(VIntQuaternion::RotateTowards(identity, identity, 5), identity);
  EXPECT_EQ(VIntQuaternion::LookRotation(VInt3::forward), identity);
  VInt angle;
  VInt3 axis;
  // The identity has no axis of its own, and the agreed answer is the right vector with angle 0.
  identity.ToAngleAxis(angle, axis);
  EXPECT_TRUE(angle == 0 && axis == VInt3::right);
}

TEST(VIntQuaternion, TurnsALittleShortOfTheDegrees) {
  // An exact quarter turn would have 7071 in both places. These two values make a turn of about
  // 89.6 degrees.
  EXPECT_EQ(VIntQuaternion::Euler(0, 90, 0), raw(0, 7049, 0, 7093));
  // The axis is 5 long and the result is the same as above, so its length must not count.
  EXPECT_EQ(VIntQuaternion::AngleAxis(90, VInt3(0, 5, 0)), raw(0, 7049, 0, 7093));
  // Read back by a table of 128 steps, the angle is whole again.
  EXPECT_EQ(VIntQuaternion::Euler(0, 90, 0).eulerAngles(), VInt3(VInt::zero, VInt::HalfPI * VInt::Rad2Deg, VInt::zero));
  EXPECT_NEAR(VIntQuaternion::Euler(30, 0, 0).eulerAngles().x.scalar(), 29.9, 0.3);
  // Angles come back between 0 and 360, so -45 reads as 315.
  EXPECT_NEAR(VIntQuaternion::Euler(0, -45, 0).eulerAngles().y.scalar(), 315, 0.5);
}

TEST(VIntQuaternion, LooksAlongEveryDirection) {
  // The four branches: the trace leads, then each element of the diagonal.
  for (const VInt3 way : {VInt3(1, 0, 1), VInt3(0, 0, -1), VInt3(1, 0, -5), VInt3(1, 5, -5), VInt3(-3, -1, 0)}) {
    const VInt3 turned = VIntQuaternion::LookRotation(way) * VInt3::forward, wanted = way.normalized();
    // Less than 20 raw steps is an error below 0.002 of a unit vector.
    EXPECT_LT((turned - wanted).magnitude().i, 20) << turned.ToString() << " " << wanted.ToString();
  }
  // With the up direction reversed, the turned up vector must point down, so that the sum with up
  // nearly vanishes.
  const VInt3 rolled = VIntQuaternion::LookRotation(VInt3::right, -VInt3::up) * VInt3::up;
  EXPECT_LT((rolled + VInt3::up).magnitude().i, 20);
}

TEST(VIntQuaternion, InterpolatesTheShortWay) {
  // The product of the two is negative, as 1000 * -3000 and 9000 * -9500 both are. The goal
  // therefore has to change its sign for the short way. The factors below include some outside 0
  // to 1.
  const VIntQuaternion to = raw(-3000, 0, 0, -9500);
  for (const int64_t t : {-5000, 0, 2500, 10000, 20000}) {
    const VInt factor = VInt::Raw(t);
    EXPECT_EQ(VIntQuaternion::Slerp(kSome, to, factor), VIntQuaternion::Lerp(kSome, to, factor));
  }
  // Both stand for the same rotation. Even at the very end of the way the result has the sign of
  // the start.
  EXPECT_EQ(VIntQuaternion::Lerp(VIntQuaternion::identity, raw(0, 0, 0, -10000), 1), VIntQuaternion::identity);
  EXPECT_EQ(VIntQuaternion::Inverse(kSome), raw(-1000, -2000, -3000, 9000));
}

TEST(VIntQuaternion, RefusesWhatItHasNot) {
  EXPECT_THROW(VIntQuaternion::FromToRotation(VInt3::up, VInt3::right), IndexOutOfRange);
  EXPECT_THROW(kSome[4], IndexOutOfRange);
  // A boxed value of another type is simply unequal here, whereas VInt throws for it.
  EXPECT_FALSE(kSome.Equals(box(VInt(1))));
  EXPECT_TRUE(kSome.Equals(box(kSome)));
}

TEST(VIntMatrix33, CutsEveryTerm) {
  VIntMatrix33 small;
  for (int i = 0; i < 9; ++i) small[i] = VInt::Raw(1);
  // One raw step times one raw step is a ten-thousandth of a raw step and is cut to 0.
  EXPECT_EQ(small * small, VIntMatrix33::zero);
  VIntMatrix33 some;
  for (int i = 0; i < 9; ++i) some[i] = VInt::Raw(i * 7001 - 20000);
  EXPECT_EQ(VIntMatrix33::identity * some, some);
  // The elements lie column by column, so (3, 0) is element 3 + 3 * 0 and (0, 1) is element 0 + 3
  // * 1, the same one. (0, 3) would be element 9 and throws.
  EXPECT_EQ(some(3, 0), some(0, 1)) << "only the sum of row and column is checked";
  EXPECT_EQ(some.GetRow(1), VInt3(some.m10, some.m11, some.m12));
  EXPECT_THROW(some[9], IndexOutOfRange);
  EXPECT_THROW(some(0, 3), IndexOutOfRange);
  EXPECT_THROW(some.GetRow(-1), IndexOutOfRange);
  EXPECT_FALSE(some.Equals(box(VInt3::zero)));
}

}  // namespace
