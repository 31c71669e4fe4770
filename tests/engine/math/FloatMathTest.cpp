/*
 * Checks scalar, vector, rotation, matrix, shape, colour and curve arithmetic against values
 * worked out by hand, and trigonometry against the standard library. Edge cases get most of the
 * attention: values out of range, zero directions, opposite directions and matrices without an
 * inverse. The last two tests go through the value layer instead, where assets give vectors as
 * lists and scripts call methods by name. The tests share only two small helpers and no state.
 */
#include <gtest/gtest.h>

#include <numbers>

#include "engine/base/TypeRegistry.h"
#include "engine/math/Bounds.h"
#include "engine/math/Color.h"
#include "engine/math/Curve.h"
#include "engine/math/Matrix4.h"
#include "engine/math/Plane.h"
#include "engine/math/Rect.h"
#include "engine/math/Registration.h"

using namespace engine;

namespace {

// Builds the kind of list that asset text yields. Lists can be nested, as the curve below needs.
Value listOf(std::initializer_list<Value> items) {
  const auto list = make<ValueList>();
  for (const Value& item : items) list->items.add(item);
  return list;
}

// Compares by distance, so the tolerance bounds the error of the whole vector and not of each
// component.
void expectNear(const Vector3& found, const Vector3& wanted, float tolerance = 1e-4f) {
  EXPECT_LT(Vector3::distance(found, wanted), tolerance) << found.x << ", " << found.y << ", " << found.z;
}

// Fractions are cut towards zero and finite values beyond the range stop at its nearer end. Both
// infinities give the lowest number, even the positive one, and NaN gives 0. A plain cast would be
// undefined for these, so each machine could differ.
TEST(Scalars, TruncateLikeEveryOtherMachine) {
  const double infinity = std::numeric_limits<double>::infinity();
  const struct {
    double value;
    int32_t narrow;
    int64_t wide;
  } cases[] = {{-1.9, -1, -1},
               {2147483647.9, INT32_MAX, 2147483647},
               {2147483648.0, INT32_MAX, 2147483648},
               {-2147483648.9, INT32_MIN, -2147483648},
               {9.3e18, INT32_MAX, INT64_MAX},
               {9223372036854775808.0, INT32_MAX, INT64_MAX},
               {-9223372036854775808.0, INT32_MIN, INT64_MIN},
               {-1e300, INT32_MIN, INT64_MIN},
               {infinity, INT32_MIN, INT64_MIN},
               {-infinity, INT32_MIN, INT64_MIN},
               {std::nan(""), 0, 0}};
  // The narrow result comes straight from the double and not by way of the wide one: 2147483648
  // has to stop at INT32_MAX instead of wrapping to a negative number.
  for (const auto& one : cases) {
    EXPECT_EQ(truncateTo<int32_t>(one.value), one.narrow) << one.value;
    EXPECT_EQ(truncateTo<int64_t>(one.value), one.wide) << one.value;
  }
}

TEST(Scalars, AnglesTakeTheShorterWay) {
  EXPECT_FLOAT_EQ(deltaAngle(350, 10), 20);
  EXPECT_FLOAT_EQ(deltaAngle(10, 350), -20);
  // The way from 350 to 10 is +20, and half of it ends at 360: the result is not folded back to 0.
  EXPECT_FLOAT_EQ(lerpAngle(350, 10, 0.5f), 360);
  EXPECT_FLOAT_EQ(moveTowardsAngle(350, 10, 5), 355);
  // Only 2 degrees are left, so a step of 5 stops at the target instead of passing it.
  EXPECT_FLOAT_EQ(moveTowardsAngle(350, 352, 5), 352);
}

TEST(Scalars, SmoothDampArrivesWithoutSwinging) {
  Vector3 place(10, 0, 0), velocity;
  for (int frame = 0; frame < 60; ++frame) {
    // The velocity is handed in by reference and carries the motion from frame to frame; a fresh
    // one each time would lose it. Sixty frames make one second, ten times the smoothing time of
    // 0.1.
    const Vector3 next = smoothDamp(place, Vector3::zero, velocity, 0.1f, 1 / 60.0f);
    EXPECT_LE(next.x, place.x);
    EXPECT_GE(next.x, 0);
    place = next;
  }
  EXPECT_LT(place.length(), 0.001f);
}

TEST(Trigonometry, AgreesWithTheLibraryToTheLastDigits) {
  // The odd step of 0.37 visits many angles between the round ones, over two full turns either
  // way, so that folding of large and negative angles is covered too.
  for (double degrees = -725; degrees <= 725; degrees += 0.37) {
    const double radians = degrees * (std::numbers::pi / 180);
    const SinCos found = sinCosOfDegrees(degrees);
    ASSERT_NEAR(found.sin, std::sin(radians), 4e-15) << degrees;
    ASSERT_NEAR(found.cos, std::cos(radians), 4e-15) << degrees;
    ASSERT_NEAR(arcTangent(found.sin, found.cos), std::atan2(found.sin, found.cos), 2e-15) << degrees;
    ASSERT_NEAR(arcCosine(found.cos), std::acos(found.cos), 2e-15) << degrees;
  }
  // Quarter turns must be exact. Going through radians would leave a tiny remainder, since pi has
  // no exact double.
  EXPECT_EQ(sinCosOfDegrees(270).sin, -1);
  EXPECT_EQ(sinCosOfDegrees(-90).cos, 0);
  // Rounding can push a cosine slightly above 1; the answer is then 0 and not NaN.
  EXPECT_EQ(arcCosine(1.5), 0);
}

TEST(Vectors, AreEqualWhenVeryClose) {
  // A difference of about 0.000005 counts as equal and one of 0.00002 does not. Such equality does
  // not carry over from pair to pair, so it is unfit for keys.
  EXPECT_TRUE(Vector3(1, 2, 3) == Vector3(1.000005f, 2, 3));
  EXPECT_FALSE(Vector3(1, 2, 3) == Vector3(1.00002f, 2, 3));
  // A vector this short has no reliable direction and becomes zero; at 0.00002 it is still brought
  // to length 1.
  EXPECT_TRUE(Vector3(0, 0, 9e-6f).normalized().lengthSquared() == 0);
  EXPECT_FLOAT_EQ(Vector3(0, 0, 2e-5f).normalized().z, 1);
}

TEST(Rotations, TurnAboutZThenXThenY) {
  const Rotation yaw = Rotation::euler(0, 90, 0);
  expectNear(yaw * Vector3::forward, Vector3::right);
  expectNear(yaw * Vector3::right, Vector3::back);
  // About x first, up turns to forward, and then about y to right. The next line shows z before x:
  // right turns to up, and then to forward. In the other order it would end at up.
  expectNear(Rotation::euler(90, 90, 0) * Vector3::up, Vector3::right);
  expectNear(Rotation::euler(90, 0, 90) * Vector3::right, Vector3::forward);
  // Angles come back between 0 and 360, so 350 stays 350. At x = 90 the turns about y and z work
  // on the same axis, and the whole turn must be given to y. The wider tolerance allows for the
  // loss of precision there.
  for (const Vector3 angles : {Vector3(10, 20, 30), Vector3(350, 190, 270), Vector3(90, 40, 0), Vector3(0, 359, 0)})
    expectNear(Rotation::euler(angles).eulerAngles(), angles, 0.02f);
}

TEST(Rotations, LookAndTurn) {
  // Two of these are awkward: straight up is parallel to the usual up vector, and straight back is
  // opposite to forward, where a cross product gives no axis.
  for (const Vector3 way : {Vector3(1, 2, 3), Vector3(-1, 0, -0.001f), Vector3(0, 1, 0), Vector3(0, 0, -4)}) {
    expectNear(Rotation::look(way) * Vector3::forward, way.normalized());
    expectNear(Rotation::between(Vector3::forward, way) * Vector3::forward, way.normalized());
  }
  // Without a direction or an axis there is nothing to turn by, so the identity comes back.
  EXPECT_EQ(Rotation::look(Vector3::zero), Rotation::identity);
  EXPECT_EQ(Rotation::angleAxis(50, Vector3::zero), Rotation::identity);
  const Rotation target = Rotation::euler(0, 100, 0);
  EXPECT_NEAR(Rotation::rotateTowards({}, target, 30).eulerAngles().y, 30, 1e-3);
  // A limit of 300 exceeds the 100 degrees to go, and the result is the target itself.
  EXPECT_EQ(Rotation::rotateTowards({}, target, 300), target);
  EXPECT_NEAR(Rotation::angle({}, target), 100, 1e-3);
  float degrees;
  Vector3 axis;
  target.toAngleAxis(degrees, axis);
  EXPECT_NEAR(degrees, 100, 1e-3);
  expectNear(axis, Vector3::up);
}

TEST(Matrices, PlaceAndGoBack) {
  const Matrix4 placed = Matrix4::placement({1, 2, 3}, Rotation::euler(0, 90, 0), {2, 2, 2});
  // Scaled to (0, 0, 2), turned to (2, 0, 0), then moved to (3, 2, 3). The direction below goes
  // through the same steps without the move.
  expectNear(placed.point(Vector3::forward), {3, 2, 3});
  expectNear(placed.direction(Vector3::forward), {2, 0, 0});
  expectNear(placed.inverse().point({3, 2, 3}), Vector3::forward);
  EXPECT_EQ(placed * placed.inverse(), Matrix4::identity);
  EXPECT_EQ(placed.rotation(), Rotation::euler(0, 90, 0));
  // A matrix that cannot be inverted gives zero instead of infinities.
  EXPECT_EQ(Matrix4::zero.inverse(), Matrix4::zero);
  // The eye looks along negative z. At distance 1 a field of 90 degrees reaches 1 up and, with
  // aspect 2, 2 sideways, so (2, 1, -1) is a corner. Depth runs from -1 at the near plane to 1 at
  // the far one.
  const Matrix4 eye = Matrix4::perspective(90, 2, 1, 11);
  expectNear(eye.projectedPoint({2, 1, -1}), {1, 1, -1});
  expectNear(eye.projectedPoint({0, 0, -11}), {0, 0, 1});
  expectNear(Matrix4::orthographic(-4, 4, -2, 2, 0, 10).point({4, -2, -10}), {1, -1, 1});
}

TEST(Shapes, MeetRays) {
  // Centre and full size: the box spans 4 to 6 in z and -1 to 1 in x. So the ray enters at 4, and
  // one that starts at x = 2 passes by.
  const Bounds box({0, 0, 5}, {2, 2, 2});
  float enter;
  EXPECT_TRUE(box.raycast({Vector3::zero, Vector3::forward}, enter));
  EXPECT_FLOAT_EQ(enter, 4);
  EXPECT_FALSE(box.raycast({Vector3::zero, Vector3::back}, enter));
  EXPECT_FALSE(box.raycast({{2, 0, 0}, Vector3::forward}, enter));
  EXPECT_TRUE(Plane(Vector3::up, Vector3(0, 3, 0)).raycast({{0, 10, 0}, Vector3::down}, enter));
  EXPECT_FLOAT_EQ(enter, 7);
  // A ray parallel to the plane never meets it; the distance is then set to 0 and does not keep
  // the 7 from before.
  EXPECT_FALSE(Plane(Vector3::up, 0).raycast({{0, 10, 0}, Vector3::forward}, enter));
  EXPECT_EQ(enter, 0);
}

TEST(Colors, ReadTheirTexts) {
  const struct {
    const char* text;
    std::array<uint8_t, 4> bytes;
  } cases[] = {{"#F0a", {255, 0, 170, 255}},
               {"#102030", {16, 32, 48, 255}},
               {"#10203040", {16, 32, 48, 64}},
               {"Orange", {255, 165, 0, 255}}};
  for (const auto& one : cases) {
    Color color;
    EXPECT_TRUE(Color::parse(one.text, color)) << one.text;
    EXPECT_EQ(color.bytes(), one.bytes) << one.text;
  }
  // A failed reading must leave the colour as it was. The sign in "#-12" is there because common
  // number parsers would take it.
  Color kept = Color::red;
  for (const char* text : {"", "#", "#12", "#12345", "#GG0000", "#-12", "reddish"})
    EXPECT_FALSE(Color::parse(text, kept)) << text;
  EXPECT_EQ(kept, Color::red);
  // Values are first held between 0 and 1. Then 127.5 goes to 128 and 2.5 to 2, each to the even
  // neighbour.
  EXPECT_EQ(Color(0.5f, 2, -1, 2.5f / 255).bytes(), (std::array<uint8_t, 4>{128, 255, 0, 2})) << "halves go to even";
}

TEST(Curves, RunThroughTheirKeys) {
  Curve curve = Curve::linear(0, 0, 2, 4);
  EXPECT_FLOAT_EQ(curve.evaluate(0.5f), 1);
  EXPECT_FLOAT_EQ(curve.evaluate(-1), 0);
  EXPECT_FLOAT_EQ(curve.evaluate(9), 4);
  // The result is the index of the new key, or -1 if a key already stands at that time.
  EXPECT_EQ(curve.add(1, 3), 1);
  EXPECT_EQ(curve.add(1, 5), -1) << "one key at a time";
  EXPECT_FLOAT_EQ(curve.evaluate(1), 3);
  // The key at index 1 moves to time 3 and thereby behind the one at time 2, so its index is now
  // 2. Moving it to time 0 fails because that time is taken, and the last two checks show that the
  // failed call did not lose the key.
  EXPECT_EQ(curve.replace(1, {3, 0}), 2);
  EXPECT_EQ(curve.replace(2, {0, 7}), -1);
  EXPECT_EQ(curve.keys().count(), 3);
  EXPECT_FLOAT_EQ(curve.evaluate(5), 0);
}

TEST(AssetText, GivesVectorsAsNumberLists) {
  EXPECT_EQ(Convert<Vector3>::from(listOf({1, 2.5, 3})), Vector3(1, 2.5f, 3));
  EXPECT_EQ(Convert<Vector3>::from(Convert<Vector3>::to({4, 5, 6})), Vector3(4, 5, 6));
  // Asking for the fit answers without throwing; converting the same list throws. A wrong count
  // and a wrong kind of element give different errors.
  EXPECT_EQ(Convert<Vector3>::fit(listOf({1, 2})), Fit::No);
  EXPECT_THROW(Convert<Vector3>::from(listOf({1, 2})), InvalidArgument);
  EXPECT_THROW(Convert<Vector3>::from(listOf({1, 2, "x"})), InvalidCast);
  EXPECT_THROW(Convert<Vector3>::from(Value()), Error);
  EXPECT_EQ(Convert<Rotation>::from(listOf({0, 90, 0})), Rotation::euler(0, 90, 0));
  EXPECT_EQ(Convert<Color>::from(listOf({1, 0, 0})), Color::red);
  EXPECT_FLOAT_EQ(Convert<Curve>::from(listOf({listOf({0, 0}), listOf({1, 1}), listOf({2, 2})})).evaluate(1.5f), 1.5f);
}

TEST(Scripts, ComputeWithVectors) {
  // Must come first, as the type is looked up by name below.
  registerMath();
  const TypeInfo* type = TypeRegistry::find("Vector3");
  // There is no instance to call on: the operators take both operands as arguments. That is how a
  // number can stand on either side of the product.
  const auto call = [&](const char* method, std::vector<Value> values) {
    return unbox<Vector3>(type->call(nullptr, method, values).object());
  };
  const Value made = type->call(nullptr, "new", std::vector<Value>{1, 2.5, 3});
  EXPECT_EQ(call("__mul", {made, 2}), Vector3(2, 5, 6));
  EXPECT_EQ(call("__mul", {2, made}), Vector3(2, 5, 6));
  EXPECT_EQ(call("__sub", {made, made}), Vector3::zero);
  EXPECT_EQ(type->field("y")->get(*made.object()).number(), 2.5);
}

}  // namespace
