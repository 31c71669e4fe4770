/*
 * Converts a damage row into values that attacks can copy. The constructor settles everything that
 * follows from the row alone: coefficients, staggers, buffs and scope. Figures that also need a
 * skill level or a formula value are computed when first asked for and kept in two maps, which is
 * why those two getters are not const. CDamageInfo reads both groups when it is built.
 */
#include "combat/damage/records/CDamageInfoData.h"

#include "combat/buffs/BuffAddData.h"
#include "combat/damage/records/CHard.h"
#include "combat/damage/records/DamageKinds.h"
#include "combat/damage/records/TableLists.h"
#include "combat/damage/records/Thousandths.h"
#include "combat/skills/ExSkillFormulaMgr.h"
#include "core/settings/Constants.h"
#include "math/VInt.h"
#include "math/VInt2.h"
#include "math/geometry/MathUtil.h"
#include "schema/tables/damage.h"

namespace brelm {

CDamageInfoData::CDamageInfoData(const Ptr<ResDamage>& row) : damage(row) {
  InitCoefficients();
  InitHardData();
  InitBuffList();
  InitScope();
  m_threatCoef = VInt(row->threatCoef) * Constants::VALUE_RATIO;
  mPauseFrameTime = FromThousandthsAsFloat(row->pausetime);
  m_fDelayTime = FromThousandthsAsFloat(row->Delaytime);
  m_BackPowerCoef = FromThousandthsAsFloat(row->BackReduction);
  m_VSpeedPowerCoef = FromThousandthsAsFloat(row->VSpeedReduction);
  const List<int> range = NumbersOf(row->VSpeedReductionRandom);
  // Two numbers such as 800 and 1200 give a factor from 0.8 to 1.2. With fewer, the range is one
  // to one and the launch does not vary.
  m_vSpeedPowerRandom = range.count() >= 2 ? VInt2(FromThousandths(range[0]), FromThousandths(range[1])) : VInt2::one;
  m_canRideOff = row->bitRideOff == 1;
  m_ignoreUpSpring = row->UpSpringSwitch == 1;
}

void CDamageInfoData::InitCoefficients() {
  const auto& param = damage->param;
  // The counts are tested from left to right, so no entry is indexed before it is known to exist.
  // HasCoefficients passes the result on to CDamageInfo, which then leaves param alone.
  m_hasCoefficients = param.count() >= 2 && param[0]->coef.count() >= 2 && param[1]->coef.count() >= 2;
  if (!m_hasCoefficients) {
    Log::error(concat("Damage ", damage->ID, " deals none: it needs two entries of param with two coef each"));
    return;
  }
  // A second coefformula entry makes the constant term depend on the formula value. Only its raw
  // inputs are kept then, and GetDamageParam0CoefByFormulaValue does the work; otherwise the
  // finished term is stored here.
  m_fromFormulaValue = param[0]->coefformula.count() > 1;
  if (m_fromFormulaValue) {
    param0Coefformula1 = param[0]->coefformula[1];
    param0Coef1 = param[0]->coef[1];
  } else {
    m_damageParam0Coef = VInt(param[0]->coef[1]) * Constants::VALUE_RATIO;
  }
  // The second entry of param feeds GetBasicDamage, the first one the damage coefficient.
  param1formula = param[1]->formula;
  m_skillLevelCoef = FromThousandthsAsFloat(param[1]->coef[0]);
  param1Coef1MulRatio = FromThousandthsAsFloat(param[1]->coef[1]);
}

void CDamageInfoData::InitHardData() {
  // Starts as true and is cleared by the first shape whose type is not HT_None, so it has to be
  // set before the conversions. A missing shape counts as no stagger.
  m_isNoHard = true;
  const auto convert = [this](const Ptr<ResHardRelatedShape>& shape) {
    const CHardData hard(shape);
    if (hard.m_hardType != HitType::HT_None) m_isNoHard = false;
    return hard;
  };
  m_smallHard = convert(damage->small);
  m_middleHard = convert(damage->middle);
  m_largeHard = convert(damage->large);
  m_collapseHard = convert(damage->collapse);
  m_collapseBossFloatingHard = convert(damage->collapseBossFloating);
  m_floatingHard = convert(damage->floating);
  m_PVPHard = convert(damage->PVP);
  m_floatingPVP = convert(damage->floatingPVP);
}

void CDamageInfoData::InitBuffList() {
  m_buffList = BuffAddData::FromRows(damage->Buff);
  // Overrides whatever FromRows has set, for each buff that a blow gives.
  for (BuffAddData& buff : m_buffList) buff.m_bindSkill = false;
}

void CDamageInfoData::InitScope() {
  m_damageScopeType = static_cast<DamageScope>(damage->DamageScopeType);
  m_damageScopeParam1 = FromThousandthsAsFloat(damage->DamageScopeParam1);
  // Only these two scopes have a length here, given in thousandths. For others the number is taken
  // as it is: 2000 becomes 2 for a rectangle, while 90 stays 90 for a sector's angle.
  const bool isLength = m_damageScopeType == DamageScope::Circle || m_damageScopeType == DamageScope::Rectangle;
  m_damageScopeParam2 = isLength ? FromThousandthsAsFloat(damage->DamageScopeParam2) : VInt(damage->DamageScopeParam2);

  const List<int32_t>& band = damage->DamageYRange;
  // Two zeros mean no limit, just like a list that is too short; the range then spans practically
  // all heights. A band of -500 and 2000 becomes -0.5 to 2.
  const bool isBounded = band.count() >= 2 && (band[0] != 0 || band[1] != 0);
  m_heightRange = isBounded ? VInt2(FromThousandths(band[0]), FromThousandths(band[1]))
                            : VInt2(VInt::Raw(INT64_MIN), VInt::MaxValue);
  // The two numbers are x and z, and the height stays zero. With fewer, the scope is not moved.
  if (const List<int> offset = NumbersOf(damage->DamageDeflection); offset.count() >= 2)
    m_vecDamagePos = {FromThousandthsAsFloat(offset[0]), VInt::zero, FromThousandthsAsFloat(offset[1])};
}

const FormulaValueData& CDamageInfoData::GetFormulaValueData(int formulaValue) {
  if (const FormulaValueData* known = m_formulaValueDic.get(formulaValue)) return *known;
  const FormulaValueData values{.m_damageParam0Coef = GetDamageParam0CoefByFormulaValue(formulaValue),
                                .m_PABodyDamage = GetPABodyDamageByFormulaValue(formulaValue),
                                .m_skillAngerBase = GetSkillAngerBaseByFormulaValue(formulaValue),
                                .m_blockBreakProportion = GetBlockBreakProportionByFormulaValue(formulaValue),
                                .m_nSuperArmorLevel = GetSuperArmorLevelByFormulaValue(formulaValue)};
  // The assignment yields the entry in the map, so the returned reference does not point to the
  // local values.
  return m_formulaValueDic[formulaValue] = values;
}

VInt CDamageInfoData::GetDamageParam0CoefByFormulaValue(int formulaValue) const {
  if (!m_fromFormulaValue) return m_damageParam0Coef;
  // The formula works on the raw coefficient, so the ratio is applied to its result, as
  // InitCoefficients does for the fixed term. The four getters below apply no ratio.
  return ExSkillFormulaMgr::GetExSkillFormulaValue(param0Coefformula1, formulaValue, VInt(param0Coef1)) *
         Constants::VALUE_RATIO;
}

VInt CDamageInfoData::GetPABodyDamageByFormulaValue(int formulaValue) const {
  return ExSkillFormulaMgr::GetExSkillFormulaValue(damage->PABodyDamageformula, formulaValue,
                                                   VInt(damage->PABodyDamage));
}

VInt CDamageInfoData::GetSkillAngerBaseByFormulaValue(int formulaValue) const {
  return ExSkillFormulaMgr::GetExSkillFormulaValue(damage->SkillAngerBaseformula, formulaValue,
                                                   VInt(damage->SkillAngerBase));
}

int CDamageInfoData::GetBlockBreakProportionByFormulaValue(int formulaValue) const {
  return ExSkillFormulaMgr::GetExSkillFormulaValue(damage->blockBreakProportionformula, formulaValue,
                                                   VInt(damage->blockBreakProportion))
      .scalari();
}

int CDamageInfoData::GetSuperArmorLevelByFormulaValue(int formulaValue) const {
  return ExSkillFormulaMgr::GetExSkillFormulaValue(damage->DamageSuperArmorLevelformula, formulaValue,
                                                   VInt(damage->DamageSuperArmorLevel))
      .scalari();
}

VInt CDamageInfoData::GetBasicDamage(int level) {
  // The level alone is enough as a key, because the formula and both coefficients are fixed for
  // the row.
  if (const VInt* known = m_basicDamage.get(level)) return *known;
  return m_basicDamage[level] =
             MathUtil::CalculateByFormulaID(param1formula, VInt(level), m_skillLevelCoef, param1Coef1MulRatio);
}

}  // namespace brelm
