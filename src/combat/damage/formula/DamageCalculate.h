#pragma once
#include <optional>

#include "math/VInt.h"

namespace brelm {

class ActorAttributeComponent;
class HurtInfo;
class MonsterData;
class SceneActor;

/// Everything that the damage of one blow depends on. Values without a unit are raw: 10000 is 1.
struct DamageInputs {
  bool isBlock = false, isNomalAtk = false;
  /// 0 to 999.
  int32_t critRandom = 0, extraAtkRandom = 0;
  int64_t floatDmgRandom = 0;
  int64_t skillDmgCoef = 0, skillDmgBase = 0, skillBlockReduce = 0;
  int64_t dmgCorrectRatio = VIntConst::Precision;

  /// What the constants table says.
  struct Rules {
    int64_t defenseCalcCoef = 0, critRatioCalcCoef = 0;
    /// The bounds of the chance of an extra attack in thousandths, and the divisors of its two attributes.
    int32_t extraAtkFloorLimit = 0, extraAtkUpperLimit = 0, extraAtkExchange = 0, extraAtkDmgExchange = 0;
  } rules{};

  struct Attacker {
    int64_t PenetrationBase = 0, CritBase = 0, CritDmgBase = 0;
    int64_t Attack = 0, FixedDmg = 0, DmgUpperLimit = 0, DmgFloorLimit = 0;
    int64_t BlockIngore = 0, BlockReduceAdd = 0;
    int64_t Penetration = 0, PenetrationRatio = 0;
    int64_t Crit = 0, CritRatio = 0, CritRatioUpperLimit = 0, CritRatioFloorLimit = 0;
    int64_t CritDmg = 0, CritDmgRatio = 0, CritDmgUpperLimit = 0, CritDmgFloorLimit = 0;
    int64_t FloatDmgUpperLimit = 0, FloatDmgFloorLimit = 0;
    int64_t ExtraAtk = 0, ExtraAtkRatio = 0, ExtraAtkDmg = 0;
  } atker{};

  struct Defender {
    int64_t DefenseBase = 0, CritResistBase = 0, CritDmgResistBase = 0;
    int64_t Block = 0, BlockReduceResist = 0, Sheild = 0;
    int64_t FixedDmgReduce = 0, GetDmgUpperLimit = 0, GetDmgFloorLimit = 0;
    int64_t Defense = 0, DefenseRatio = 0, DefenseRatioUpperLimit = 0, DefenseRatioFloorLimit = 0;
    int64_t CritResist = 0, CritRatioResist = 0, CritDmgResist = 0, CritDmgRatioResist = 0;
  } dfser{};
};

/// In whole units.
struct DamageResult {
  bool isCrit = false, isBlockSuc = false;
  /// What the guard gauge and the shields lose.
  int64_t blockReduce = 0;
  int32_t sheildReduce = 0;
  /// With the extra attack.
  int64_t dmg = 0;
  bool isExtraAtk = false;
  int64_t extraAtkDmg = 0;

  friend bool operator==(const DamageResult&, const DamageResult&) = default;
};

/// The damage formula. All players of a lockstep battle must get the same number, and its float steps are part of the
/// rules: single precision, one operation at a time, from left to right.
class DamageCalculate {
 public:
  /// The damage of the hurt to that victim; it draws three numbers and changes nothing. None, and no draw, when one of
  /// the two is missing, the victim is dead, or the blow has no formula and is not guarded.
  static std::optional<DamageResult> CalculateDamageForUpdate(const HurtInfo& hurt, SceneActor* defender);
  /// The arithmetic alone.
  static DamageResult CalculateDamageValueForUpdate(const DamageInputs& in);
  /// What the conditional attributes of the two make of the damage; 1 changes nothing.
  static VInt GetDamageCorrectInfo(const HurtInfo& hurt, ActorAttributeComponent& attacker,
                                   ActorAttributeComponent& defender);
  /// What the victim's defence leaves of a known damage.
  static int64_t CalculateDefenseDamage(const MonsterData& atkerData, SceneActor& attacked, int64_t damageValue);
  /// Reads the constants, so that the first blow need not.
  static void PreWarm();

  // ---- Bounded ratios; crossed bounds give their middle
  /// The mean of the bounds, weighted by value and resistance, moved by the flat terms. `coef` weighs the resistance or
  /// the value.
  static int64_t RatioCalculateFunction(int64_t upper, int64_t floor, int64_t value, int64_t resistValue, int64_t add,
                                        int64_t resist, int64_t coef, bool isResistCoef);
  /// What the value has above the resistance, in parts of the divisor, moved by the flat terms.
  static int64_t RatioCalculateFunction1(int64_t divisor, int64_t upper, int64_t floor, int64_t value,
                                         int64_t resistValue, int64_t add, int64_t resist);
  /// The chance of an extra attack in thousandths, and its share of the attack, raw.
  static int64_t ExtraAtkRatioCalculateFunction(int64_t floor, int64_t upper, int64_t exchange, int64_t value,
                                                int64_t add);
  static int64_t ExtraAtkRatioCalculateFunction1(int64_t value, int64_t divisor, int64_t add);

  /// Halves away from zero.
  static int64_t RoundToLong(float value);
  static int32_t RoundToInt(float value);

 private:
  static int64_t AfterDefense(const DamageInputs& in, int64_t base);
};

}  // namespace brelm
