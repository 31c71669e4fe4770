#pragma once
#include <string>

#include "engine/base/Value.h"
#include "math/HashCode.h"
#include "math/Integers.h"

namespace brelm {

class VFactor;

/// The scale of fixed-point numbers.
class VIntConst {
 public:
  /// Raw steps in one unit.
  static constexpr int32_t Precision = 10000;
  static constexpr int32_t PrecisionDiv1000 = 10;
  static constexpr int32_t PrecisionSqr = 100;
  static constexpr int32_t PrecisionSquare = 100000000;
  static constexpr int64_t PrecisionSqrMul180 = 18000000000;
  static constexpr float FloatPrecision = 10000;
  static constexpr float PrecisionFactor = 0.0001f;
  static constexpr int32_t Pi = 31416, Pi2 = 62832, HalfPi = 15708, EightPi = 3927;
};

/// The number of battle logic: a count of ten-thousandths, for seconds, distances, speeds, degrees and ratios alike.
///
/// All players of a lockstep battle must get the same raw value from the same input, so each operation keeps exactly to
/// the steps given here, odd ones included. Some pass through a float: which one is taken depends on the type of the
/// other operand. A plain integer stands for whole units, except where it multiplies or divides.
///
/// `MaxValue` marks overflow and division by zero.
class VInt {
 public:
  constexpr VInt() = default;
  /// Whole units. The largest 64-bit number becomes `MaxValue`.
  template <Int32 T>
  constexpr VInt(T units) : i(static_cast<int64_t>(units) * VIntConst::Precision) {}
  template <Int64 T>
  constexpr VInt(T units) : i(units == INT64_MAX ? INT64_MAX : units * int64_t{VIntConst::Precision}) {}
  /// Units, or the raw value itself.
  constexpr VInt(int64_t value, bool rawSet) : i(rawSet ? value : VInt(value).i) {}
  explicit constexpr VInt(std::same_as<float> auto units) : i(FloatConvertLong(units)) {}
  explicit VInt(const VFactor& fraction);
  static constexpr VInt Raw(int64_t raw) { return VInt(raw, true); }

  static const VInt zero, negativeOne, One, Two, Num10, Num100, Num180, Num360, Num1000;
  static const VInt PointNine, PointEight, PointFive, Num0_1, Num0_01, Num0_0001, Num0_25, Num0_45;
  static const VInt PI, HalfPI, PI2, Rad2Deg, Deg2Rad, HalfDeg2Rad;
  static const VInt MaxValue;

  // ---- The raw value

  constexpr int64_t L() const { return i; }
  /// Its low 32 bits.
  constexpr int32_t v() const { return static_cast<int32_t>(i); }
  constexpr void SetI(int64_t raw) { i = raw; }
  constexpr void SetValue(float units) { i = FloatConvertLong(units); }
  constexpr void Apply(float units) { i = FloatConvertLong(units); }
  /// The raw value of a float: to the nearest step, halves to even.
  static constexpr int64_t FloatConvertLong(float units) { return RoundHalfEven(static_cast<double>(units) * 10000.0); }

  // ---- The value in other types

  constexpr float scalar() const { return static_cast<float>(i) * VIntConst::PrecisionFactor; }
  constexpr double scalarD() const { return static_cast<double>(i) * static_cast<double>(VIntConst::PrecisionFactor); }
  /// Rounded, halves to even.
  constexpr int32_t scalari() const { return RoundHalfEven<int32_t>(scalar()); }
  constexpr int64_t scalarL() const { return RoundHalfEven(scalar()); }
  /// Towards zero, for negative values as well.
  constexpr int32_t floorToInt() const { return static_cast<int32_t>(i / VIntConst::Precision); }
  /// One above `floorToInt` unless the value is whole.
  constexpr int32_t ceilToInt() const {
    const int64_t whole = i / VIntConst::Precision;
    return static_cast<int32_t>(i == whole * VIntConst::Precision ? whole : whole + 1);
  }
  explicit constexpr operator float() const { return scalar(); }
  explicit constexpr operator int32_t() const { return scalari(); }
  /// Whole units, towards zero.
  explicit constexpr operator int64_t() const { return truncateTo<int64_t>(scalar()); }

  /// Up to seven digits.
  std::string ToString() const;
  constexpr int32_t GetHashCode() const { return HashOf(i); }
  /// Whether the box holds the same number; false for none. A box of something else throws InvalidCast.
  bool Equals(const Ptr<Object>& other) const;

  // ---- Arithmetic

  /// The sum of two raw values, or `MaxValue` when it does not fit, in either direction.
  static constexpr int64_t Sum(int64_t x, int64_t y) {
    int64_t sum = 0;
    return __builtin_add_overflow(x, y, &sum) ? INT64_MAX : sum;
  }

  friend constexpr VInt operator+(VInt a, VInt b) { return Raw(Sum(a.i, b.i)); }
  friend constexpr VInt operator+(VInt a, std::same_as<float> auto b) { return Raw(Sum(a.i, FloatConvertLong(b))); }
  friend constexpr VInt operator+(VInt a, Int32 auto b) { return Raw(Sum(a.i, truncateTo<int64_t>(Scaled(b)))); }

  friend constexpr VInt operator-(VInt a) { return Raw(-a.i); }
  friend constexpr VInt operator-(VInt a, VInt b) { return Raw(a.i - b.i); }
  friend constexpr VInt operator-(VInt a, std::same_as<float> auto b) { return Raw(a.i - FloatConvertLong(b)); }
  friend constexpr VInt operator-(VInt a, AnyInteger auto b) { return Raw(a.i - truncateTo<int64_t>(Scaled(b))); }
  friend constexpr VInt operator-(std::same_as<float> auto a, VInt b) { return Raw(FloatConvertLong(a) - b.i); }
  friend constexpr VInt operator-(AnyInteger auto a, VInt b) {
    return Raw(truncateTo<int64_t>(Scaled(a) - static_cast<float>(b.i)));
  }

  friend constexpr VInt operator*(VInt a, VInt b) { return Raw(a.i * b.i / VIntConst::Precision); }
  friend constexpr VInt operator*(VInt a, AnyInteger auto times) { return Raw(a.i * times); }
  friend constexpr VInt operator*(VInt a, std::same_as<float> auto b) {
    return Raw(RoundHalfEven(static_cast<float>(a.i) * b));
  }
  friend constexpr VInt operator*(VInt a, std::same_as<double> auto b) {
    return Raw(RoundHalfEven(static_cast<double>(a.i) * b));
  }

  friend constexpr VInt operator/(VInt a, VInt b) {
    return Raw(b.i == 0 ? INT64_MAX : Quotient(a.i * VIntConst::Precision, b.i));
  }
  friend constexpr VInt operator/(VInt a, Int32 auto parts) {
    return Raw(parts == 0 ? INT64_MAX : Quotient(a.i, static_cast<int64_t>(parts)));
  }
  friend constexpr VInt operator/(VInt a, std::same_as<float> auto b) {
    return Raw(b == 0 ? INT64_MAX : RoundHalfEven(static_cast<float>(a.i) / b));
  }

  friend constexpr VInt operator>>(VInt a, int32_t bits) { return Raw(a.i >> (bits & 63)); }
  friend constexpr VInt operator<<(VInt a, int32_t bits) { return Raw(a.i << (bits & 63)); }

  constexpr VInt& operator+=(auto b) { return *this = *this + b; }
  constexpr VInt& operator-=(auto b) { return *this = *this - b; }
  constexpr VInt& operator*=(auto b) { return *this = *this * b; }
  constexpr VInt& operator/=(auto b) { return *this = *this / b; }

  friend constexpr bool operator==(VInt a, VInt b) { return a.i == b.i; }
  friend constexpr bool operator<(VInt a, VInt b) { return a.i < b.i; }
  friend constexpr bool operator>(VInt a, VInt b) { return a.i > b.i; }
  friend constexpr bool operator<=(VInt a, VInt b) { return a.i <= b.i; }
  friend constexpr bool operator>=(VInt a, VInt b) { return a.i >= b.i; }
  friend constexpr auto operator<=>(VInt a, std::same_as<float> auto b) { return a.i <=> FloatConvertLong(b); }
  friend constexpr bool operator<(Int64 auto a, VInt b) { return a * int64_t{VIntConst::Precision} < b.i; }
  friend constexpr bool operator>(Int64 auto a, VInt b) { return a * int64_t{VIntConst::Precision} > b.i; }

  static constexpr VInt Min(VInt a, VInt b) { return a.i < b.i ? a : b; }
  static constexpr VInt Max(VInt a, VInt b) { return a.i > b.i ? a : b; }
  static constexpr VInt Abs(VInt a) { return a.i < 0 ? -a : a; }
  static constexpr bool IsNaN(VInt a) { return a.i == INT64_MAX; }
  static constexpr VInt Clamp01(VInt a) { return Clamp(a, Raw(0), Raw(VIntConst::Precision)); }
  /// `min` when the two bounds contradict each other.
  static constexpr VInt Clamp(VInt a, VInt min, VInt max) { return Max(min, Min(max, a)); }
  /// The factor is held to 0..1.
  static constexpr VInt Lerp(VInt src, VInt dest, VInt fac) {
    if (fac.i < 1) return src;
    return fac.i < VIntConst::Precision ? src + (dest - src) * fac : dest;
  }

  // ---- Sines from tables, see IntMath

  static VInt SinByDegreeFast(int32_t degrees);
  static VInt CosByDegreeFast(int32_t degrees);
  static VInt SinByDegree(VInt degrees);
  static VInt CosByDegree(VInt degrees);
  static VInt SinByRadian(const VFactor& radians);
  static VInt CosByRadian(const VFactor& radians);

  int64_t i = 0;

 private:
  /// The raw value of whole units, rounded as floats are: exact only up to 24 significant bits.
  static constexpr float Scaled(AnyInteger auto units) { return VIntConst::FloatPrecision * static_cast<float>(units); }
};

inline constexpr VInt VInt::zero, VInt::negativeOne{-1}, VInt::One{1}, VInt::Two{2};
inline constexpr VInt VInt::Num10{10}, VInt::Num100{100}, VInt::Num180{180}, VInt::Num360{360}, VInt::Num1000{1000};
inline constexpr VInt VInt::PointNine{0.9f}, VInt::PointEight{0.8f}, VInt::PointFive{0.5f}, VInt::Num0_1{0.1f};
inline constexpr VInt VInt::Num0_01{0.01f}, VInt::Num0_0001{0.0001f}, VInt::Num0_25{0.25f}, VInt::Num0_45{0.45f};
inline constexpr VInt VInt::MaxValue{INT64_MAX, true};
inline constexpr VInt VInt::PI{3.1416f}, VInt::HalfPI{PI / 2}, VInt::PI2{PI << 1};
inline constexpr VInt VInt::Rad2Deg{Num180 / PI}, VInt::Deg2Rad{PI / 180}, VInt::HalfDeg2Rad{PI / 360};

}  // namespace brelm

namespace engine {

/// A boxed number of battle logic reads like any other number.
template <>
struct ValueTraits<brelm::VInt> {
  static constexpr bool isNumber = true;
  static int64_t toInt64(brelm::VInt value) { return static_cast<int64_t>(value); }
  static double toDouble(brelm::VInt value) { return static_cast<double>(value.i) / brelm::VIntConst::Precision; }
  static std::string toText(brelm::VInt value) { return value.ToString(); }
};

/// Scripts hold it as it is; where they or an asset text give a plain number, it counts units.
template <>
struct Convert<brelm::VInt> {
  static Fit fit(const Value& value);
  static brelm::VInt from(const Value& value);
  static Value to(brelm::VInt value) { return box(value); }
};

}  // namespace engine
