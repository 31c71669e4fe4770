/*
 * Checks the geometry helpers against answers that can be worked out by hand. Fixed-point results
 * are compared by raw value, where 10000 steps make one unit, and float results mostly within
 * float tolerance. The tests share no state and can run in any order.
 */
#include "math/geometry/MathUtil.h"

#include "ExactCases.h"
#include "engine/math/Bounds.h"
#include "engine/physics/CharacterController.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "math/geometry/FloatUtil.h"
#include "math/geometry/Vector2Util.h"
#include "math/geometry/Vector3Util.h"

using namespace brelm;
using Axle = MathUtil::AxleType;

namespace {

TEST(MathUtil, DecidesBattlesExactly) {
  expectExact({
      {"formula 1", MathUtil::CalculateByFormulaID(1, 2, 3, 4).i, 100000},
      {"any other formula", MathUtil::CalculateByFormulaID(2, 2, 3, 4).i, 0},
      {"distance on the ground", MathUtil::Get2DDistance(VInt3(0, 5, 0), VInt3(3, 0, 4), Axle::y).i, 50000},
      {"distance in the other planes", MathUtil::Get2DDistance(VInt3(0, 5, 0), VInt3(3, 1, 3), Axle::x).i, 50000},
  });
  // The start belongs to the span and the end does not, so spans that follow each other share no
  // moment.
  EXPECT_TRUE(MathUtil::IsInTime(VInt(1), VInt(1), VInt(2)) && !MathUtil::IsInTime(VInt(2), VInt(1), VInt(2)));
  // Seen from the centre the point is at (0, 2, 1). A quarter turn brings it to (1, 2, 0), and
  // adding the centre gives (2, 3, 1).
  EXPECT_EQ(MathUtil::RotateRound({1, 3, 2}, {1, 1, 1}, 90), VInt3(2, 3, 1));
}

TEST(MathUtil, KnowsWhatLiesInASector) {
  const auto isInside = [](const VInt3& place, VInt radius) {
    return MathUtil::IsPositionInSector(place, VInt3::zero, VInt3::forward, VInt::PointFive, radius);
  };
  // Height does not count, and a place exactly on the radius is still inside.
  EXPECT_TRUE(isInside({0, 9, 1}, 1));
  EXPECT_TRUE(isInside({0, 0, 900}, 0)) << "no radius, no limit";
  EXPECT_FALSE(isInside({0, 0, 2}, 1));
  EXPECT_FALSE(isInside(VInt3::zero, 1)) << "the centre";
  // About 63 degrees off forward, a cosine of 0.447. With radius 0 the distance cannot be what
  // rules it out.
  EXPECT_FALSE(isInside({2, 0, 1}, 0));
}

TEST(MathUtil, StepsAnglesWithinBounds) {
  // The short way from 350 to 10 crosses 0 and is 20 degrees; half of it is 10, cut to the largest
  // step of 5.
  EXPECT_FLOAT_EQ(MathUtil::LerpAngleClamp(350, 10, 0.5f, 1, 5), 355);
  // The smallest step of 1 would pass the goal, so the result stops at the goal.
  EXPECT_FLOAT_EQ(MathUtil::LerpAngleClamp(350, 350.5f, 0.5f, 1, 5), 350.5f);
  // The short way runs backwards here, and 1% of 20 degrees is lifted to a step of 1.
  EXPECT_FLOAT_EQ(MathUtil::LerpAngleClamp(10, 350, 0.01f, 1, 5), 9);
  EXPECT_FLOAT_EQ(MathUtil::SmoothAngleClamp(350, 10, 3, 1, 5), 353);
  EXPECT_EQ(MathUtil::CompressMoveDir(Vector3::forward), 0);
  EXPECT_EQ(MathUtil::CompressMoveDir(Vector3::right), 16384);
  // A full turn counts 65535 steps, so 16384 reads back as 16384 * 360 / 65535, a little more than
  // 90. That is why z is slightly negative in the next check.
  EXPECT_FLOAT_EQ(MathUtil::UncompressMovEulerAngel(16384).y, 90.00137f);
  EXPECT_TRUE(MathUtil::UncompressMoveDir(16384) * Vector3::forward == Vector3(1, 0, -2.4e-5f));
}

TEST(MathUtil, MeasuresBetweenSceneObjects) {
  const Ptr<SceneObject> attacker = SceneObject::createAsleep(), defender = SceneObject::createAsleep();
  defender->transform()->setPosition({3, 8, 4});
  EXPECT_FLOAT_EQ(MathUtil::Get2MonsterDis(attacker, defender), 5);
  EXPECT_EQ(MathUtil::Get2MonsterDis(attacker, nullptr), 0);
  defender->addComponent<CharacterController>()->radius = 1.5f;
  defender->transform()->setLocalScale({1, 1, 2});
  // The radius of 1.5 grows with the scale of 2, which takes 3 off the distance of 5.
  EXPECT_FLOAT_EQ(MathUtil::Get2MonsterDis(attacker, defender), 2) << "up to the defender's body";
  destroyNow(attacker);
  destroyNow(defender);
}

TEST(MathUtil, FindsPointsOnLines) {
  const Vector3 a(1, 0, 1), b(5, 0, 5), aside(1, 7, 5);
  EXPECT_FLOAT_EQ(MathUtil::Relation(a, b, aside), 0.5f);
  EXPECT_EQ(MathUtil::Perpendicular(a, b, aside), Vector3(3, 0, 3));
  EXPECT_EQ(MathUtil::GetPoint_LineIntersectsPoint(a, b, aside), Vector3(3, 0, 3));
  // The 8 shows that the helper leaves the heights of its results as they were.
  Vector3 p1(0, 8, 0), p2;
  MathUtil::GetPoint_LineIntersectsCircle({1, 0, 1}, 5, {0, 0, 1}, {9, 0, 1}, p1, p2);
  EXPECT_TRUE(p1 == Vector3(6, 8, 1) && p2 == Vector3(-4, 0, 1));
  EXPECT_EQ(MathUtil::GetVerticalVector({1, 2, 3}, Vector3::up), Vector3(1, 0, 3));
  EXPECT_EQ(MathUtil::GetVerticalVector(Vector3::up, Vector3::up), Vector3::zero);
}

TEST(MathUtil, MeetsLinesWithBoxes) {
  const Bounds box({0, 0, 5}, {2, 2, 2});
  const auto meets = [&](const Vector3& start, const Vector3& end) {
    // The helper wants the reciprocals ready made. No case here has a component of 0 in its way,
    // so they are all finite.
    const Vector3 way = end - start;
    return MathUtil::LineBoxIntersection(box, start, end, way, {1 / way.x, 1 / way.y, 1 / way.z});
  };
  EXPECT_TRUE(meets({0, 0, 0}, {0.5f, 0.5f, 10}));
  EXPECT_TRUE(meets({0, 0, 5}, {0.1f, 0.1f, 5.1f})) << "from inside";
  EXPECT_FALSE(meets({0, 0, 0}, {0.1f, 0.1f, 3.9f})) << "too short";
  // The box begins at z 4, where this line is already at x 3.6, while the box ends at x 1.
  EXPECT_FALSE(meets({0, 0, 0}, {9, 9, 10})) << "past it";
}

TEST(VectorTools, JudgeAndConvert) {
  const struct {
    float yaw;
    int32_t sector;
  } cases[] = {{11.24f, 0}, {11.25f, 1}, {359, 16}};
  // Sectors are 22.5 degrees wide and centred on their direction, so the first ends at 11.25. The
  // count does not wrap: 359 gives 16, not 0.
  for (const auto& one : cases) EXPECT_EQ(Vector3Util::GetDirectionByEulers({0, one.yaw, 0}), one.sector) << one.yaw;
  EXPECT_TRUE(Vector3Util::EqualsLa(VInt3(1, 0, 1), VInt3(2, 9, 1), 1));
  const struct {
    int32_t x, y, z;
  } record{1, 2, 3};
  EXPECT_EQ(Vector3Util::Vector3(record), Vector3(1, 2, 3));
  EXPECT_FLOAT_EQ(Vector2Util::MaxBound({2, 3}, {3, 2}).x, 3);
  EXPECT_TRUE(FloatUtil::Equals0(0.00001f) && !FloatUtil::Equals0(-0.00002f));
}

}  // namespace
