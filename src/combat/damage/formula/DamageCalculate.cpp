/*
 * Gathers from two actors what the damage arithmetic needs and hands it over as plain numbers.
 * CalculateDamageForUpdate picks whose attributes count, turns away blows that cannot hurt, tests
 * the guard, reads both creatures with their level rows, works out the correction and draws the
 * random numbers last. The constants sit in one FormulaSettings shared through processState. In
 * lockstep the checks and the draws must run in the same order for all players, or their random
 * numbers drift apart.
 */
#include "combat/damage/formula/DamageCalculate.h"

#include <algorithm>
#include <array>
#include <optional>

#include "actors/SceneActor.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/data/CreatureData.h"
#include "actors/data/MonsterData.h"
#include "actors/data/MonsterTypeEnum.h"
#include "actors/states/ActorStateType.h"
#include "actors/states/BlockState.h"
#include "combat/damage/Fighter.h"
#include "combat/damage/formula/ConditionalAttributeData.h"
#include "combat/damage/formula/ConditionalAttributeHelper.h"
#include "combat/damage/records/CDamageInfo.h"
#include "combat/damage/records/CHard.h"
#include "combat/damage/records/DamageKinds.h"
#include "combat/damage/records/HurtInfo.h"
#include "combat/damage/records/SkillNumber.h"
#include "combat/damage/records/Thousandths.h"
#include "combat/damage/state/ActorPABodyComponent.h"
#include "core/settings/ConstantsData.h"
#include "core/time/LockStep.h"
#include "math/VInt.h"
#include "math/geometry/MathUtil.h"
#include "math/random/RandomMgr.h"
#include "schema/enums/CreatureAttributeType.h"
#include "schema/tables/attributes.h"
#include "tables/TableHelper.h"

namespace brelm {
namespace {

using Attribute = CreatureAttributeType;

/// The attributes of the extra attack have taken the places of three of the elements.
constexpr Attribute kExtraAtkDmg{59}, kExtraAtk{64}, kExtraAtkRatio{66};

// The rates are kept as raw numbers, while the four values of the extra attack stay the plain
// integers of the table.
struct FormulaSettings {
  const DamageInputs::Rules rules{.defenseCalcCoef = ConstantsData::GetThousandthsVInt(70001).i,
                                  .critRatioCalcCoef = ConstantsData::GetThousandthsVInt(70002).i,
                                  .extraAtkFloorLimit = ConstantsData::GetIntValue(2311504),
                                  .extraAtkUpperLimit = ConstantsData::GetIntValue(2311503),
                                  .extraAtkExchange = ConstantsData::GetIntValue(2311505),
                                  .extraAtkDmgExchange = ConstantsData::GetIntValue(2311506)};
  const int ms_pvpDmgCorrectIndex = ConstantsData::GetIntValue(70003);
  // Both limits are kept as a distance from 1, because GetDamageCorrectInfo adds the 1 back to the
  // slot: a limit of 0.8 is held as -0.2.
  const VInt ms_pvpDmgFloorLimit = ConstantsData::GetThousandthsVInt(70004) - VInt::One;
  const VInt ms_pvpDmgUpperLimit = ConstantsData::GetThousandthsVInt(70005) - VInt::One;
};

/// Throws KeyMissing: no level may lack its row.
const ResLevelFunction& levelRow(Ptr<ResLevelFunction> (*getter)(int), const CreatureData& creature) {
  // Levels below 1 share the row of level 1, while the message names the level as it was found.
  const Ptr<ResLevelFunction> row = getter(std::max(creature.m_level, 1));
  if (!row) throw KeyMissing(concat("ResLevelFunctionList has no row for level ", creature.m_level));
  return *row;
}

DamageInputs::Attacker readAttacker(const CreatureData& creature) {
  const auto raw = [&](Attribute type) { return creature.GetTotal(type).i; };
  const ResLevelFunction& level = levelRow(&TableHelper::GetAttackResLevelFunction, creature);
  // The bases of the level row pass through VInt to get the same raw scale as the attributes,
  // since the formula adds the two: a base of 50 becomes 500000.
  return {.PenetrationBase = VInt(level.penBase).i,
          .CritBase = VInt(level.critBase).i,
          .CritDmgBase = VInt(level.critAddBase).i,
          .Attack = raw(Attribute::PhysicalAttack),
          .FixedDmg = raw(Attribute::FixedDmg),
          .DmgUpperLimit = raw(Attribute::DmgUppperLimit),
          .DmgFloorLimit = raw(Attribute::DmgFloorLimit),
          .BlockIngore = raw(Attribute::BlockIgnoreRatio),
          .BlockReduceAdd = raw(Attribute::BlockValueReduceAdd),
          .Penetration = raw(Attribute::Penetration),
          .PenetrationRatio = raw(Attribute::PenetrationRatio),
          .Crit = raw(Attribute::Crit),
          .CritRatio = raw(Attribute::CritRatio),
          .CritRatioUpperLimit = raw(Attribute::CritRatioUpperLimit),
          .CritRatioFloorLimit = raw(Attribute::CritRatioFloorLimit),
          .CritDmg = raw(Attribute::CritDmg),
          .CritDmgRatio = raw(Attribute::CritDmgRatio),
          .CritDmgUpperLimit = raw(Attribute::CritDmgUpperLimit),
          .CritDmgFloorLimit = raw(Attribute::CritDmgFloorLimit),
          .FloatDmgUpperLimit = raw(Attribute::FloatDmgUpperLimit),
          .FloatDmgFloorLimit = raw(Attribute::FloatDmgFloorLimit),
          .ExtraAtk = raw(kExtraAtk),
          .ExtraAtkRatio = raw(kExtraAtkRatio),
          .ExtraAtkDmg = raw(kExtraAtkDmg)};
}

// Takes its level row through another getter than readAttacker, so the two sides of a blow can
// have different bases at the same level. The damage limits read here are those of the receiver;
// the formula joins them with the attacker's and keeps the narrower range.
DamageInputs::Defender readDefender(const CreatureData& creature) {
  const auto raw = [&](Attribute type) { return creature.GetTotal(type).i; };
  const ResLevelFunction& level = levelRow(&TableHelper::GetResLevelFunction, creature);
  return {.DefenseBase = VInt(level.defBase).i,
          .CritResistBase = VInt(level.rescritBase).i,
          .CritDmgResistBase = VInt(level.critResBase).i,
          .Block = raw(Attribute::BlockValue),
          .BlockReduceResist = raw(Attribute::BlockValueReduceResist),
          .Sheild = raw(Attribute::ShieldValue),
          .FixedDmgReduce = raw(Attribute::FixedDmgResist),
          .GetDmgUpperLimit = raw(Attribute::GetDmgUpperLimit),
          .GetDmgFloorLimit = raw(Attribute::GetDmgFloorLimit),
          .Defense = raw(Attribute::Defense),
          .DefenseRatio = raw(Attribute::DefenseRatio),
          .DefenseRatioUpperLimit = raw(Attribute::DefenceRatioUpperLimit),
          .DefenseRatioFloorLimit = raw(Attribute::DefenceRatioFloorLimit),
          .CritResist = raw(Attribute::CritResist),
          .CritRatioResist = raw(Attribute::CritResistRatio),
          .CritDmgResist = raw(Attribute::CritDmgResist),
          .CritDmgRatioResist = raw(Attribute::CritDmgRatioResist)};
}

// Picks the hard that applies to this victim. In lockstep it is the PVP one whatever the shape;
// elsewhere middle and large victims use the PVP one, small ones and player models the small one.
// Another shape outside lockstep counts as no catch.
bool isCatchFor(const CDamageInfo& record, CreatuerShape shape) {
  if (LockStep::IsOn() || shape == CreatuerShape::Middle || shape == CreatuerShape::Large)
    return record.m_PVPHard->m_hardType() == HitType::SP_Catch;
  return (shape == CreatuerShape::Small || shape == CreatuerShape::PlayerModel) &&
         record.m_smallHard->m_hardType() == HitType::SP_Catch;
}

bool meetsGuard(const HurtInfo& hurt, SceneActor& defender) {
  // The state is tested first because the cast below relies on it: the active state is taken for a
  // BlockState without a further check.
  if (!Fighter::IsInState(&defender, ActorStateType::Block) ||
      !static_cast<BlockState*>(defender.ActiveState())->CanBlock())
    return false;
  // A catch goes through a guard, so it ends the test before the direction matters. The shape is
  // read from the attribute component, which the caller has already found to be there.
  if (isCatchFor(*hurt.m_damageInfo(), defender.attributeComponent->shape())) return false;
  // A victim without this component has no say here and goes on to the sector test.
  if (defender.PABodyComponent && !defender.PABodyComponent->CheckCanBlock(hurt)) return false;
  return MathUtil::IsPositionInSector(hurt.m_attackPos, defender.GetLogicPosition(), defender.GetLogicForward(),
                                      defender.attributeComponent->m_blockRangeCosinValue, VInt::negativeOne);
}

VInt pvpCorrection(const CreatureData& attacker, const CreatureData& defender) {
  const FormulaSettings& settings = processState<FormulaSettings>();
  // Attributes are counted in thousandths: 1200 against 1000 leaves 0.2, which makes a factor of
  // 1.2 when nothing else shares the slot. A stronger defender gives a negative lead, held at the
  // lower limit.
  const VInt lead =
      (attacker.GetTotal(Attribute::PVPAttackDamageCorrect) - defender.GetTotal(Attribute::PVPDefenseDamageCorrect)) /
      1000;
  return lead > settings.ms_pvpDmgUpperLimit ? settings.ms_pvpDmgUpperLimit
                                             : VInt::Max(lead, settings.ms_pvpDmgFloorLimit);
}

}  // namespace

std::optional<DamageResult> DamageCalculate::CalculateDamageForUpdate(const HurtInfo& hurt, SceneActor* defender) {
  // The replacement lends its attributes, level and conditional items for the whole calculation;
  // the real attacker counts only when there is none.
  SceneActor* const attacker = hurt.m_attribReplaceActor ? hurt.m_attribReplaceActor : hurt.m_attacker;
  if (!attacker || !defender || !attacker->GetMonsterData() || !defender->GetMonsterData()) return std::nullopt;
  // The later steps use both components and both data without asking again, so these checks have
  // to stay ahead of them.
  if (!attacker->attributeComponent || !defender->attributeComponent || defender->CurrentHP() <= VInt::zero)
    return std::nullopt;
  const CDamageInfo& record = *hurt.m_damageInfo();
  // A blow without damage still wears a guard down.
  const bool isBlock = meetsGuard(hurt, *defender);
  if (record.m_formulaID == 0 && !isBlock) return std::nullopt;

  // The random numbers stay at zero here, because the range of the first one comes from the
  // attacker read in this same step.
  DamageInputs in{
      .isBlock = isBlock,
      .isNomalAtk = SkillNumber::IsNormal(hurt.m_skillNumber()),
      .skillDmgCoef = record.m_damageCoef.i,
      .skillDmgBase = record.m_basicDamage.i,
      .skillBlockReduce = VInt(record.m_blockBreakProportion).i,
      .dmgCorrectRatio = GetDamageCorrectInfo(hurt, *attacker->attributeComponent, *defender->attributeComponent).i,
      .rules = processState<FormulaSettings>().rules,
      .atker = readAttacker(*attacker->GetMonsterData()),
      .dfser = readDefender(*defender->GetMonsterData())};
  // All three are drawn whether they are needed or not.
  RandomMgr& random = *RandomMgr::Instance();
  // The order of the three draws is part of the result: swapped, each roll would get another's
  // number. The raw bounds are narrowed to 32 bits and must fit, which allows up to about 214748
  // in whole units.
  in.floatDmgRandom = random.GetRandom(static_cast<int32_t>(in.atker.FloatDmgFloorLimit),
                                       static_cast<int32_t>(in.atker.FloatDmgUpperLimit), true);
  in.critRandom = random.GetRandom(0, 1000, true);
  in.extraAtkRandom = random.GetRandom(0, 1000, true);
  return CalculateDamageValueForUpdate(in);
}

VInt DamageCalculate::GetDamageCorrectInfo(const HurtInfo& hurt, ActorAttributeComponent& attacker,
                                           ActorAttributeComponent& defender) {
  // Items of one slot add up, and the slots multiply each other. With 0.1 and 0.2 in one slot and
  // 0.5 in another, the ratio is 1.3 * 1.5 = 1.95. Without items each factor is 1.
  std::array<VInt, ConditionalAttributeData::kSlots> slots;
  const ConditionalAttributeHelper::Hit hit{hurt, attacker, defender};
  const auto addItems = [&](const ActorAttributeComponent& side, bool isAttacker) {
    for (const ConditionalAttributeItem& item : side.m_conditionalAttribs->ItemList()) {
      // An item counts only while its bearer plays the part it was made for, so an attacker's
      // defensive items are passed over. That is asked first, which spares them the reading of the
      // condition.
      if (item.m_atkerAttrib == isAttacker &&
          ConditionalAttributeHelper::CheckConditionValue(
              item, ConditionalAttributeHelper::GetConditionValue(item.m_type, hit)))
        slots[item.m_correctIdx] += item.m_value;
    }
  };
  addItems(attacker, true);
  addItems(defender, false);
  // The correction between players joins whatever the conditional items put into the same slot, so
  // it adds to them instead of multiplying. The index comes from the constants table; at throws
  // when it lies outside the slots.
  if (LockStep::IsOn())
    slots.at(processState<FormulaSettings>().ms_pvpDmgCorrectIndex) +=
        pvpCorrection(*attacker.creatureData, *defender.creatureData);

  VInt ratio = VInt::One;
  // A slot at -1 brings the whole ratio to zero, whatever the others hold.
  for (const VInt slot : slots) ratio *= VInt::One + slot;
  return ratio;
}

// The result has the unit of the given damage, as defence is a mere factor on it. The inputs left
// out keep their defaults, since AfterDefense reads just the rules and the two sides. The victim
// must have monster data, and both levels a row.
int64_t DamageCalculate::CalculateDefenseDamage(const MonsterData& atkerData, SceneActor& attacked,
                                                int64_t damageValue) {
  return AfterDefense({.rules = processState<FormulaSettings>().rules,
                       .atker = readAttacker(atkerData),
                       .dfser = readDefender(*attacked.GetMonsterData())},
                      damageValue);
}

void DamageCalculate::PreWarm() { processState<FormulaSettings>(); }

}  // namespace brelm
