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

Answer Always(const BlowFacts&) { return {1}; }

Answer IsCollapsedElite(const BlowFacts& hit) {
  const SceneActor* victim = hit.defender.GetOwner();
  return {victim->PABodyComponent && victim->PABodyComponent->isInCollapse &&
          hit.defender.pointType == PointType::PT_Monster && Fighter::QualityOf(victim) >= Constants::ELITE_MIN_QULITY};
}

Answer ArmourHoldsAgainst(const BlowFacts& hit) {
  return {Fighter::ArmourHolds(hit.attacker.GetOwner(), *hit.hurt.m_damageInfo(), hit.defender.GetOwner())};
}

template <List<int> ActorBuffComponent::Masks::* present>
Answer BuffsOfVictim(const BlowFacts& hit) {
  const Ptr<ActorBuffComponent>& buffs = hit.defender.GetOwner()->buffComponent;
  return {.members = buffs ? &(buffs->GetMasks().*present) : nullptr};
}

Answer BuffKindsOfVictim(const BlowFacts& hit) {
  const Ptr<ActorBuffComponent>& buffs = hit.defender.GetOwner()->buffComponent;
  return {buffs ? buffs->GetMasks().kinds : 0};
}

template <auto trait>
Answer OfVictim(const BlowFacts& hit) {
  return {hit.defender.monsterData ? *hit.defender.monsterData.*trait : 0};
}

template <auto trait>
Answer OfAttacker(const BlowFacts& hit) {
  return {hit.attacker.monsterData ? *hit.attacker.monsterData.*trait : 0};
}

bool AreBothCards(const BlowFacts& hit) {
  return Fighter::AsCard(hit.attacker.GetOwner()) && Fighter::AsCard(hit.defender.GetOwner());
}

Answer SkillPriority(const BlowFacts& hit) { return {hit.hurt.m_attackInfo->m_skillPri}; }
Answer HealthOfVictim(const BlowFacts& hit) { return {(hit.defender.GetOwner()->HPRatio() * 1000).scalari()}; }
Answer IsVictimFloating(const BlowFacts& hit) { return {DamageState::FloatingOf(hit.defender.GetOwner()) != nullptr}; }
Answer LevelLead(const BlowFacts& hit) { return {hit.defender.level() - hit.attacker.level()}; }
Answer PowerLead(const BlowFacts& hit) { return {hit.defender.m_fight - hit.attacker.m_fight}; }
Answer LabelsOfBlow(const BlowFacts& hit) { return {.members = &hit.hurt.m_damageInfo()->m_breakPABodyLabel}; }
Answer StandsBehind(const BlowFacts& hit) {
  return {AreBothCards(hit) && hit.attacker.m_position > hit.defender.m_position};
}

Answer IsPlayerJuggled(const BlowFacts& hit) {
  return {AreBothCards(hit) && LockStep::IsOn() && IsVictimFloating(hit).number != 0 &&
          !hit.hurt.m_damageInfo()->IsIgnorePVPFloatingDamageReduction()};
}

enum class Whose { Attacker, Defender };

struct CorrectionRule {
  ConditionalAttributeType type;
  Check check;
  Whose side;
  Answer (*ask)(const BlowFacts&);
};

constexpr auto kCorrectionRules = [] {
  using enum ConditionalAttributeType;
  using enum Whose;
  return std::to_array<CorrectionRule>({
      {BossCollapse, Check::TrueOrFalse, Attacker, IsCollapsedElite},
      {AttackSuperArmor, Check::TrueOrFalse, Attacker, ArmourHoldsAgainst},
      {DefenseSuperArmor, Check::TrueOrFalse, Defender, ArmourHoldsAgainst},
      {ConstainsBuffType, Check::Contains, Attacker, BuffsOfVictim<&ActorBuffComponent::Masks::types>},
      {SkillPri, Check::ValueEquals, Attacker, SkillPriority},
      {HeightHP, Check::ValueLarger, Attacker, HealthOfVictim},
      {LowHP, Check::ValueSmaller, Attacker, HealthOfVictim},
      {AttackShapeEnemy, Check::ValueEquals, Attacker, OfVictim<&MonsterData::m_shape>},
      {AttackTeamEnemy, Check::ValueEquals, Attacker, OfVictim<&MonsterData::m_team>},
      {AttackArmyEnemy, Check::ValueEquals, Attacker, OfVictim<&MonsterData::m_army>},
      {AttackedByShapeEnemy, Check::ValueEquals, Defender, OfAttacker<&MonsterData::m_shape>},
      {AttackedByFactionEnemy, Check::ValueEquals, Defender, OfAttacker<&MonsterData::m_faction>},
      {AttackedByArmyEnemy, Check::ValueEquals, Defender, OfAttacker<&MonsterData::m_army>},
      {FloatingHard, Check::TrueOrFalse, Attacker, IsVictimFloating},
      {PVPFloatingHard, Check::TrueOrFalse, Attacker, IsPlayerJuggled},
      {HeightLevel, Check::ValueLarger, Attacker, LevelLead},
      {LowLevel, Check::ValueSmaller, Attacker, LevelLead},
      {HeightFight, Check::ValueLarger, Attacker, PowerLead},
      {LowFight, Check::ValueSmaller, Attacker, PowerLead},
      {NoCondition, Check::TrueOrFalse, Attacker, Always},
      {DefenseNoCondition, Check::TrueOrFalse, Defender, Always},
      {ConstainsBuffID, Check::Contains, Attacker, BuffsOfVictim<&ActorBuffComponent::Masks::ids>},
      {ConstainsBuffKind, Check::Mask, Attacker, BuffKindsOfVictim},
      {ConditionDamageLabel, Check::Contains, Defender, LabelsOfBlow},
      {LowPosition, Check::TrueOrFalse, Attacker, StandsBehind},
  });
}();

const CorrectionRule* RuleOf(ConditionalAttributeType type) {
  const auto rule = std::ranges::find(kCorrectionRules, type, &CorrectionRule::type);
  return rule == kCorrectionRules.end() ? nullptr : &*rule;
}

}  // namespace

ConditionalAttributeCheckType ConditionalAttributeHelper::GetCheckType(ConditionalAttributeType type) {
  const CorrectionRule* rule = RuleOf(type);
  return rule ? rule->check : Check::None;
}

bool ConditionalAttributeHelper::GetIsAttackerAttrib(ConditionalAttributeType type) {
  const CorrectionRule* rule = RuleOf(type);
  return rule && rule->side == Whose::Attacker;
}

Answer ConditionalAttributeHelper::GetConditionValue(ConditionalAttributeType type, const Hit& hit) {
  const CorrectionRule* rule = RuleOf(type);
  return rule ? rule->ask(hit) : Answer();
}

bool ConditionalAttributeHelper::CheckConditionValue(const ConditionalAttributeItem& item,
                                                     const ConditionValue& value) {
  switch (item.m_checkType) {
    case Check::TrueOrFalse:
      return value.number == 1;
    case Check::Mask:
      return (item.m_conditionParam & value.number) != 0;
    case Check::ValueEquals:
      return value.number == item.m_conditionParam;
    case Check::ValueLarger:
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
