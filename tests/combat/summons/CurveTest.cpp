/*
 * Steps the curves of summoned balls and the paths of bullets by hand and compares the results
 * with numbers worked out beforehand. The curves advance by a fixed tick in whole raw units, which
 * is why most results can be compared exactly.
 */
#include <gtest/gtest.h>

#include "combat/summons/SummonAI.h"
#include "combat/summons/balls/MoveCurve.h"
#include "combat/summons/balls/ReflectBehavior.h"
#include "combat/summons/bullets/BulletBezierMgr.h"
#include "combat/summons/bullets/FlyBulletAIFactory.h"
#include "engine/testing/TestStage.h"

namespace brelm {
namespace {

// About a thirtieth of a second, as a VInt holds ten thousandths.
constexpr VInt kTick = VInt::Raw(333);

struct Curves : testing::Test {
  TestStage stage;
};

TEST_F(Curves, AZigzagTurnsAfterHalfACycleAndThenAfterEachWholeOne) {
  LeftRightCurve curve;
  curve.Start(true, -VInt3::right.RotateY(10), VInt3::right, VInt::PointFive, 5);
  List<int> turns;
  for (int tick = 1; tick <= 41; ++tick) {
    const VInt3 before = curve.m_dir();
    curve.UpdateLogic(kTick);
    if (curve.m_dir() != before) turns.add(tick);
  }
  // Half a cycle is 2500 raw: 7 ticks make 2331, 8 make 2664. A whole one is 5000: 15 ticks make
  // 4995, 16 make 5328. The count starts from zero at each turn, so the excess is not carried
  // over.
  EXPECT_EQ(turns, (List<int>{8, 24, 40}));
}

TEST_F(Curves, TheFirstStepsOfAThrowAndACircle) {
  ParabolaCurve thrown;
  thrown.Start(13, 3, VInt3(0, 5, 1), 20);
  thrown.UpdateLogic(kTick);
  // 13 * 333 = 4329 up and 3 * 333 = 999 forward. The height in the direction adds nothing, and
  // the 20 does not act in the first step yet.
  EXPECT_EQ(thrown.GetLogicPosition(), VInt3(VInt::zero, VInt::Raw(4329), VInt::Raw(999)));

  CirleFollowCurve circle;
  circle.Start(VInt3::up, VInt3::forward, 2, 10);
  circle.UpdateLogic(kTick);
  EXPECT_EQ(circle.GetLogicPosition(), VInt3::up + VInt3::forward.RotateY(10).normalized() * VInt::Two);
}

TEST_F(Curves, ARandomReflectionKeepsTheSpeedAndChoosesNoDirection) {
  float speed = 0;
  EXPECT_EQ(TaveshRandomBallReflect().DoReflect({1, 0, 0}, 7, speed), Vector3());
  EXPECT_EQ(speed, 7);
}

TEST_F(Curves, ThereIsNoFlightOfAnUnknownKind) {
  for (const int kind : {0, 6}) EXPECT_FALSE(FlyBulletAIFactory::CreateFlyBulletAI(BulletKind{kind}));
  EXPECT_TRUE(FlyBulletAIFactory::CreateFlyBulletAI(BulletKind::Encircle));
}

TEST_F(Curves, ABezierPathIsWalkedByItsLength) {
  BulletBezierMgr& paths = *BulletBezierMgr::Instance();
  paths.InitBulletPathByID(1, {"0,0,0", "1000,2000,0", "2000,0,0"});
  // The middle of the curve: (0 + 2 * 1 + 2) / 4 = 1 across and (2 * 2) / 4 = 1 up.
  EXPECT_EQ(paths.GetCurPosInfo(1, VInt::zero, 500).m_pos, VInt3(1, 1, 0));
  const auto end = paths.GetCurPosInfo(1, 100, 0);
  // A hundred metres lie beyond the end, so the answer stays at the last point.
  EXPECT_EQ(end.m_index, 1000);
  EXPECT_EQ(end.m_ratio, VInt::One);
  EXPECT_NEAR(end.m_length.scalar(), 2.958, 0.06);
  EXPECT_EQ(paths.GetCurPosInfo(2, 1, 0).m_ratio, VInt::zero);
}

}  // namespace
}  // namespace brelm
