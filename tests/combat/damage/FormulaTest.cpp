/*
 * Checks the damage formula by itself, without a stage, against results worked out by hand. Each
 * case starts from the same plain blow of 160, changes a few inputs and compares the whole result.
 * The random draws are inputs as well, so every case gives the same numbers each time.
 */
#include <gtest/gtest.h>

#include "combat/damage/formula/DamageCalculate.h"

namespace brelm {
namespace {

// Inputs are in ten-thousandths, so a factor of 15000 is 1.5 and an attack of 100 is written 100 *
// kOne. Results are whole numbers.
constexpr int64_t kOne = 10000;

/// An attack of 100, times 1.5, plus 10; nothing else counts.
DamageInputs plainBlow() {
  DamageInputs in;
  in.skillDmgCoef = 15000, in.skillDmgBase = 10 * kOne, in.skillBlockReduce = 30 * kOne;
  in.rules = {.defenseCalcCoef = kOne,
              .critRatioCalcCoef = kOne,
              .extraAtkUpperLimit = 500,
              .extraAtkExchange = 1,
              .extraAtkDmgExchange = 500};
  in.atker.Attack = 100 * kOne;
  in.atker.DmgUpperLimit = in.dfser.GetDmgUpperLimit = 99999 * kOne;
  return in;
}

void armoured(DamageInputs& in) {
  in.dfser.Defense = 60 * kOne, in.dfser.DefenseBase = 40 * kOne, in.dfser.DefenseRatioUpperLimit = 8000;
  in.atker.PenetrationBase = 300 * kOne;
}
void halfCritical(DamageInputs& in) {
  in.atker.CritRatioUpperLimit = kOne, in.atker.CritRatio = 5000;
  in.atker.CritDmgFloorLimit = 15000, in.atker.CritDmgUpperLimit = 30000, in.atker.CritDmgRatio = 20000;
}
// The blow costs 30 of the gauge. A gauge of 30 holds, while one of 20 breaks, reports 21 and lets
// the full 160 through.
void guarded(DamageInputs& in, int gauge) { in.isBlock = true, in.dfser.Block = gauge * kOne; }

TEST(DamageFormula, GivesTheNumbersWorkedOutByHand) {
  using In = DamageInputs;
  const struct {
    const char* what;
    void (*change)(In&);
    DamageResult expected;
  } cases[] = {
      {"plain", [](In&) {}, {.dmg = 160}},
      {"defence: 0.8 x 100 / 400", armoured, {.dmg = 128}},
      {"defence below 0 is none: 0.8 x 40 / 340", [](In& in) { armoured(in), in.dfser.Defense = -kOne; }, {.dmg = 145}},
      {"the last critical draw", [](In& in) { halfCritical(in), in.critRandom = 499; }, {.isCrit = true, .dmg = 320}},
      {"the first that is not", [](In& in) { halfCritical(in), in.critRandom = 500; }, {.dmg = 160}},
      {"a critical factor below its floor",
       [](In& in) { halfCritical(in), in.dfser.CritDmgRatioResist = kOne; },
       {.isCrit = true, .dmg = 240}},
      {"(160 + 30 - 10) x 1.5",
       [](In& in) { in.atker.FixedDmg = 30 * kOne, in.dfser.FixedDmgReduce = 10 * kOne, in.dmgCorrectRatio = 15000; },
       {.dmg = 270}},
      {"a guard that just holds", [](In& in) { guarded(in, 30); }, {.isBlockSuc = true, .blockReduce = 30}},
      {"a guard that breaks", [](In& in) { guarded(in, 20); }, {.blockReduce = 21, .dmg = 160}},
      {"a quarter passes a guard",
       [](In& in) { guarded(in, 50), in.atker.BlockIngore = 2500; },
       {.isBlockSuc = true, .blockReduce = 30, .dmg = 40}},
      {"half more against guards",
       [](In& in) { guarded(in, 50), in.atker.BlockReduceAdd = 5000; },
       {.isBlockSuc = true, .blockReduce = 45}},
      {"spread: 0.8 + 9000 mod 4000",
       [](In& in) {
         // 9000 mod the width of 4000 is 1000, and on top of 8000 that makes 0.9: 160 becomes 144.
         in.atker.FloatDmgFloorLimit = 8000, in.atker.FloatDmgUpperLimit = 12000, in.floatDmgRandom = 9000;
       },
       {.dmg = 144}},
      {"a small shield", [](In& in) { in.dfser.Sheild = 60 * kOne; }, {.sheildReduce = 60, .dmg = 100}},
      {"a large shield", [](In& in) { in.dfser.Sheild = 500 * kOne; }, {.sheildReduce = 160}},
      {"the victim's cap", [](In& in) { in.dfser.GetDmgUpperLimit = 100 * kOne; }, {.dmg = 100}},
      {"crossed bounds",
       [](In& in) { in.dfser.GetDmgUpperLimit = 30 * kOne, in.atker.DmgFloorLimit = 50 * kOne; },
       {.dmg = 40}},
      {"an extra attack of half the attack, past the shield",
       [](In& in) {
         // The draw of 199 lies just below the ratio of 200. The shield takes the 160 of the blow,
         // and the extra 50 still counts as damage.
         in.isNomalAtk = true, in.atker.ExtraAtkRatio = 200 * kOne, in.extraAtkRandom = 199,
         in.dfser.Sheild = 500 * kOne;
       },
       {.sheildReduce = 160, .dmg = 50, .isExtraAtk = true, .extraAtkDmg = 50}},
      {"none with skills", [](In& in) { in.atker.ExtraAtkRatio = 200 * kOne; }, {.dmg = 160}},
  };
  for (const auto& one : cases) {
    In in = plainBlow();
    one.change(in);
    const DamageResult got = DamageCalculate::CalculateDamageValueForUpdate(in);
    // The comparison covers more than is printed: if these three numbers match, the difference
    // lies in a flag or in extraAtkDmg.
    EXPECT_TRUE(got == one.expected) << one.what << ": damage " << got.dmg << ", guard " << got.blockReduce
                                     << ", shield " << got.sheildReduce;
  }
}

}  // namespace

}  // namespace brelm
