/*
 * Makes `VInt` and `VInt3` known to the type registry under the names that scripts use. An operand
 * of a mixed operation arrives as a `Value`; `withOperand` turns it into a concrete C++ type,
 * `apply` does so for both sides, and overload resolution then picks the same operator that C++
 * code would get. This matters because the overloads round differently, so a changed operand type
 * can change the raw result.
 */
#include "math/Registration.h"

#include "engine/base/TypeRegistry.h"
#include "math/VInt3.h"

namespace brelm {
namespace {

/// Calls the function with the operand as the type that its kind stands for: the operators round differently for whole
/// numbers of 32 and of 64 bits, others and `VInt`.
template <class Function>
auto withOperand(const Value& operand, Function function) {
  if (operand.kind() == Value::Kind::Integer) {
    const int64_t whole = operand.integer();
    // The size of the number decides, not how it was written. Added to a `VInt`, 16777217 fits 32
    // bits and goes through a float, which makes it 16777216 units; 3000000000 does not fit and is
    // scaled exactly as a 64-bit integer.
    return whole == static_cast<int32_t>(whole) ? function(static_cast<int32_t>(whole)) : function(whole);
  }
  // Narrowed to float first, so the `double` overload of `VInt` multiplication is not reached from
  // here.
  if (operand.kind() == Value::Kind::Number) return function(static_cast<float>(operand.number()));
  return function(unbox<VInt>(operand.object()));
}

/// An operator between two operands of which one is a `VInt`, with the overload for the other one's type.
template <class Operation>
auto apply(const Value& left, const Value& right, Operation operation) {
  // The outer call settles the left type, the inner one the right type, and only then does the
  // operation run.
  return withOperand(left, [&](auto a) {
    return withOperand(right, [&](auto b) {
      // The lambdas are compiled for every pair of types, also for two plain numbers, whose sum
      // would be no `VInt` and would clash with the common return type. Such pairs, and those
      // without a fitting overload, are converted first: float 0.5 plus a `VInt` of 1 becomes 5000
      // + 10000 = 15000 raw.
      constexpr bool kHasVInt = std::is_same_v<decltype(a), VInt> || std::is_same_v<decltype(b), VInt>;
      if constexpr (kHasVInt && std::is_invocable_v<Operation, decltype(a), decltype(b)>) {
        return operation(a, b);
      } else {
        return operation(VInt(a), VInt(b));
      }
    });
  });
}

// The operation must be a transparent functor such as `std::plus<>`, which passes the operand
// types on. `std::plus<VInt>` would convert both sides first and bypass the overloads for plain
// numbers.
template <class Operation>
VInt compute(const Value& a, const Value& b) {
  return apply(a, b, Operation());
}
template <class Operation>
bool compare(const Value& a, const Value& b) {
  return apply(a, b, Operation());
}

void registerVInt() {
  TypeBuilder<VInt> type("VInt");
  // The flag of the second `new` decides the scale: 5 alone makes 50000 raw, 5 with true makes 5
  // raw. Division by zero gives `MaxValue` for each kind of divisor, and shifts use only the low
  // six bits of their count.
  type.function(
          "new", +[](VInt value) { return value; })
      .function(
          "new", +[](int64_t value, bool rawSet) { return VInt(value, rawSet); })
      .function("__add", &compute<std::plus<>>)
      .function("__sub", &compute<std::minus<>>)
      .function("__mul", &compute<std::multiplies<>>)
      .function("__div", &compute<std::divides<>>)
      .function(
          "__unm", +[](VInt a) { return -a; })
      .function(
          "__shl", +[](VInt a, int32_t bits) { return a << bits; })
      .function(
          "__shr", +[](VInt a, int32_t bits) { return a >> bits; })
      .function(
          "__eq", +[](VInt a, VInt b) { return a == b; })
      .function("__lt", &compare<std::less<>>)
      .function("__le", &compare<std::less_equal<>>)
      .function("__tostring", +[](VInt a) { return a.ToString(); });
  // `i`, `L` and `v` count raw steps, the others units. For 25000 raw, `floorToInt` gives 2,
  // `ceilToInt` 3 and `scalari` 2, as the half goes to the even number.
  type.field("i", &VInt::i)
      .property("L", &VInt::L)
      .property("v", &VInt::v)
      .property("scalar", &VInt::scalar)
      .property("scalarD", &VInt::scalarD)
      .property("scalari", &VInt::scalari)
      .property("scalarL", &VInt::scalarL)
      .property("floorToInt", &VInt::floorToInt)
      .property("ceilToInt", &VInt::ceilToInt)
      .method("SetI", &VInt::SetI)
      .method("SetValue", &VInt::SetValue)
      .method("Apply", &VInt::Apply)
      .method("ToString", &VInt::ToString)
      .method("Equals", &VInt::Equals)
      .method("GetHashCode", &VInt::GetHashCode);
  // `Sum` and `FloatConvertLong` return raw integers, not a `VInt`. The fast sines take whole
  // degrees, the others a `VInt` of degrees.
  type.function("Min", &VInt::Min)
      .function("Max", &VInt::Max)
      .function("Abs", &VInt::Abs)
      .function("IsNaN", &VInt::IsNaN)
      .function("Clamp01", &VInt::Clamp01)
      .function("Clamp", &VInt::Clamp)
      .function("Lerp", &VInt::Lerp)
      .function("Sum", &VInt::Sum)
      .function("FloatConvertLong", &VInt::FloatConvertLong)
      .function("SinByDegree", &VInt::SinByDegree)
      .function("CosByDegree", &VInt::CosByDegree)
      .function("SinByDegreeFast", &VInt::SinByDegreeFast)
      .function("CosByDegreeFast", &VInt::CosByDegreeFast);
  // The angle factors carry the cut of their own division: `Deg2Rad` is 31416 / 180 = 174 raw and
  // `Rad2Deg` is 572956. Multiplied with each other they give 9969 raw, not 10000.
  const std::pair<const char*, VInt> constants[] = {{"zero", VInt::zero},
                                                    {"negativeOne", VInt::negativeOne},
                                                    {"One", VInt::One},
                                                    {"Two", VInt::Two},
                                                    {"Num10", VInt::Num10},
                                                    {"Num100", VInt::Num100},
                                                    {"Num180", VInt::Num180},
                                                    {"Num360", VInt::Num360},
                                                    {"Num1000", VInt::Num1000},
                                                    {"PointNine", VInt::PointNine},
                                                    {"PointEight", VInt::PointEight},
                                                    {"PointFive", VInt::PointFive},
                                                    {"Num0_1", VInt::Num0_1},
                                                    {"Num0_01", VInt::Num0_01},
                                                    {"Num0_0001", VInt::Num0_0001},
                                                    {"Num0_25", VInt::Num0_25},
                                                    {"Num0_45", VInt::Num0_45},
                                                    {"PI", VInt::PI},
                                                    {"HalfPI", VInt::HalfPI},
                                                    {"PI2", VInt::PI2},
                                                    {"Rad2Deg", VInt::Rad2Deg},
                                                    {"Deg2Rad", VInt::Deg2Rad},
                                                    {"HalfDeg2Rad", VInt::HalfDeg2Rad},
                                                    {"MaxValue", VInt::MaxValue}};
  for (const auto& [name, value] : constants) type.constant(name, value);
}

void registerVInt3() {
  // The second `__mul` keeps the type of a plain factor, so `VInt3` needs a product for 32-bit and
  // 64-bit integers, float and `VInt`, all with one return type. `__div` takes a `VInt` instead: a
  // plain 2 counts as units and arrives as 20000 raw.
  TypeBuilder<VInt3>("VInt3")
      .function(
          "new", +[](VInt x, VInt y, VInt z) { return VInt3(x, y, z); })
      .function(
          "new", +[](const Vector3& vector) { return VInt3(vector); })
      .function(
          "__add", +[](const VInt3& a, const VInt3& b) { return a + b; })
      .function(
          "__sub", +[](const VInt3& a, const VInt3& b) { return a - b; })
      .function(
          "__mul", +[](const VInt3& a, const VInt3& b) { return a * b; })
      .function(
          "__mul", +[](const VInt3& a, const Value& b) { return withOperand(b, [&](auto by) { return a * by; }); })
      .function(
          "__div", +[](const VInt3& a, VInt b) { return a / b; })
      .function(
          "__unm", +[](const VInt3& a) { return -a; })
      .function(
          "__eq", +[](const VInt3& a, const VInt3& b) { return a == b; })
      .function(
          "__tostring", +[](const VInt3& a) { return a.ToString(); })
      .field("x", &VInt3::x)
      .field("y", &VInt3::y)
      .field("z", &VInt3::z)
      .property("vec3", &VInt3::vec3)
      .property("magnitude", &VInt3::Magnitude)
      .method("ToString", &VInt3::ToString);
}

}  // namespace

void registerBattleMath() {
  registerVInt();
  registerVInt3();
}

}  // namespace brelm
