/*
 * Works out the damage of one blow from plain numbers, without touching an actor or drawing
 * anything. CalculateDamageValueForUpdate settles the guard and the limits first, then sends the
 * damage through defence, critical hit, fixed damage, correction, random spread, shield and extra
 * attack, each step starting from the rounded result of the last. The running damage stays raw
 * until the end. Above 16777216 a float no longer holds every integer, so regrouping or reordering
 * the steps can change the result.
 */
#include <algorithm>

#include "combat/damage/formula/DamageCalculate.h"  // the part of it that knows no actors
#include "math/Integers.h"
#include "math/VInt.h"

namespace brelm {
namespace {

constexpr float kF = VIntConst::PrecisionFactor;
constexpr int64_t kPerMille = 1000;

constexpr float Single(int64_t value) { return static_cast<float>(value); }
/// A raw value as a factor.
constexpr float factor(int64_t raw) { return Single(raw) * kF; }
int64_t Round(float value) { return DamageCalculate::RoundToLong(value); }
int64_t wholeUnits(int64_t raw) { return Round(factor(raw)); }
// The shift rounds down below zero too: the middle of -3 and 0 is -2, where a division by two
// would give -1.
constexpr int64_t Middle(int64_t a, int64_t b) { return (a + b) >> 1; }
// Needs a floor no higher than the upper bound; the callers deal with crossed bounds before they
// come here.
constexpr int64_t within(int64_t value, int64_t floor, int64_t upper) {
  return value > upper ? upper : value < floor ? floor : value;
}

// The wear grows by the attacker's bonus less the defender's resistance: 200000 raw with a surplus
// of 5000 is 20 * 1.5 = 30. A gauge of 30 holds and loses 30; a gauge of 29 breaks and also loses
// 30, one more than it had.
void resolveBlock(const DamageInputs& in, DamageResult& result) {
  const float bonus = factor(in.atker.BlockReduceAdd - in.dfser.BlockReduceResist) + 1.0f;
  const int64_t blow = wholeUnits(Round(bonus * Single(in.skillBlockReduce)));
  const int64_t gauge = wholeUnits(in.dfser.Block);
  result.isBlockSuc = gauge >= blow;
  result.blockReduce = result.isBlockSuc ? blow : gauge + 1;
}

bool isCritical(const DamageInputs& in) {
  const int64_t chance = DamageCalculate::RatioCalculateFunction(
      in.atker.CritRatioUpperLimit, in.atker.CritRatioFloorLimit, in.atker.Crit + in.atker.CritBase,
      in.dfser.CritResist + in.dfser.CritResistBase, in.atker.CritRatio, in.dfser.CritRatioResist,
      in.rules.critRatioCalcCoef, true);
  // Both sides are scaled by 10000 * 1000. A chance of 2500 raw wins against the draws 0 to 249
  // and loses from 250 on.
  return chance * kPerMille > Round(Single(in.critRandom) / kF);
}

int64_t critMultiplier(const DamageInputs& in) {
  return DamageCalculate::RatioCalculateFunction1(
      kPerMille, in.atker.CritDmgUpperLimit, in.atker.CritDmgFloorLimit, in.atker.CritDmg + in.atker.CritDmgBase,
      in.dfser.CritDmgResist + in.dfser.CritDmgResistBase, in.atker.CritDmgRatio, in.dfser.CritDmgRatioResist);
}

float randomFactor(const DamageInputs& in) {
  const int64_t high = in.atker.FloatDmgUpperLimit, low = in.atker.FloatDmgFloorLimit;
  if (high < low) return factor(Middle(high, low));
  // Equal bounds, two zeros among them, give 1 and not the bound. Otherwise the draw is folded
  // into the width: between 9000 and 11000 a draw of 9500 leaves 1500 and makes 1.05.
  return high == low ? 1.0f : factor(low + Remainder(in.floatDmgRandom, high - low));
}

/// Returns what the shield lets through.
int64_t absorb(int64_t damage, int64_t shield, DamageResult& result) {
  if (shield < 1) return damage;
  const int64_t absorbed = std::min(damage, shield);
  // Reported in whole units while the damage stays raw: 50000 against a shield of 30000 reports 3
  // and lets 20000 through.
  result.sheildReduce = DamageCalculate::RoundToInt(factor(absorbed));
  return damage - absorbed;
}

/// Returns the damage with it. No shield absorbs it.
int64_t addExtraAttack(int64_t damage, const DamageInputs& in, DamageResult& result) {
  const int64_t chance = DamageCalculate::ExtraAtkRatioCalculateFunction(
      in.rules.extraAtkFloorLimit, in.rules.extraAtkUpperLimit, in.rules.extraAtkExchange, in.atker.ExtraAtk,
      in.atker.ExtraAtkRatio);
  if (chance * kPerMille <= Round(Single(in.extraAtkRandom * 1000))) return damage;
  const int64_t share =
      DamageCalculate::ExtraAtkRatioCalculateFunction1(in.rules.extraAtkDmgExchange, kPerMille, in.atker.ExtraAtkDmg);
  result.isExtraAtk = true;
  // Whole units here, raw in the sum below: attack 1000000 and share 5000 make 50 here and add
  // 500000 there.
  result.extraAtkDmg = Round(factor(in.atker.Attack) * Single(share) * kF);
  return Round(factor(share * in.atker.Attack) + Single(damage));
}

}  // namespace

DamageResult DamageCalculate::CalculateDamageValueForUpdate(const DamageInputs& in) {
  DamageResult result;
  if (in.isBlock) {
    resolveBlock(in, result);
    if (result.isBlockSuc && in.atker.BlockIngore <= 0) return result;
  }
  const int64_t upper = std::min(in.atker.DmgUpperLimit, in.dfser.GetDmgUpperLimit);
  const int64_t floor = std::max(in.atker.DmgFloorLimit, in.dfser.GetDmgFloorLimit);
  // Equal or crossed limits fix the damage by themselves, so critical hit, shield and extra attack
  // are skipped.
  if (floor >= upper) {
    result.dmg = wholeUnits(floor == upper ? upper : Middle(upper, floor));
    return result;
  }

  int64_t damage = AfterDefense(in, wholeUnits(in.atker.Attack) * in.skillDmgCoef + in.skillDmgBase);
  result.isCrit = isCritical(in);
  if (result.isCrit) damage = Round(factor(critMultiplier(in)) * Single(damage));
  // Added after defence and critical hit, so neither changes it, but the factors below do. A
  // reduction larger than the fixed damage takes nothing from the rest.
  damage += std::max<int64_t>(in.atker.FixedDmg - in.dfser.FixedDmgReduce, 0);
  damage = Round(factor(in.dmgCorrectRatio) * Single(damage));
  // Also when the guard has just broken.
  if (in.isBlock && in.atker.BlockIngore != 0) damage = Round(factor(in.atker.BlockIngore) * Single(damage));
  damage = within(Round(randomFactor(in) * Single(damage)), floor, upper);
  // The limits are applied before this, so the final number can fall below the floor through the
  // shield or pass the upper limit through the extra attack.
  damage = absorb(damage, in.dfser.Sheild, result);
  if (in.isNomalAtk) damage = addExtraAttack(damage, in, result);
  result.dmg = wholeUnits(damage);
  return result;
}

int64_t DamageCalculate::AfterDefense(const DamageInputs& in, int64_t base) {
  const int64_t ratio = RatioCalculateFunction(in.dfser.DefenseRatioUpperLimit, in.dfser.DefenseRatioFloorLimit,
                                               std::max<int64_t>(in.dfser.Defense, 0) + in.dfser.DefenseBase,
                                               in.atker.Penetration + in.atker.PenetrationBase, in.dfser.DefenseRatio,
                                               in.atker.PenetrationRatio, in.rules.defenseCalcCoef, false);
  return Round((1.0f - factor(ratio)) * Single(base));
}

int64_t DamageCalculate::RatioCalculateFunction(int64_t upper, int64_t floor, int64_t value, int64_t resistValue,
                                                int64_t add, int64_t resist, int64_t coef, bool isResistCoef) {
  if (floor >= upper) return Middle(upper, floor);
  int64_t& weighed = isResistCoef ? resistValue : value;
  weighed = wholeUnits(weighed * coef);
  // Products of two raw numbers are brought back to raw and divided by whole units: bounds 8000
  // and 0 with value 10000 and resistance 30000 give 8000 / 4 = 2000.
  const int64_t mean =
      Quotient(wholeUnits(upper * value) + wholeUnits(floor * resistValue), wholeUnits(value + resistValue));
  return within(mean + (add - resist), floor, upper);
}

int64_t DamageCalculate::RatioCalculateFunction1(int64_t divisor, int64_t upper, int64_t floor, int64_t value,
                                                 int64_t resistValue, int64_t add, int64_t resist) {
  if (floor >= upper) return Middle(upper, floor);
  return within(Quotient(std::max<int64_t>(value - resistValue, 0), divisor) + (add - resist), floor, upper);
}

int64_t DamageCalculate::ExtraAtkRatioCalculateFunction(int64_t floor, int64_t upper, int64_t exchange, int64_t value,
                                                        int64_t add) {
  if (upper <= floor) return Middle(floor, upper);
  // A flat term below 1 is left out, so it cannot lower the chance. A value of 4000000 with
  // exchange 2 gives 200, and a flat 500000 adds 50.
  return within(wholeUnits(Quotient(value, exchange)) + (add >= 1 ? wholeUnits(add) : 0), floor, upper);
}

int64_t DamageCalculate::ExtraAtkRatioCalculateFunction1(int64_t value, int64_t divisor, int64_t add) {
  const int64_t base = Round(Single(std::max<int64_t>(value, 0)) / kF / Single(divisor));
  return base + (add >= 1 ? Round(Single(add / kPerMille)) : 0);
}

// Moves half a unit outwards and then truncates; adding 0.5 to negative values as well would turn
// -2.7 into -2.
int64_t DamageCalculate::RoundToLong(float value) { return truncateTo<int64_t>(value + (value >= 0 ? 0.5f : -0.5f)); }

int32_t DamageCalculate::RoundToInt(float value) { return truncateTo<int32_t>(value + (value >= 0 ? 0.5f : -0.5f)); }

}  // namespace brelm
