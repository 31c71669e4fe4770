#pragma once
#include "math/VInt.h"

namespace brelm {

/// A fraction that is never reduced. Angles in radians and what the tables of IntMath answer come as one. The
/// denominator may be zero or negative.
class VFactor {
 public:
  constexpr VFactor() = default;
  constexpr VFactor(int64_t nom, int64_t den) : nom(nom), den(den) {}

  static const VFactor zero, one, pi, twoPi;
  static constexpr int64_t mask_ = INT64_MAX, upper_ = 0xFFFFFF;

  /// Both cut towards zero; the two names are one operation.
  constexpr int32_t roundInt() const { return static_cast<int32_t>(Quotient(nom, den)); }
  constexpr int32_t integer() const { return roundInt(); }
  constexpr float single() const { return static_cast<float>(static_cast<double>(nom) / static_cast<double>(den)); }
  /// Large denominators are divided as integers, others as doubles: the two differ when the fraction is no number.
  constexpr brelm::VInt VInt() const {
    if (den > VIntConst::Precision) return brelm::VInt::Raw(nom * VIntConst::Precision / den);
    return brelm::VInt::Raw(truncateTo<int64_t>(static_cast<double>(nom) * 10000.0 / static_cast<double>(den)));
  }

  constexpr bool IsZero() const { return nom == 0; }
  constexpr bool IsPositive() const { return nom != 0 && (nom < 0) != (den > 0); }
  constexpr bool IsNegative() const { return nom != 0 && (nom > 0) != (den > 0); }
  constexpr VFactor Inverse() const { return {den, nom}; }
  /// Halves both parts until one of them has at most 24 bits. A negative part counts by its bits without the sign.
  void strip();

  std::string ToString() const;
  constexpr int32_t GetHashCode() const { return HashOf(nom) ^ HashOf(den); }
  /// False for anything but an equal fraction.
  bool Equals(const Ptr<Object>& other) const;

  friend constexpr VFactor operator-(VFactor a) { return {-a.nom, a.den}; }
  friend constexpr VFactor operator+(VFactor a, VFactor b) { return {a.nom * b.den + b.nom * a.den, a.den * b.den}; }
  friend constexpr VFactor operator-(VFactor a, VFactor b) { return {a.nom * b.den - b.nom * a.den, a.den * b.den}; }
  friend constexpr VFactor operator+(VFactor a, AnyInteger auto n) { return {a.nom + n * a.den, a.den}; }
  friend constexpr VFactor operator-(VFactor a, AnyInteger auto n) { return {a.nom - n * a.den, a.den}; }
  friend constexpr VFactor operator*(VFactor a, AnyInteger auto n) { return {a.nom * n, a.den}; }
  friend constexpr VFactor operator/(VFactor a, AnyInteger auto n) { return {a.nom, a.den * n}; }

  friend constexpr bool operator==(VFactor a, VFactor b) { return a.nom * b.den == b.nom * a.den; }
  /// Compared by cross products, the other way round when exactly one denominator is positive.
  friend constexpr std::strong_ordering operator<=>(VFactor a, VFactor b) {
    return Ordered(a.nom * b.den, b.nom * a.den, (a.den > 0) == (b.den > 0));
  }
  friend constexpr bool operator==(VFactor a, AnyInteger auto n) { return a.nom == n * a.den; }
  friend constexpr std::strong_ordering operator<=>(VFactor a, AnyInteger auto n) {
    return Ordered(a.nom, n * a.den, a.den > 0);
  }

  friend constexpr brelm::VInt operator*(brelm::VInt a, VFactor b) {
    return brelm::VInt::Raw(Quotient(a.i * b.nom, b.den));
  }
  friend constexpr int32_t operator*(Int32 auto a, VFactor b) {
    return static_cast<int32_t>(Quotient(a * b.nom, b.den));
  }
  friend constexpr brelm::VInt operator/(brelm::VInt a, VFactor b) { return a / b.single(); }

  int64_t nom = 0, den = 1;

 private:
  static constexpr std::strong_ordering Ordered(int64_t a, int64_t b, bool asTheyAre) {
    return asTheyAre ? a <=> b : b <=> a;
  }
};
inline constexpr VFactor VFactor::zero{0, 1}, VFactor::one{1, 1};
inline constexpr VFactor VFactor::pi{VIntConst::Pi, VIntConst::Precision};
inline constexpr VFactor VFactor::twoPi{VIntConst::Pi2, VIntConst::Precision};

}  // namespace brelm
