/*
 * Changes a damage by the rows of an adjustment group. Each class covers one part of a row:
 * IsCfgValid tells whether the row fills that part, the constructor reads it as one stack, the
 * Group methods fold in further stacks, and the DamageAdjust methods write the outcome into the
 * CDamageInfo. A class has methods only for the policies that its part supports. Values mostly
 * stay in the thousandths of the tables until they are written, so a factor of 1200 means 1.2.
 * ApplyAdjust at the end hands the group to each class in turn.
 */
#include <array>

#include "combat/damage/records/CDamageInfo.h"
#include "combat/damage/records/CHard.h"
#include "combat/skills/adjustments/BuffAdjustData.h"
#include "combat/skills/adjustments/HardAdjustData.h"
#include "combat/skills/adjustments/SkillAdjustor.h"
#include "math/geometry/MathUtil.h"
#include "schema/tables/damage.h"

namespace brelm {

namespace {

VInt byFormula(int formula, int formulaValue, int plain) {
  return ExSkillFormulaMgr::GetExSkillFormulaValue(formula, formulaValue, plain);
}

/// The share of the attack that a blow deals, and its damage to armour.
class DamageCalculateAdjustData {
 public:
  static bool IsCfgValid(const ResDamageAdjust& row) { return row.PABodyDamage != 0 || !row.param.empty(); }

  DamageCalculateAdjustData(const ResDamageAdjust& row, int formulaValue)
      : m_row(&row), m_PABody(byFormula(row.PABodyDamageformula, formulaValue, row.PABodyDamage)) {
    // Without a param the formula and the coefficient stay 0, and multiplying or replacing then
    // leaves the damage's coefficient as it is.
    if (row.param.empty()) return;
    m_formula0 = row.param[0]->formula;
    m_param0Coef = byFormula(row.param[0]->coef1formula, formulaValue, row.param[0]->coef1);
  }

  // Further stacks add the plain column to the armour damage, while the coefficient grows by the
  // formula's result, and only if the row has a plain coef1.
  void GroupAddAdjust(const DamageCalculateAdjustData& stack, int n) {
    m_PABody += n * m_row->PABodyDamage;
    if (!m_row->param.empty() && m_row->param[0]->coef1 != 0) m_param0Coef += stack.m_param0Coef * n;
  }
  void GroupMultiplyAdjust(const DamageCalculateAdjustData& stack, int n) {
    MultiplyByStacks(m_PABody, stack.m_PABody, n);
    // The product stays in thousandths: 1200 with one more stack is 1200 * 1.2 = 1440, which
    // scales a damage by 1.44.
    m_param0Coef *= StackedFactor(stack.m_param0Coef, n);
  }

  void AddDamageAdjust(CDamageInfo& damage) const {
    damage.m_PABodyDamage += m_PABody;
    // The rates are already part of m_damageCoef, so the summand needs them too. With 150 here, a
    // skill rate of 0.5 and a correction of 1, the coefficient grows by 0.075.
    if (damage.m_formulaID == kLinear)
      damage.m_damageCoef += PerMille(m_param0Coef) * damage.m_skillRate * damage.m_skillRateCorrect;
  }
  void MultiplyDamageAdjust(CDamageInfo& damage) const {
    ScaleBy(damage.m_PABodyDamage, m_PABody);
    if (damage.m_formulaID != kLinear || m_param0Coef <= VInt::zero) return;
    // The base is scaled, not the finished coefficient, so the share that comes from the skill's
    // level is not multiplied along with it. The coefficient is then computed anew from that base,
    // and whatever was added to m_damageCoef before is not carried over.
    ScaleBy(damage.m_damageParam0Coef, m_param0Coef);
    Recalculate(damage, kLinear, damage.m_damageParam0Coef);
  }
  // The direction is written even if it is 0, but the coefficient only if the row names a formula.
  void ReplaceDamageAdjust(CDamageInfo& damage) const {
    damage.m_PABodyDamage = m_PABody;
    damage.m_skillDir = static_cast<SkillDir>(m_row->skillDir);
    if (m_formula0 > 0) Recalculate(damage, m_formula0, PerMille(m_param0Coef));
  }

 private:
  static constexpr int kLinear = 1;

  // Sets the coefficient from the formula, the skill's level and the given base. The growth per
  // level comes from the damage's own table row; without one the old coefficient stays.
  static void Recalculate(CDamageInfo& damage, int formula, VInt base) {
    const Ptr<ResDamage>& row = damage.m_resDamage;
    if (!row || row->param.empty() || row->param[0]->coef.empty()) return;
    const VInt perLevel(Thousandths(row->param[0]->coef[0]));
    damage.m_damageCoef = MathUtil::CalculateByFormulaID(formula, damage.m_skillLevel, perLevel, base) *
                          (damage.m_skillRate * damage.m_skillRateCorrect);
  }

  const ResDamageAdjust* m_row;
  VInt m_PABody, m_param0Coef;
  int m_formula0 = 0;
};

class DamageScopeAdjustData {
 public:
  // One column other than 0 is enough, since a row that adds or multiplies may fill nothing but a
  // parameter. The constructor relies on this check, as it reads the scope without testing for
  // null.
  static bool IsCfgValid(const ResDamageAdjust& row) {
    const ResDamageScope* s = row.DamageScope.raw();
    return s &&
           (s->Type || s->CenterType || s->Param1 || s->Param2 || s->Param3 || s->Param4 || s->Param5 || s->Param6);
  }

  // The parameters are read through m_scope, so it has to stay declared before them: members are
  // initialised in the order of their declaration.
  DamageScopeAdjustData(const ResDamageAdjust& row, int)
      : m_scope(row.DamageScope), m_param1(m_scope->Param1), m_param2(m_scope->Param2) {}

  // Only the first two parameters stack. The types and the other four are taken from the row this
  // object was built from, and only when replacing.
  void GroupAddAdjust(const DamageScopeAdjustData& stack, int n) {
    m_param1 += stack.m_param1 * n;
    m_param2 += stack.m_param2 * n;
  }
  void GroupMultiplyAdjust(const DamageScopeAdjustData& stack, int n) {
    MultiplyByStacks(m_param1, stack.m_param1, n);
    MultiplyByStacks(m_param2, stack.m_param2, n);
  }

  void AddDamageAdjust(CDamageInfo& damage) const {
    damage.m_damageScopeParam1 += PerMille(m_param1);
    damage.m_damageScopeParam2 += SecondFor(damage);
  }
  void MultiplyDamageAdjust(CDamageInfo& damage) const {
    // A factor has no unit, so here the second parameter needs no distinction between length and
    // angle.
    ScaleBy(damage.m_damageScopeParam1, m_param1);
    ScaleBy(damage.m_damageScopeParam2, m_param2);
  }
  void ReplaceDamageAdjust(CDamageInfo& damage) const {
    // The type has to be written before SecondFor is called, which reads it from the damage. In
    // the other order the old shape would decide the unit of the new parameter.
    damage.m_damageScopeType = static_cast<DamageScope>(m_scope->Type);
    damage.m_damageCenterType = static_cast<DamageCenterType>(m_scope->CenterType);
    damage.m_damageScopeParam1 = PerMille(m_param1);
    damage.m_damageScopeParam2 = SecondFor(damage);
    damage.m_damageScopeParam3 = m_scope->Param3;
    damage.m_damageScopeParam4 = m_scope->Param4;
    damage.m_damageScopeParam5 = m_scope->Param5;
    damage.m_damageScopeParam6 = m_scope->Param6;
  }

 private:
  /// A length comes in thousandths, an angle in degrees.
  VInt SecondFor(const CDamageInfo& damage) const {
    const bool isLength =
        damage.m_damageScopeType == DamageScope::Circle || damage.m_damageScopeType == DamageScope::Rectangle;
    // For a circle or a rectangle 3000 becomes 3, while for the other shapes 90 stays 90.
    return isLength ? PerMille(m_param2) : m_param2;
  }

  Ptr<ResDamageScope> m_scope;
  VInt m_param1, m_param2;
};

struct DamageTriggerAdjustData {
  static bool IsCfgValid(const ResDamageAdjust& row) { return !row.trigger.empty(); }
  DamageTriggerAdjustData(const ResDamageAdjust& row, int) : m_triggerList(row.trigger) {}
  void GroupExtendAdjust(const DamageTriggerAdjustData& stack) { AppendAll(m_triggerList, stack.m_triggerList); }

  void ReplaceDamageAdjust(CDamageInfo& damage) const {
    damage.m_triggers.clear();
    ExtendDamageAdjust(damage);
  }
  void ExtendDamageAdjust(CDamageInfo& damage) const {
    // Each trigger takes the current count as its number, so numbering goes on from those present.
    // With two in the list the next ones get 2 and 3; after a replacement it starts at 0.
    for (const Ptr<ResDamageTrigger>& row : m_triggerList)
      damage.m_triggers.add(
          {damage.m_triggers.count(), row->Type, row->strParam.str(), row->intParam, row->Target.str()});
  }

  List<Ptr<ResDamageTrigger>> m_triggerList;
};

// Sets or raises the level of super armour in whole steps. Rounding comes before stacking: a
// formula result of 2.5 becomes 2, and three stacks make 6, not 7 or 8.
struct DamageSurperArmorAdjustData {
  static bool IsCfgValid(const ResDamageAdjust& row) { return row.DamageSuperArmorLevel != 0; }
  DamageSurperArmorAdjustData(const ResDamageAdjust& row, int formulaValue)
      : m_superArmorLv(
            RoundedValue(byFormula(row.DamageSuperArmorLevelformula, formulaValue, row.DamageSuperArmorLevel))) {}
  void GroupAddAdjust(const DamageSurperArmorAdjustData& stack, int n) { m_superArmorLv += n * stack.m_superArmorLv; }

  void AddDamageAdjust(CDamageInfo& damage) const { damage.m_nSuperArmorLevel += m_superArmorLv; }
  void ReplaceDamageAdjust(CDamageInfo& damage) const { damage.m_nSuperArmorLevel = m_superArmorLv; }

  int m_superArmorLv;
};

/// Rage, wear of a guard, and threat. A row without rage changes none of them.
struct DamageSkillAngerAdjustData {
  static bool IsCfgValid(const ResDamageAdjust& row) {
    return row.SkillAngerBaseformula != 0 || row.SkillAngerBase != 0;
  }

  DamageSkillAngerAdjustData(const ResDamageAdjust& row, int formulaValue)
      : m_skillAngerBase(byFormula(row.SkillAngerBaseformula, formulaValue, row.SkillAngerBase)),
        m_threatCoef(row.threatCoef),
        m_blockBreakProportion(
            RoundedValue(byFormula(row.blockBreakProportionformula, formulaValue, row.blockBreakProportion))) {}

  // All three values grow, though the rage alone decides whether the row counts.
  void GroupAddAdjust(const DamageSkillAngerAdjustData& stack, int n) {
    m_skillAngerBase += stack.m_skillAngerBase * n;
    m_threatCoef += stack.m_threatCoef * n;
    m_blockBreakProportion += stack.m_blockBreakProportion * n;
  }
  void GroupMultiplyAdjust(const DamageSkillAngerAdjustData& stack, int n) {
    MultiplyByStacks(m_skillAngerBase, stack.m_skillAngerBase, n);
    MultiplyByStacks(m_threatCoef, stack.m_threatCoef, n);
    // This is a whole number and so does not go through MultiplyByStacks. Factors of 0 and below
    // are skipped here too, but a value of 0 stays 0 instead of taking the factor. 1500 with one
    // more stack gives 2250.
    if (stack.m_blockBreakProportion > 0)
      m_blockBreakProportion =
          truncateTo<int>(static_cast<float>(m_blockBreakProportion) * StackedFactor(stack.m_blockBreakProportion, n));
  }

  void AddDamageAdjust(CDamageInfo& damage) const {
    // Rage and wear are added in their plain units and only the threat is in thousandths. When
    // multiplying, all three are factors in thousandths.
    damage.m_skillAngerBase += m_skillAngerBase;
    damage.m_threatCoef += PerMille(m_threatCoef);
    damage.m_blockBreakProportion += m_blockBreakProportion;
  }
  void MultiplyDamageAdjust(CDamageInfo& damage) const {
    ScaleBy(damage.m_skillAngerBase, m_skillAngerBase);
    ScaleBy(damage.m_threatCoef, m_threatCoef);
    if (m_blockBreakProportion <= 0) return;
    // The product is formed in 64 bits, since two values of 50000 already exceed an int. The
    // fraction is cut off at the end: 100 with a factor of 1255 gives 125.
    const auto product = static_cast<float>(int64_t{damage.m_blockBreakProportion} * m_blockBreakProportion);
    damage.m_blockBreakProportion = truncateTo<int>(product * Constants::VALUE_RATIO);
  }
  void ReplaceDamageAdjust(CDamageInfo& damage) const {
    damage.m_skillAngerBase = m_skillAngerBase;
    damage.m_threatCoef = PerMille(m_threatCoef);
    damage.m_blockBreakProportion = m_blockBreakProportion;
  }

  VInt m_skillAngerBase, m_threatCoef;
  int m_blockBreakProportion;
};

/// The eight staggers. A row without one for small victims changes none of them.
class DamageHardAdjustData {
 public:
  static bool IsCfgValid(const ResDamageAdjust& row) { return row.small && row.small->HardType != 0; }

  DamageHardAdjustData(const ResDamageAdjust& row, int) {
    // Shapes other than the small one may be null in the row; Init turns those into zeros.
    for (size_t i = 0; i < m_shapes.size(); ++i) m_shapes[i].Init(row.*kShapes[i].first);
  }

  void GroupAddAdjust(const DamageHardAdjustData& stack, int n) {
    for (size_t i = 0; i < m_shapes.size(); ++i) m_shapes[i].GroupAddAdjust(stack.m_shapes[i], n);
  }
  void GroupMultiplyAdjust(const DamageHardAdjustData& stack, int n) {
    for (size_t i = 0; i < m_shapes.size(); ++i) m_shapes[i].GroupMultiplyAdjust(stack.m_shapes[i], n);
  }

  void AddDamageAdjust(CDamageInfo& damage) const { Write(damage, &CHard::AddDamageAdjust); }
  void MultiplyDamageAdjust(CDamageInfo& damage) const { Write(damage, &CHard::MultiplyDamageAdjust); }
  void ReplaceDamageAdjust(CDamageInfo& damage) const { Write(damage, &CHard::ReplaceDamageAdjust); }

 private:
  // Pairs each column of the row with the stagger of the damage that it changes. The index here is
  // also the index in m_shapes, so a new shape needs only a new pair. The table must stay declared
  // above m_shapes, whose size is taken from it.
  static constexpr std::pair<Ptr<ResHardRelatedShape> ResDamageAdjust::*, Ptr<CHard> CDamageInfo::*> kShapes[] = {
      {&ResDamageAdjust::small, &CDamageInfo::m_smallHard},
      {&ResDamageAdjust::middle, &CDamageInfo::m_middleHard},
      {&ResDamageAdjust::large, &CDamageInfo::m_largeHard},
      {&ResDamageAdjust::collapse, &CDamageInfo::m_collapseHard},
      {&ResDamageAdjust::collapseBossFloating, &CDamageInfo::m_collapseBossFloatingHard},
      {&ResDamageAdjust::floating, &CDamageInfo::m_floatingHard},
      {&ResDamageAdjust::PVP, &CDamageInfo::m_PVPHard},
      {&ResDamageAdjust::floatingPVP, &CDamageInfo::m_floatingPVP}};

  void Write(CDamageInfo& damage, void (CHard::*write)(const HardAdjustData&)) const {
    // All eight staggers of the damage must exist by now, since each pointer is followed without a
    // test.
    for (size_t i = 0; i < m_shapes.size(); ++i) (*(damage.*kShapes[i].second).*write)(m_shapes[i]);
  }

  std::array<HardAdjustData, std::size(kShapes)> m_shapes;
};

// Gives the damage another pull towards a point. It can only replace: there is nothing here to
// stack, add or multiply, and a type of 0 leaves the damage's own pull.
struct DamageAdsorbentAdjustData {
  static bool IsCfgValid(const ResDamageAdjust& row) { return row.Adsorbent && row.Adsorbent->Type != 0; }
  DamageAdsorbentAdjustData(const ResDamageAdjust& row, int) : m_pull(row.Adsorbent) {}

  void ReplaceDamageAdjust(CDamageInfo& damage) const {
    damage.m_adsorbType = static_cast<DamageAdsorbType>(m_pull->Type);
    damage.m_rotateAngles = m_pull->Rotate;
    damage.m_adsorbPosDistance = m_pull->Distance;
    damage.m_adsorbUpdatePos = static_cast<DamageAdsorbUpdateType>(m_pull->PointUpdate);
  }

  Ptr<DamageAdsorbent> m_pull;
};

}  // namespace

// The classes write to different fields of the damage, and none reads a field that another one
// sets, so a new part can be put anywhere in this list as long as that holds.
void ApplyAdjust(const SkillAdjustGroup<ResDamageAdjust>& group, CDamageInfo& damage) {
  group.Apply<DamageBuffAdjustData>(damage);
  group.Apply<DamageCalculateAdjustData>(damage);
  group.Apply<DamageScopeAdjustData>(damage);
  group.Apply<DamageTriggerAdjustData>(damage);
  group.Apply<DamageSurperArmorAdjustData>(damage);
  group.Apply<DamageSkillAngerAdjustData>(damage);
  group.Apply<DamageHardAdjustData>(damage);
  group.Apply<DamageAdsorbentAdjustData>(damage);
}

}  // namespace brelm
