/*
 * Decides whether a damage correction applies to a blow. One table gives each type its way of
 * checking, the side that carries it and a function that draws a fact from the blow.
 * ConditionalAttributeData asks for the first two when an item is added; for a blow,
 * GetConditionValue fetches the fact and CheckConditionValue holds it against the item's
 * parameter. A fact is either a number or a borrowed list of members, and the check has to suit
 * the one that the function fills.
 */
#include "combat/damage/formula/ConditionalAttributeHelper.h"

#include <algorithm>

#include "actors/SceneActor.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/data/MonsterData.h"
#include "combat/buffs/ActorBuffComponent.h"
#include "combat/damage/Fighter.h"
#include "combat/damage/formula/ConditionalAttributeData.h"
#include "combat/damage/reactions/DamageState.h"
#include "combat/damage/records/CAttackedInfo.h"
#include "combat/damage/records/CDamageInfo.h"
#include "combat/damage/records/HurtInfo.h"
#include "combat/damage/records/TableLists.h"
#include "combat/damage/state/ActorPABodyComponent.h"
#include "core/settings/Constants.h"
#include "core/time/LockStep.h"
#include "schema/enums/PointType.h"

namespace brelm {
namespace {

using BlowFacts = ConditionalAttributeHelper::Hit;
using Answer = ConditionalAttributeHelper::ConditionValue;
using Check = ConditionalAttributeCheckType;

// 1 is the number that TrueOrFalse looks for.
Answer always(const BlowFacts&) { return {1}; }

Answer isCollapsedElite(const BlowFacts& hit) {
  const SceneActor* victim = hit.defender.GetOwner();
  return {victim->PABodyComponent && victim->PABodyComponent->isInCollapse &&
          hit.defender.pointType == PointType::PT_Monster && Fighter::QualityOf(victim) >= Constants::ELITE_MIN_QULITY};
}

// Serves a correction on either side: the question is the same whether the attacker or the victim
// carries the item.
Answer armourHoldsAgainst(const BlowFacts& hit) {
  return {Fighter::ArmourHolds(hit.attacker.GetOwner(), *hit.hurt.m_damageInfo(), hit.defender.GetOwner())};
}

// The answer points into the buff component's own list, so it should be checked before the buffs
// change. Without a component it is null, and Contains then fails.
template <List<int> ActorBuffComponent::Masks::*present>
Answer buffsOfVictim(const BlowFacts& hit) {
  const Ptr<ActorBuffComponent>& buffs = hit.defender.GetOwner()->buffComponent;
  return {.members = buffs ? &(buffs->GetMasks().*present) : nullptr};
}

// The kinds are bits of one number; a victim without buffs gives 0, which shares no bit with any
// parameter.
Answer buffKindsOfVictim(const BlowFacts& hit) {
  const Ptr<ActorBuffComponent>& buffs = hit.defender.GetOwner()->buffComponent;
  return {buffs ? buffs->GetMasks().kinds : 0};
}

// Traits come from monster data, and an actor without it answers 0.
template <auto trait>
Answer ofVictim(const BlowFacts& hit) {
  return {hit.defender.monsterData ? *hit.defender.monsterData.*trait : 0};
}

template <auto trait>
Answer ofAttacker(const BlowFacts& hit) {
  return {hit.attacker.monsterData ? *hit.attacker.monsterData.*trait : 0};
}

bool areBothCards(const BlowFacts& hit) {
  return Fighter::AsCard(hit.attacker.GetOwner()) && Fighter::AsCard(hit.defender.GetOwner());
}

Answer skillPriority(const BlowFacts& hit) { return {hit.hurt.m_attackInfo->m_skillPri}; }
// In thousandths: a ratio of 0.35 gives 350, so with a parameter of 300 HeightHP holds and LowHP
// does not.
Answer healthOfVictim(const BlowFacts& hit) { return {(hit.defender.GetOwner()->HPRatio() * 1000).scalari()}; }
Answer isVictimFloating(const BlowFacts& hit) { return {DamageState::FloatingOf(hit.defender.GetOwner()) != nullptr}; }
// Counted from the attacker, so it is negative for a weaker victim: level 25 against an attacker
// of 30 gives -5, and LowLevel with -5 just holds.
Answer levelLead(const BlowFacts& hit) { return {hit.defender.level() - hit.attacker.level()}; }
Answer powerLead(const BlowFacts& hit) { return {hit.defender.m_fight - hit.attacker.m_fight}; }
Answer labelsOfBlow(const BlowFacts& hit) { return {.members = &hit.hurt.m_damageInfo()->m_breakPABodyLabel}; }
// Compares the two position numbers, and only when both fighters are cards; otherwise the answer
// is 0.
Answer standsBehind(const BlowFacts& hit) {
  return {areBothCards(hit) && hit.attacker.m_position > hit.defender.m_position};
}

// Narrower than isVictimFloating: both must be cards, lock step must be on, and the record of the
// blow can opt out.
Answer isPlayerJuggled(const BlowFacts& hit) {
  return {areBothCards(hit) && LockStep::IsOn() && isVictimFloating(hit).number != 0 &&
          !hit.hurt.m_damageInfo()->IsIgnorePVPFloatingDamageReduction()};
}

enum class Whose { Attacker, Defender };

// The side says who carries the correction, not whose state is asked: HeightHP belongs to the
// attacker but reads the victim's health.
struct CorrectionRule {
  ConditionalAttributeType type;
  Check check;
  Whose side;
  Answer (*ask)(const BlowFacts&);
};

// A type without a row here gets the check None, and ConditionalAttributeData then refuses its
// items. A new type therefore needs a row as well as its enum value.
constexpr auto kCorrectionRules = [] {
  using enum ConditionalAttributeType;
  using enum Whose;
  // Contains reads the members of an answer and the other checks its number, so a row that pairs
  // them wrongly could never give a meaningful result.
  return std::to_array<CorrectionRule>({
      {BossCollapse, Check::TrueOrFalse, Attacker, isCollapsedElite},
      {AttackSuperArmor, Check::TrueOrFalse, Attacker, armourHoldsAgainst},
      {DefenseSuperArmor, Check::TrueOrFalse, Defender, armourHoldsAgainst},
      {ConstainsBuffType, Check::Contains, Attacker, buffsOfVictim<&ActorBuffComponent::Masks::types>},
      {SkillPri, Check::ValueEquals, Attacker, skillPriority},
      {HeightHP, Check::ValueLarger, Attacker, healthOfVictim},
      {LowHP, Check::ValueSmaller, Attacker, healthOfVictim},
      {AttackShapeEnemy, Check::ValueEquals, Attacker, ofVictim<&MonsterData::m_shape>},
      {AttackTeamEnemy, Check::ValueEquals, Attacker, ofVictim<&MonsterData::m_team>},
      {AttackArmyEnemy, Check::ValueEquals, Attacker, ofVictim<&MonsterData::m_army>},
      {AttackedByShapeEnemy, Check::ValueEquals, Defender, ofAttacker<&MonsterData::m_shape>},
      {AttackedByFactionEnemy, Check::ValueEquals, Defender, ofAttacker<&MonsterData::m_faction>},
      {AttackedByArmyEnemy, Check::ValueEquals, Defender, ofAttacker<&MonsterData::m_army>},
      {FloatingHard, Check::TrueOrFalse, Attacker, isVictimFloating},
      {PVPFloatingHard, Check::TrueOrFalse, Attacker, isPlayerJuggled},
      {HeightLevel, Check::ValueLarger, Attacker, levelLead},
      {LowLevel, Check::ValueSmaller, Attacker, levelLead},
      {HeightFight, Check::ValueLarger, Attacker, powerLead},
      {LowFight, Check::ValueSmaller, Attacker, powerLead},
      {NoCondition, Check::TrueOrFalse, Attacker, always},
      {DefenseNoCondition, Check::TrueOrFalse, Defender, always},
      {ConstainsBuffID, Check::Contains, Attacker, buffsOfVictim<&ActorBuffComponent::Masks::ids>},
      {ConstainsBuffKind, Check::Mask, Attacker, buffKindsOfVictim},
      {ConditionDamageLabel, Check::Contains, Defender, labelsOfBlow},
      {LowPosition, Check::TrueOrFalse, Attacker, standsBehind},
  });
}();

// Searched by type, so the order of the rows is free, but only the first row of a type would
// count. Max has none and gives null.
const CorrectionRule* ruleOf(ConditionalAttributeType type) {
  const auto rule = std::ranges::find(kCorrectionRules, type, &CorrectionRule::type);
  return rule == kCorrectionRules.end() ? nullptr : &*rule;
}

}  // namespace

ConditionalAttributeCheckType ConditionalAttributeHelper::GetCheckType(ConditionalAttributeType type) {
  const CorrectionRule* rule = ruleOf(type);
  return rule ? rule->check : Check::None;
}

// An unknown type is reported as the defender's, so GetCheckType has to be asked first to tell the
// two apart.
bool ConditionalAttributeHelper::GetIsAttackerAttrib(ConditionalAttributeType type) {
  const CorrectionRule* rule = ruleOf(type);
  return rule && rule->side == Whose::Attacker;
}

// The functions use the owners of both attributes without a test, so the hit must have them.
Answer ConditionalAttributeHelper::GetConditionValue(ConditionalAttributeType type, const Hit& hit) {
  const CorrectionRule* rule = ruleOf(type);
  return rule ? rule->ask(hit) : Answer();
}

// Relies on the check type that was stored in the item when it was added.
bool ConditionalAttributeHelper::CheckConditionValue(const ConditionalAttributeItem& item,
                                                     const ConditionValue& value) {
  switch (item.m_checkType) {
    case Check::TrueOrFalse:
      return value.number == 1;
    case Check::Mask:
      // One shared bit is enough: a parameter of 6 matches kinds of 2, but not of 1.
      return (item.m_conditionParam & value.number) != 0;
    case Check::ValueEquals:
      return value.number == item.m_conditionParam;
    case Check::ValueLarger:
      // Both bounds include the parameter itself, so a value equal to it satisfies ValueLarger and
      // ValueSmaller alike.
      return value.number >= item.m_conditionParam;
    case Check::ValueSmaller:
      return value.number <= item.m_conditionParam;
    case Check::Contains:
      return value.members && SharesAny(*value.members, item.m_conditionParamList);
    default:
      return false;
  }
}

}  // namespace brelm
