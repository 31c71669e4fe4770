#pragma once
#include <concepts>
#include <cstdint>

#include "Ground.h"
#include "engine/math/Scalars.h"

/// The one rule for integers in battle logic. Products, sums and differences wrap (the whole house is compiled that
/// way), a division cuts towards zero, and nothing ever traps. All players' machines must come to the same result.
namespace brelm {

/// What an operation takes as a 32-bit or a 64-bit integer. The two may round differently, so a number never slips from
/// one to the other unseen.
template <class T>
concept Int32 = std::integral<T> && !std::same_as<T, bool> && (sizeof(T) < 4 || std::same_as<T, int32_t>);
template <class T>
concept Int64 = std::same_as<T, long> || std::same_as<T, long long> || std::same_as<T, uint32_t>;
template <class T>
concept AnyInteger = Int32<T> || Int64<T>;

/// Towards zero. By 0 it gives 0; the smallest number by -1 gives itself.
template <std::signed_integral T>
constexpr T Quotient(T dividend, std::type_identity_t<T> divisor) {
  if (divisor == 0) [[unlikely]]
    return 0;
  return divisor == -1 ? static_cast<T>(-dividend) : static_cast<T>(dividend / divisor);
}
/// What the quotient leaves: the dividend itself when divided by 0.
template <std::signed_integral T>
constexpr T Remainder(T dividend, std::type_identity_t<T> divisor) {
  return divisor == 0 ? dividend : divisor == -1 ? 0 : static_cast<T>(dividend % divisor);
}

/// To the nearest integer, halves to the even one.
template <std::signed_integral T = int64_t>
constexpr T RoundHalfEven(double value) {
  constexpr double kLimit = 4611686018427387904.0;
  if (!(value > -kLimit && value < kLimit)) [[unlikely]]
    return truncateTo<T>(value);
  const auto whole = static_cast<int64_t>(value);
  const double half = value < 0 ? -0.5 : 0.5;
  const bool isTie = value - static_cast<double>(whole) == half;
  // The sum is rounded to a double, too: just below a half, and far out, the result is not the nearest integer. Every
  // machine must agree on that as well.
  const int64_t rounded = isTie ? whole + (whole & 1) * (value < 0 ? -1 : 1) : static_cast<int64_t>(value + half);
  return static_cast<T>(std::clamp<int64_t>(rounded, std::numeric_limits<T>::min(), std::numeric_limits<T>::max()));
}

/// The root without its fraction, exact for every number.
inline uint32_t FloorSqrt(uint64_t value) {
  // The root of a double is off by one at most, near squares that no double holds.
  auto root = static_cast<uint64_t>(std::min(std::sqrt(static_cast<double>(value)), 4294967295.0));
  if (root * root > value) --root;
  if (root < UINT32_MAX && (root + 1) * (root + 1) <= value) ++root;
  return static_cast<uint32_t>(root);
}

}  // namespace brelm
