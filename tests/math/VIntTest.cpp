/*
 * Pins the arithmetic of the fixed-point scalar and of the fraction type, down to the last raw
 * step. Which rounding applies depends on the type of the other operand: floats round to nearest
 * with ties to even, scalars cut towards zero, and whole numbers act as counts in products and as
 * units in sums. The same rules are then checked through boxed values and through the registry
 * that scripts call. A changed number here means that battles compute something else.
 */
#include <limits>

#include "ExactCases.h"
#include "engine/base/TypeRegistry.h"
#include "math/Registration.h"
#include "math/VInt3.h"

using namespace brelm;

namespace {

constexpr int64_t kMax = INT64_MAX, kMin = INT64_MIN;
constexpr VInt raw(int64_t value) { return VInt::Raw(value); }

TEST(VInt, ConvertsExactly) {
  const float infinity = std::numeric_limits<float>::infinity();
  // Floats are multiplied by 10000 and rounded: 0.03125 gives 312.5 and goes to the even 312,
  // 0.09375 gives 937.5 and goes to 938. Both are exact in binary, so these are true ties. Note
  // that infinity ends at the smallest value, while a finite number that is too large ends at the
  // largest. Of the ways back to whole numbers, scalari rounds to even and the int64 conversion
  // cuts.
  expectExact({
      {"0.00005", VInt::FloatConvertLong(0.00005f), 0},
      {"0.00015", VInt::FloatConvertLong(0.00015f), 2},
      {"a tie goes to even", VInt::FloatConvertLong(0.03125f), 312},
      {"a tie goes to even, upwards", VInt::FloatConvertLong(0.09375f), 938},
      {"negative tie", VInt::FloatConvertLong(-0.03125f), -312},
      {"negative tie, downwards", VInt::FloatConvertLong(-0.09375f), -938},
      {"3.1416", VInt::FloatConvertLong(3.1416f), 31416},
      {"far out", VInt::FloatConvertLong(1e30f), kMax},
      {"infinity", VInt::FloatConvertLong(infinity), kMin},
      {"not a number", VInt::FloatConvertLong(std::nanf("")), 0},
      {"scalari 0.5", raw(5000).scalari(), 0},
      {"scalari 1.5", raw(15000).scalari(), 2},
      {"scalari 2.5", raw(25000).scalari(), 2},
      {"scalari -1.5", raw(-15000).scalari(), -2},
      {"scalari 9.9999", raw(99999).scalari(), 10},
      {"scalari beyond 32 bits", raw(kMax).scalari(), INT32_MAX},
      {"to int64 1.5", static_cast<int64_t>(raw(15000)), 1},
      {"to int64 -1.5", static_cast<int64_t>(raw(-15000)), -1},
      {"floor -1.5", raw(-15000).floorToInt(), -1},
      {"ceil -1.5", raw(-15000).ceilToInt(), 0},
      {"ceil 1.5", raw(15000).ceilToInt(), 2},
      {"ceil 2", raw(20000).ceilToInt(), 2},
      {"ceil raw -1", raw(-1).ceilToInt(), 1},
      {"MaxValue from int64", VInt(kMax).i, kMax},
      {"of a fraction", VInt(VFactor(1, 3)).i, 3333},
      {"of a fraction over 0", VInt(VFactor(1, 0)).i, 0},
      {"radians to degrees", VInt::Rad2Deg.i, 572956},
      {"half degrees to radians", VInt::HalfDeg2Rad.i, 87},
  });
  EXPECT_EQ(raw(9000).ToString(), "0.9");
  // The text has seven digits in all, as a float prints, so 1234.5678 loses its last one.
  EXPECT_EQ(raw(-12345678).ToString(), "-1234.568");
}

TEST(VInt, ComputesExactly) {
  // A product of scalars is divided by 10000 and cut: 3 * 5000 is 15000, which gives 1 and not
  // 1.5. With a float the raw value is multiplied and rounded, so 3 * 0.5f gives 2. A float holds
  // 24 bits, so 16777217 becomes 16777216 wherever an operand passes through one. In the int minus
  // scalar row, raw 20000001 becomes 20000000 that way. A shift uses only the lower six bits of
  // its count, so 65 shifts by 1.
  expectExact({
      {"1.5 x 1.5", (raw(15000) * raw(15000)).i, 22500},
      {"towards zero", (raw(3) * raw(5000)).i, 1},
      {"towards zero from below", (raw(-3) * raw(5000)).i, -1},
      {"1 / 3", (raw(10000) / raw(30000)).i, 3333},
      {"by zero", (raw(10000) / VInt::zero).i, kMax},
      {"by integer zero", (raw(10000) / 0).i, kMax},
      {"by minus zero", (raw(10000) / -0.0f).i, kMax},
      {"smallest by -1", (raw(kMin) / -1).i, kMin},
      {"by a float", (raw(10000) / 3.0f).i, 3333},
      {"half a step", (raw(1) / 2.0f).i, 0},
      {"one and a half steps", (raw(3) / 2.0f).i, 2},
      {"3 x 0.5 steps", (raw(3) * 0.5f).i, 2},
      {"5 x 0.5 steps", (raw(5) * 0.5f).i, 2},
      {"-3 x 0.5 steps", (raw(-3) * 0.5f).i, -2},
      {"16777217 x 1.0f loses a bit", (raw(16777217) * 1.0f).i, 16777216},
      {"16777217 x 1.0 does not", (raw(16777217) * 1.0).i, 16777217},
      {"a count does not scale", (raw(7) * 3).i, 21},
      {"overflow", (VInt::MaxValue + raw(1)).i, kMax},
      {"overflow downwards", (raw(kMin) + raw(-1)).i, kMax},
      {"a difference wraps", (raw(kMin) - raw(1)).i, kMax},
      {"+ int32 passes through a float", (VInt::zero + 16777217).i, 167772160000},
      {"+ int64 is exact", (VInt::zero + int64_t{16777217}).i, 167772170000},
      {"- int64 passes through a float", (VInt::zero - int64_t{16777217}).i, -167772160000},
      {"int - scalar is one float difference", (1 - raw(20000001)).i, -19990000},
      {"shift by 65", (raw(-4) >> 65).i, -2},
  });
}

TEST(VInt, ComparesByRawValue) {
  EXPECT_TRUE(VInt(2) == 2 && VInt(2) > 1 && 3 > VInt(2) && int64_t{3} > VInt(2) && VInt(2) <= 2);
  // The sum on the right is about 0.50015, more than a raw step above 0.5, so it stays larger
  // after rounding.
  EXPECT_TRUE(VInt(0.5f) >= 0.5f && 0.5f <= VInt(0.5f) && VInt(0.5f) < 0.50005f + 0.0001f && 0.4f < VInt(0.5f));
  // The lower bound wins when the bounds contradict each other: 5 is below 10, and the upper bound
  // of 0 is not applied after that. The smallest 64-bit number has no positive counterpart, so Abs
  // returns it unchanged.
  expectExact({
      {"contradicting bounds give the lower one", VInt::Clamp(raw(5), raw(10), raw(0)).i, 10},
      {"lerp from", VInt::Lerp(1, 2, raw(0)).i, 10000},
      {"lerp to", VInt::Lerp(1, 2, raw(10000)).i, 20000},
      {"lerp between", VInt::Lerp(1, 2, raw(9999)).i, 19999},
      {"the smallest value has no opposite", VInt::Abs(raw(kMin)).i, kMin},
  });
}

TEST(VInt, ReadsAsANumberWhenBoxed) {
  const Ptr<Object> boxed = box(VInt(2.5f));
  EXPECT_EQ(toDouble(boxed), 2.5);
  EXPECT_EQ(toInt64(boxed), 2);
  EXPECT_EQ(toText(boxed), "2.5");
  EXPECT_TRUE(VInt(2.5f).Equals(boxed) && !VInt::zero.Equals(nullptr));
  // Null is merely unequal, but a boxed value of another type is an error, even a 0 compared with
  // zero.
  EXPECT_THROW(VInt::zero.Equals(box(0)), InvalidCast);
  EXPECT_EQ(Convert<VInt>::from(Value(0.45)).i, 4500);
  // A plain number from a script means whole units, not raw steps.
  EXPECT_EQ(Convert<VInt>::from(Value(3)).i, 30000);
  EXPECT_EQ(Convert<VInt>::from(boxed).i, 25000);
}

TEST(VInt, KeepsItsRulesForScripts) {
  // The types must be registered before the registry can find them by name.
  registerBattleMath();
  const auto call = [](const char* type, const char* method, std::vector<Value> values) {
    return TypeRegistry::find(type)->call(nullptr, method, values);
  };
  const Value three = box(raw(3)), one = box(VInt(1)), ahead = box(VInt3(0, 0, 1));
  // A script number can be a float or an integer, and the two take different rules: raw 3 times
  // 0.5 rounds to 2, while times the scalar 0.5 it is cut to 1. 3000000000 fits neither 32 bits
  // nor a float exactly, so the sum shows that it travels as 64 bits. The flag true in the last
  // row makes 333 a raw value instead of units.
  expectExact({
      {"a float rounds", unbox<VInt>(call("VInt", "__mul", {three, 0.5}).object()).i, 2},
      {"a scalar cuts", unbox<VInt>(call("VInt", "__mul", {three, box(VInt::PointFive)}).object()).i, 1},
      {"a whole number counts", unbox<VInt>(call("VInt", "__mul", {three, 7}).object()).i, 21},
      {"a wide number stays whole", unbox<VInt>(call("VInt", "__add", {one, 3000000000}).object()).i, 30000000010000},
      {"a number first", unbox<VInt>(call("VInt", "__sub", {5, one}).object()).i, 40000},
      {"from raw", unbox<VInt>(call("VInt", "new", {333, true}).object()).i, 333},
  });
  EXPECT_TRUE(call("VInt", "__lt", {0.5, one}).boolean());
  EXPECT_EQ(unbox<VInt3>(call("VInt3", "__mul", {ahead, 2}).object()), VInt3(0, 0, 2));
  // Vector times vector works component by component.
  EXPECT_EQ(unbox<VInt3>(call("VInt3", "__mul", {ahead, ahead}).object()), VInt3(0, 0, 1));
}

TEST(VFactor, ComputesAndCompares) {
  // Fractions are compared by value without being reduced first.
  EXPECT_TRUE(VFactor(1, 2) == VFactor(2, 4));
  EXPECT_TRUE(VFactor(1, -2) < VFactor(1, 3)) << "one negative denominator turns the comparison round";
  EXPECT_TRUE(VFactor(1, -2) < 1 && VFactor(5, 2) > 2 && VFactor(4, 2) == 2);
  EXPECT_TRUE(VFactor(-1, -2).IsPositive() && VFactor(1, -2).IsNegative() && !VFactor(0, 1).IsPositive());
  // Zero denominators have a different answer in each place: 1/0 converts to the smallest value, a
  // scalar times 2/0 is 0, and a scalar divided by 0/3 is the largest value. The last row checks
  // the numerator alone: 3/6 and 2/6 make 5.
  expectExact({
      {"1/3", VFactor(1, 3).VInt().i, 3333},
      {"1/0", VFactor(1, 0).VInt().i, kMin},
      {"large denominator", VFactor(20000, 30000).VInt().i, 6666},
      {"scalar x fraction", (VInt(1) * VFactor(2, 3)).i, 6666},
      {"scalar x nothing", (VInt(1) * VFactor(2, 0)).i, 0},
      {"scalar / fraction", (VInt(1) / VFactor(2, 3)).i, 15000},
      {"scalar / zero", (VInt(1) / VFactor(0, 3)).i, kMax},
      {"int x fraction", 7 * VFactor(-1, 2), -3},
      {"sum", (VFactor(1, 2) + VFactor(1, 3)).nom, 5},
  });
  // Both parts are halved together, twice here, which leaves the ratio as it was. It is no full
  // reduction, since both results are still even.
  VFactor large(int64_t{1} << 30, 0x3000000);
  large.strip();
  EXPECT_TRUE(large.nom == 1 << 28 && large.den == 0xC00000);
}

}  // namespace
