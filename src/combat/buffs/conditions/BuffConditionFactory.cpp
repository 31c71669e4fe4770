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
Ptr<BuffConditionBase> MakeCondition(const Buff& buff) {
  return make<T>(buff);
}

}  // namespace

Ptr<BuffConditionBase> BuffConditionFactory::GetBuffConditionByType(const Buff& buff, int conditionType) {
  using Type = TriggerBuffType;
  static constexpr std::pair<Type, Ptr<BuffConditionBase> (*)(const brelm::Buff&)> kClasses[] = {
      {Type::Attack, MakeCondition<BuffAttackCondition>},
      {Type::Hit, MakeCondition<BuffHitCondition>},
      {Type::Attacked, MakeCondition<BuffAttackedCondition>},
      {Type::Crit, MakeCondition<BuffCritCondition>},
      {Type::Crited, MakeCondition<BuffCritedCondition>},
      {Type::ShapeAttacked, MakeCondition<BuffSpecialAttackedCondition>},
      {Type::ArmyAttacked, MakeCondition<BuffSpecialAttackedCondition>},
      {Type::SpeciesAttacked, MakeCondition<BuffSpecialAttackedCondition>},
      {Type::Peerless, MakeCondition<BuffPeerlessCondition>},
      {Type::Death, MakeCondition<BuffDeathCondition>},
      {Type::Buff, MakeCondition<BuffIDExistCondition>},
      {Type::BuffType, MakeCondition<BuffTypeExistCondition>},
      {Type::HPLess, MakeCondition<BuffHPCondition>},
      {Type::HPGreater, MakeCondition<BuffHPCondition>},
      {Type::HPChange, MakeCondition<BuffHPCondition>},
      {Type::Area, MakeCondition<AreaCondition>},
      {Type::BuffEnd, MakeCondition<BuffEndCondition>},
      {Type::NoDamage, MakeCondition<BuffNoneDamageCondition>},
      {Type::Time, MakeCondition<BuffTimeCondition>},
      {Type::EnterState, MakeCondition<BuffEnterStateCondition>},
      {Type::ExitState, MakeCondition<BuffExitStateCondition>},
      {Type::PeerlessNum, MakeCondition<BuffPeerlessCondition>},
      {Type::KillType, MakeCondition<BuffKillCondition>},
      {Type::Kill, MakeCondition<BuffKillCondition>},
      {Type::MultiKill, MakeCondition<BuffKillCondition>},
      {Type::NoBuffType, MakeCondition<BuffTypeNoneExistCondition>},
      {Type::SkillRelease, MakeCondition<BuffSkillReleaseCondition>},
      {Type::Dodge, MakeCondition<BuffDodgeCondition>},
      {Type::Combo, MakeCondition<BuffComboCondition>},
      {Type::MultiCombo, MakeCondition<BuffComboCondition>},
      {Type::HitSpecific, MakeCondition<BuffHitSpecificCondition>},
      {Type::ActorShape, MakeCondition<BuffActorShapeCondition>},
      {Type::GetBuff, MakeCondition<BuffGetBuffCondition>},
      {Type::DurationDamageValue, MakeCondition<BuffCheckDamageCondition>},
      {Type::CheckRideState, MakeCondition<BuffCheckRideState>},
  };
  for (const auto& [type, create] : kClasses) {
    if (type == Type{conditionType}) return create(buff);
  }
  return nullptr;
}

}  // namespace brelm
