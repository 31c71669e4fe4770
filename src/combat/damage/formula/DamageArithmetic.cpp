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
constexpr float Factor(int64_t raw) { return Single(raw) * kF; }
int64_t Round(float value) { return DamageCalculate::RoundToLong(value); }
int64_t WholeUnits(int64_t raw) { return Round(Factor(raw)); }
constexpr int64_t Middle(int64_t a, int64_t b) { return (a + b) >> 1; }
constexpr int64_t Within(int64_t value, int64_t floor, int64_t upper) {
  return value > upper ? upper : value < floor ? floor : value;
}

void ResolveBlock(const DamageInputs& in, DamageResult& result) {
  const float bonus = Factor(in.atker.BlockReduceAdd - in.dfser.BlockReduceResist) + 1.0f;
  const int64_t blow = WholeUnits(Round(bonus * Single(in.skillBlockReduce)));
  const int64_t gauge = WholeUnits(in.dfser.Block);
  result.isBlockSuc = gauge >= blow;
  result.blockReduce = result.isBlockSuc ? blow : gauge + 1;
}

bool IsCritical(const DamageInputs& in) {
  const int64_t chance = DamageCalculate::RatioCalculateFunction(
      in.atker.CritRatioUpperLimit, in.atker.CritRatioFloorLimit, in.atker.Crit + in.atker.CritBase,
      in.dfser.CritResist + in.dfser.CritResistBase, in.atker.CritRatio, in.dfser.CritRatioResist,
      in.rules.critRatioCalcCoef, true);
  return chance * kPerMille > Round(Single(in.critRandom) / kF);
}

int64_t CritMultiplier(const DamageInputs& in) {
  return DamageCalculate::RatioCalculateFunction1(
      kPerMille, in.atker.CritDmgUpperLimit, in.atker.CritDmgFloorLimit, in.atker.CritDmg + in.atker.CritDmgBase,
      in.dfser.CritDmgResist + in.dfser.CritDmgResistBase, in.atker.CritDmgRatio, in.dfser.CritDmgRatioResist);
}

float RandomFactor(const DamageInputs& in) {
  const int64_t high = in.atker.FloatDmgUpperLimit, low = in.atker.FloatDmgFloorLimit;
  if (high < low) return Factor(Middle(high, low));
  return high == low ? 1.0f : Factor(low + Remainder(in.floatDmgRandom, high - low));
}

/// Returns what the shield lets through.
int64_t Absorb(int64_t damage, int64_t shield, DamageResult& result) {
  if (shield < 1) return damage;
  const int64_t absorbed = std::min(damage, shield);
  result.sheildReduce = DamageCalculate::RoundToInt(Factor(absorbed));
  return damage - absorbed;
}

/// Returns the damage with it. No shield absorbs it.
int64_t AddExtraAttack(int64_t damage, const DamageInputs& in, DamageResult& result) {
  const int64_t chance = DamageCalculate::ExtraAtkRatioCalculateFunction(
      in.rules.extraAtkFloorLimit, in.rules.extraAtkUpperLimit, in.rules.extraAtkExchange, in.atker.ExtraAtk,
      in.atker.ExtraAtkRatio);
  if (chance * kPerMille <= Round(Single(in.extraAtkRandom * 1000))) return damage;
  const int64_t share =
      DamageCalculate::ExtraAtkRatioCalculateFunction1(in.rules.extraAtkDmgExchange, kPerMille, in.atker.ExtraAtkDmg);
  result.isExtraAtk = true;
  result.extraAtkDmg = Round(Factor(in.atker.Attack) * Single(share) * kF);
  return Round(Factor(share * in.atker.Attack) + Single(damage));
}

}  // namespace

DamageResult DamageCalculate::CalculateDamageValueForUpdate(const DamageInputs& in) {
  DamageResult result;
  if (in.isBlock) {
    ResolveBlock(in, result);
    if (result.isBlockSuc && in.atker.BlockIngore <= 0) return result;
  }
  const int64_t upper = std::min(in.atker.DmgUpperLimit, in.dfser.GetDmgUpperLimit);
  const int64_t floor = std::max(in.atker.DmgFloorLimit, in.dfser.GetDmgFloorLimit);
  if (floor >= upper) {
    result.dmg = WholeUnits(floor == upper ? upper : Middle(upper, floor));
    return result;
  }

  int64_t damage = AfterDefense(in, WholeUnits(in.atker.Attack) * in.skillDmgCoef + in.skillDmgBase);
  result.isCrit = IsCritical(in);
  if (result.isCrit) damage = Round(Factor(CritMultiplier(in)) * Single(damage));
  damage += std::max<int64_t>(in.atker.FixedDmg - in.dfser.FixedDmgReduce, 0);
  damage = Round(Factor(in.dmgCorrectRatio) * Single(damage));
  // Also when the guard has just broken.
  if (in.isBlock && in.atker.BlockIngore != 0) damage = Round(Factor(in.atker.BlockIngore) * Single(damage));
  damage = Within(Round(RandomFactor(in) * Single(damage)), floor, upper);
  damage = Absorb(damage, in.dfser.Sheild, result);
  if (in.isNomalAtk) damage = AddExtraAttack(damage, in, result);
  result.dmg = WholeUnits(damage);
  return result;
}

int64_t DamageCalculate::AfterDefense(const DamageInputs& in, int64_t base) {
  const int64_t ratio = RatioCalculateFunction(in.dfser.DefenseRatioUpperLimit, in.dfser.DefenseRatioFloorLimit,
                                               std::max<int64_t>(in.dfser.Defense, 0) + in.dfser.DefenseBase,
                                               in.atker.Penetration + in.atker.PenetrationBase, in.dfser.DefenseRatio,
                                               in.atker.PenetrationRatio, in.rules.defenseCalcCoef, false);
  return Round((1.0f - Factor(ratio)) * Single(base));
}

int64_t DamageCalculate::RatioCalculateFunction(int64_t upper, int64_t floor, int64_t value, int64_t resistValue,
                                                int64_t add, int64_t resist, int64_t coef, bool isResistCoef) {
  if (floor >= upper) return Middle(upper, floor);
  int64_t& weighed = isResistCoef ? resistValue : value;
  weighed = WholeUnits(weighed * coef);
  const int64_t mean =
      Quotient(WholeUnits(upper * value) + WholeUnits(floor * resistValue), WholeUnits(value + resistValue));
  return Within(mean + (add - resist), floor, upper);
}

int64_t DamageCalculate::RatioCalculateFunction1(int64_t divisor, int64_t upper, int64_t floor, int64_t value,
                                                 int64_t resistValue, int64_t add, int64_t resist) {
  if (floor >= upper) return Middle(upper, floor);
  return Within(Quotient(std::max<int64_t>(value - resistValue, 0), divisor) + (add - resist), floor, upper);
}

int64_t DamageCalculate::ExtraAtkRatioCalculateFunction(int64_t floor, int64_t upper, int64_t exchange, int64_t value,
                                                        int64_t add) {
  if (upper <= floor) return Middle(floor, upper);
  return Within(WholeUnits(Quotient(value, exchange)) + (add >= 1 ? WholeUnits(add) : 0), floor, upper);
}

int64_t DamageCalculate::ExtraAtkRatioCalculateFunction1(int64_t value, int64_t divisor, int64_t add) {
  const int64_t base = Round(Single(std::max<int64_t>(value, 0)) / kF / Single(divisor));
  return base + (add >= 1 ? Round(Single(add / kPerMille)) : 0);
}

int64_t DamageCalculate::RoundToLong(float value) { return truncateTo<int64_t>(value + (value >= 0 ? 0.5f : -0.5f)); }

int32_t DamageCalculate::RoundToInt(float value) { return truncateTo<int32_t>(value + (value >= 0 ? 0.5f : -0.5f)); }

}  // namespace brelm
