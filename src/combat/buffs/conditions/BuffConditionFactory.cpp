#include <utility>

#include "combat/buffs/Buff.h"
#include "combat/buffs/BuffKinds.h"
#include "combat/buffs/conditions/AreaCondition.h"
#include "combat/buffs/conditions/BuffConditionBase.h"
#include "combat/buffs/conditions/EventConditions.h"
#include "combat/buffs/conditions/PolledConditions.h"
#include "combat/buffs/conditions/StateConditions.h"

namespace brelm {
namespace {

template <class T>
Ptr<BuffConditionBase> makeCondition(const Buff& buff) {
  return make<T>(buff);
}

}  // namespace

Ptr<BuffConditionBase> BuffConditionFactory::GetBuffConditionByType(const Buff& buff, int conditionType) {
  using Type = TriggerBuffType;
  static constexpr std::pair<Type, Ptr<BuffConditionBase> (*)(const brelm::Buff&)> kClasses[] = {
      {Type::Attack, makeCondition<BuffAttackCondition>},
      {Type::Hit, makeCondition<BuffHitCondition>},
      {Type::Attacked, makeCondition<BuffAttackedCondition>},
      {Type::Crit, makeCondition<BuffCritCondition>},
      {Type::Crited, makeCondition<BuffCritedCondition>},
      {Type::ShapeAttacked, makeCondition<BuffSpecialAttackedCondition>},
      {Type::ArmyAttacked, makeCondition<BuffSpecialAttackedCondition>},
      {Type::SpeciesAttacked, makeCondition<BuffSpecialAttackedCondition>},
      {Type::Peerless, makeCondition<BuffPeerlessCondition>},
      {Type::Death, makeCondition<BuffDeathCondition>},
      {Type::Buff, makeCondition<BuffIDExistCondition>},
      {Type::BuffType, makeCondition<BuffTypeExistCondition>},
      {Type::HPLess, makeCondition<BuffHPCondition>},
      {Type::HPGreater, makeCondition<BuffHPCondition>},
      {Type::HPChange, makeCondition<BuffHPCondition>},
      {Type::Area, makeCondition<AreaCondition>},
      {Type::BuffEnd, makeCondition<BuffEndCondition>},
      {Type::NoDamage, makeCondition<BuffNoneDamageCondition>},
      {Type::Time, makeCondition<BuffTimeCondition>},
      {Type::EnterState, makeCondition<BuffEnterStateCondition>},
      {Type::ExitState, makeCondition<BuffExitStateCondition>},
      {Type::PeerlessNum, makeCondition<BuffPeerlessCondition>},
      {Type::KillType, makeCondition<BuffKillCondition>},
      {Type::Kill, makeCondition<BuffKillCondition>},
      {Type::MultiKill, makeCondition<BuffKillCondition>},
      {Type::NoBuffType, makeCondition<BuffTypeNoneExistCondition>},
      {Type::SkillRelease, makeCondition<BuffSkillReleaseCondition>},
      {Type::Dodge, makeCondition<BuffDodgeCondition>},
      {Type::Combo, makeCondition<BuffComboCondition>},
      {Type::MultiCombo, makeCondition<BuffComboCondition>},
      {Type::HitSpecific, makeCondition<BuffHitSpecificCondition>},
      {Type::ActorShape, makeCondition<BuffActorShapeCondition>},
      {Type::GetBuff, makeCondition<BuffGetBuffCondition>},
      {Type::DurationDamageValue, makeCondition<BuffCheckDamageCondition>},
      {Type::CheckRideState, makeCondition<BuffCheckRideState>},
  };
  for (const auto& [type, create] : kClasses) {
    if (type == Type{conditionType}) return create(buff);
  }
  return nullptr;
}

}  // namespace brelm
