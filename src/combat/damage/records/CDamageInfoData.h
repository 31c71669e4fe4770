#pragma once
#include "combat/buffs/BuffAddData.h"
#include "combat/damage/records/CHard.h"
#include "combat/damage/records/DamageKinds.h"
#include "math/VInt.h"
#include "math/VInt2.h"
#include "math/VInt3.h"
#include "records/Record.h"

namespace brelm_resource {
struct ResDamage;
}  // namespace brelm_resource

namespace brelm {

/// The values of a damage row that depend on a skill's formula value.
struct FormulaValueData {
  VInt m_damageParam0Coef, m_PABodyDamage, m_skillAngerBase;
  int m_blockBreakProportion = 0, m_nSuperArmorLevel = 0;
};

/// What every attack takes over from its damage row unchanged, in units and seconds.
struct DamageRowValues {
  VInt m_skillLevelCoef, m_threatCoef;
  /// No kind of victim staggers.
  bool m_isNoHard = false;
  /// How long the attacker's animation stops at a hit, and how long the victim waits before it reacts.
  VInt mPauseFrameTime, m_fDelayTime;
  DamageScope m_damageScopeType = DamageScope::None;
  /// Radius or width; then distance ahead, opening angle or length.
  VInt m_damageScopeParam1, m_damageScopeParam2;
  /// Moves the scope: x ahead, z to the right.
  VInt3 m_vecDamagePos;
  /// The heights, from the attacker's, at which victims are hit.
  VInt2 m_heightRange;
  /// How fast the push and the launch weaken with distance, and the range of the launch's random factor.
  VInt m_BackPowerCoef, m_VSpeedPowerCoef;
  VInt2 m_vSpeedPowerRandom;
  bool m_canRideOff = false;
  /// A victim that lands hard does not bounce.
  bool m_ignoreUpSpring = false;
};

/// A row of the damage table, converted once and shared by all attacks that name it.
class CDamageInfoData : public Object, public DamageRowValues {
 public:
  explicit CDamageInfoData(const Ptr<ResDamage>& row);

  /// False for a row whose coefficients are incomplete, which the log has told. It deals no damage.
  bool HasCoefficients() const { return m_hasCoefficients; }
  /// Both are computed once for each argument.
  const FormulaValueData& GetFormulaValueData(int formulaValue);
  VInt GetBasicDamage(int level);

  // The five terms of `FormulaValueData`, computed anew.
  VInt GetDamageParam0CoefByFormulaValue(int formulaValue) const;
  VInt GetPABodyDamageByFormulaValue(int formulaValue) const;
  VInt GetSkillAngerBaseByFormulaValue(int formulaValue) const;
  int GetBlockBreakProportionByFormulaValue(int formulaValue) const;
  int GetSuperArmorLevelByFormulaValue(int formulaValue) const;

  const Ptr<ResDamage> damage;
  CHardData m_smallHard, m_middleHard, m_largeHard, m_collapseHard, m_collapseBossFloatingHard, m_floatingHard,
      m_PVPHard, m_floatingPVP;
  List<BuffAddDataCommonData> m_buffList;

 private:
  void InitCoefficients();
  void InitHardData();
  void InitBuffList();
  void InitScope();

  bool m_hasCoefficients = false;
  /// The constant term of the damage coefficient is given, or comes from a formula.
  bool m_fromFormulaValue = false;
  VInt m_damageParam0Coef;
  int param0Coefformula1 = 0, param0Coef1 = 0;
  int param1formula = 0;
  VInt param1Coef1MulRatio;
  OrderedMap<int, VInt> m_basicDamage;
  OrderedMap<int, FormulaValueData> m_formulaValueDic;
};

}  // namespace brelm
