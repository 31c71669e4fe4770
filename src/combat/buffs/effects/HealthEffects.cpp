#include "combat/buffs/effects/HealthEffects.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "actors/GameActorMgr.h"
#include "actors/SceneActor.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/ActorComponentEvents.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/data/MonsterData.h"
#include "actors/data/MonsterTypeEnum.h"
#include "actors/kinds/CardActor.h"
#include "actors/states/ActorStateType.h"
#include "actors/states/StateEvents.h"
#include "ai/ActorBehaviorTools.h"
#include "battle/teams/BattleTeam.h"
#include "battle/teams/BattleTeamMgr.h"
#include "combat/buffs/ActorBuffComponent.h"
#include "combat/buffs/Buff.h"
#include "combat/buffs/BuffMarks.h"
#include "combat/buffs/BuffSelector.h"
#include "combat/buffs/BuffUtil.h"
#include "combat/buffs/effects/AttributeEffects.h"
#include "combat/damage/AttackInfoHandle.h"
#include "combat/damage/DamageEvents.h"
#include "combat/damage/FightRecords.h"
#include "combat/damage/Fighter.h"
#include "combat/damage/formula/DamageCalculate.h"
#include "combat/damage/records/CAttackedInfo.h"
#include "combat/damage/records/DamageInfo.h"
#include "combat/damage/records/HurtInfo.h"
#include "combat/damage/state/ActorCreatureComponent.h"
#include "combat/damage/state/ActorRageComponent.h"
#include "combat/damage/state/ActorShieldComponent.h"
#include "core/events/EventSys.h"
#include "core/settings/Constants.h"
#include "core/time/LockStep.h"
#include "math/VInt.h"
#include "schema/enums/CreatureAttributeType.h"
#include "schema/enums/EEventType.h"
#include "schema/enums/FightInfoKey.h"
#include "schema/tables/buffs.h"
#include "ui/hud/DamagePopupInfo.h"
#include "ui/hud/DamagePopupMgr.h"

namespace brelm {
namespace {

/// What the hurt of a buff is a share of; any other number means the carrier's own attack.
enum class HurtBase { SourceAttack = 1, SourceHealth = 2, SourceDefense = 3, CarrierHealth = 4, SourceAttribute = 5 };

constexpr int kExplosionDamage = 199002;

Ptr<CAttackedInfo> attackOfBuff(int damageId, int skillId, SceneActor& attacker) {
  const Ptr<CAttackedInfo> attack = CAttackedInfo::OfDamageRow(damageId, attacker.attributeComponent.get());
  attack->m_skillId = skillId;
  return attack;
}

/// The card goes on beside the one that its player leads.
void getUp(CardActor& card) {
  card.TryChangeState(IdleEvent());
  card.ActorEnter(true);
  card.HandleAIEvent(true);
  EventSys::AddEvent(EEventType::ActorUpdateShowHeadBar, &card, box(true));
}

}  // namespace

// ---- Hurting

void BuffHurtAttack::Execute() {
  using enum MonsterTypeEnum;
  SceneActor* carrier = m_targetCreature;
  const int64_t before = Fighter::Health(carrier), least = Attributes()->MinHP();
  if (Row().effectType.empty() || !m_sourceMonsterData || !carrier->GetMonsterData() || before < 1) return;
  if (Fighter::IsInvincible(carrier) || Fighter::IsDriving(carrier) ||
      Fighter::IsOfType(carrier, {Provisions, StoneThrower, Ballista, Building}))
    return;
  const std::optional<VInt> base = BaseHurt();
  if (!base) return;

  const VInt stacked = *base * m_buffStackCount;
  int64_t hurt = Fighter::WholePoints(stacked + GetBuffDamageAdd(stacked));
  if (TypeParam(1) == 1) hurt = DamageCalculate::CalculateDefenseDamage(*m_sourceMonsterData, *carrier, hurt);
  const int64_t after = std::max(before - hurt, least);
  Creature()->SetCurrentHP(after);
  if (after <= 0) {
    if (m_sourceActor && !Fighter::IsInState(carrier, ActorStateType::Damage))
      ActorBehaviorTools::SendBuffDeathDamage(m_sourceActor, carrier);
    CreditKill();
  }
  ShowHurt(hurt, after == least);
  if (before > after) RecordHurt(before - after);
  LockStep::Log(carrier->m_uniqueID, " BuffHurt hurt:", before - after, " curHP:", after, " minHP:", least);
}

std::optional<VInt> BuffHurtAttack::BaseHurt() const {
  const MonsterData& source = *m_sourceMonsterData;
  switch (HurtBase{m_effectTypeValue}) {
    case HurtBase::SourceAttack:
      return source.m_physicalAttack() * m_effectRadio;
    case HurtBase::SourceHealth:
      return source.m_maxHP() * m_effectRadio;
    case HurtBase::SourceDefense:
      return source.GetTotal(CreatureAttributeType::Defense) * m_effectRadio;
    case HurtBase::CarrierHealth:
      return VInt::Min(Creature()->m_maxHP() * m_effectRadio,
                       m_effectValueList.count() == 2 ? source.m_physicalAttack() * ValueAt(1) : VInt::MaxValue);
    case HurtBase::SourceAttribute: {
      const auto type = AttributeOf(TypeParam(3), TypeParam(2) == 0);
      if (m_effectValueList.count() < 3 || !type) return std::nullopt;
      if (TypeParam(2) == 0 || TypeParam(2) == 1) return source.GetTotal(*type) * m_effectRadio;
    }
  }
  return Creature()->m_physicalAttack() * m_effectRadio;
}

VInt BuffHurtAttack::GetBuffDamageAdd(VInt hurt) const {
  VInt extra;
  for (const Ptr<BuffDamageAdd>& add : Attributes()->m_buffDamageAddList) {
    const bool isMeant = BuffSelector::TypeOrId(add->damageType).Matches(OwnBuff());
    const bool isFromSource = !add->sourceActor || *add->sourceActor == m_sourceActor;
    if (add->damageType == 0 || (isMeant && isFromSource))
      extra += add->isPercent ? hurt * add->damageValue : add->damageValue;
  }
  return extra;
}

void BuffHurtAttack::ShowHurt(int64_t hurt, bool isAtMinimum) const {
  SceneActor* carrier = m_targetCreature;
  if (!carrier) return;
  const auto tellHealth = [carrier] {
    EventSys::AddEventNow(EEventType::UI_Msg_UpdatePlayerHP, Fighter::AsCard(carrier),
                          box(carrier->HPRatio().scalar()));
  };
  if ((Fighter::WantsPopups(carrier) || Fighter::WantsPopups(m_sourceActor)) &&
      (isAtMinimum || DamagePopupMgr::Instance()->CheckDamagePopupEnable(carrier))) {
    const Ptr<DamagePopupInfo> popup = FightRecords::BuffPopup(hurt, false);
    popup->m_prefix = TypeParam(4);
    FightRecords::PopUp(carrier, popup);
  }

  if (isAtMinimum) {
    if (Fighter::IsHero(carrier)) tellHealth();
  } else if (Fighter::WantsPopups(carrier)) {
    tellHealth();
    EventSys::AddEvent(EEventType::DamageStatistics,
                       make<DamageInfo>(DamageType::Buff, m_id(), static_cast<int>(hurt)));
  } else if (const int quality = Fighter::QualityOf(carrier); quality >= 3 && quality <= 5) {
    GameActorMgr::Instance()->NotifyUIMsgUpdateBossHpByBuff(carrier);
  }
}

void BuffHurtAttack::RecordHurt(int64_t trueDamage) const {
  SceneActor* carrier = m_targetCreature;
  if (!carrier) return;
  FightRecords::RecordHealthLoss(m_sourceActor, carrier, trueDamage);
  if (Fighter::AsCard(m_sourceActor) && carrier->creatureComponent)
    carrier->creatureComponent->UpdateBuffHurt(m_sourceActor);
  if (const CardActor* card = Fighter::AsMyCard(carrier))
    FightRecords::RecordSeries(FightInfoKey::MilitaryDamageHPCount, *card, static_cast<double>(trueDamage));
  if (Fighter::WantsPopups(m_sourceActor))
    EventSys::AddEventNow(EEventType::CardActorDamageCollection, carrier, box(static_cast<int32_t>(trueDamage)));
}

void BuffAddDamageByBuffAttack::Execute() {
  const Ptr<BuffDamageAdd> add = make<BuffDamageAdd>();
  add->isPercent = IsRatio();
  add->damageType = m_effectTypeValue;
  add->damageValue = m_effectValue * m_needExecuteStackCount();
  if (TypeParam(1) == 1) add->sourceActor = m_sourceActor;
  Attributes()->m_buffDamageAddList.add(add);
  m_buffDamageAdds.add(add);
}

void BuffAddDamageByBuffAttack::EndExecute() {
  for (const Ptr<BuffDamageAdd>& add : std::exchange(m_buffDamageAdds, {}))
    Attributes()->m_buffDamageAddList.remove(add);
}

void BuffAddDamageByBuffAttack::Release() {
  m_buffDamageAdds.clear();
  BaseBuff::Release();
}

void BuffDamageAndHard::Execute() {
  if (!m_sourceActor || !m_sourceActor->moveComponent || !m_targetCreature->moveComponent) return;
  AttackInfoHandle::DoSkillDamage(m_sourceActor->moveComponent.get(), m_targetCreature->moveComponent.get(),
                                  m_sourceActor->GetLogicPosition(),
                                  attackOfBuff(m_effectTypeValue, -1, *m_sourceActor));
}

void BuffExplode::Execute() {
  SceneActor* carrier = m_targetCreature;
  const VInt radius = CBuffArea(OwnBuff().Row()).m_areaattr.x;
  if (radius <= VInt::zero) return;
  const Ptr<CAttackedInfo> attack = attackOfBuff(kExplosionDamage, 0, *carrier);
  for (SceneActor* actor : GameActorMgr::Instance()->GetAllActors()) {
    if (BuffUtil::CheckIsInCircle(carrier->GetLogicPosition(), *actor, radius))
      actor->TryChangeState(DamageEvent(HurtInfo::Between(carrier, actor, attack)));
  }
}

// ---- Healing

void BuffHealing::Execute() {
  SceneActor* carrier = m_targetCreature;
  if (!m_sourceMonsterData || Fighter::Health(carrier) <= 0) return;
  const VInt heal =
      HealingValue() * (m_sourceActor ? Attributes()->GetHealingScale(m_sourceActor, m_sourceMonsterData) : VInt::One);
  const VInt before = Creature()->m_currentHPVint(), after = VInt::Min(before + heal, Creature()->m_maxHP());
  const int64_t actual = Fighter::WholePoints(after - before);
  Creature()->SetCurrentHPVint(after);

  if (const CardActor* card = Fighter::AsCard(carrier)) {
    FightRecords::TellCardHealth(carrier);
    FightRecords::RecordHealing(m_sourceActor, carrier, actual);
    FightRecords::RecordSeries(FightInfoKey::MilitaryHealHPCount, *card, static_cast<double>(actual));
  }
  if (heal != VInt::zero && (Fighter::WantsPopups(carrier) || Fighter::WantsPopups(m_sourceActor)))
    FightRecords::PopUp(carrier, FightRecords::BuffPopup(Fighter::WholePoints(heal), true));
  LockStep::Log(carrier->m_uniqueID, "  BuffHealing val:", actual, " oldHP:", before, " curHP:", after);
}

VInt BuffHealing::HealingValue() const {
  const auto share = [this](int index) {
    const VInt stacked = ValueAt(index) * m_buffStackCount;
    return IsRatio() ? stacked : stacked * Constants::VALUE_RATIO_VINT;
  };
  if (m_effectTypeValue != 0)
    return VInt::Min(share(0) * Creature()->m_maxHP(), share(1) * m_sourceMonsterData->m_physicalAttack());
  const auto type = Row().effectType.count() >= 3 ? AttributeOf(TypeParam(2), TypeParam(1) == 0) : std::nullopt;
  return type ? m_sourceMonsterData->GetTotal(*type) * share(0) : VInt::zero;
}

void BuffActorRelive::Execute() {
  if (!Creature() || Fighter::Health(m_targetCreature) > 0) return;
  const int64_t health =
      Fighter::WholePoints(Creature()->m_maxHP() * (m_effectRadio > VInt::zero ? m_effectRadio : VInt::One));
  Creature()->SetCurrentHP(health);
  m_targetCreature->HandleClearRage();

  CardActor* card = Fighter::AsCard(m_targetCreature);
  if (!card) return;
  const Ptr<BattleTeam> team = BattleTeamMgr::Instance()->GetTeamData(card->Rid());
  const CardActor* main = BattleTeamMgr::Instance()->GetMainCard(card->Rid());
  // Where all cards fight at once it gets up where it lies. It takes over from a leader who has fallen, but not in a
  // shared battle, where nobody does.
  const bool isCompanion = main && main != card && card->IsInSight() && (!main->IsDead() || LockStep::IsOn());
  // Else it rises where the player is: a card that has made way for another is parked far off the map.
  if (isCompanion) {
    getUp(*card);
  } else if (const int index = team && main ? team->FightCardsID().indexOf(card->m_cardID) : -1; index >= 0) {
    BattleTeamMgr::Instance()->StartReviveCard(card->Rid(), index, health, main->GetLogicPosition(),
                                               main->GetLogicForward());
  }
  FightRecords::TellCardHealth(card);
}

// ---- Shields

std::optional<VInt> BuffChangeShield::Amount() const {
  if (!IsRatio()) return m_effectValue;
  const auto type = SourcedEffect::AttributeOf(m_effectTypeValue, TypeParam(1) == 1);
  if (!type || !Creature()) return std::nullopt;
  return Creature()->GetTotal(*type) * m_effectValue;
}

void BuffChangeShield::Execute() {
  struct ShieldIds {
    int m_IDCount = 0;
  };
  const std::optional<VInt> amount = Amount();
  if (!amount) return;

  m_shieldIDs.add(++processState<ShieldIds>().m_IDCount);
  m_targetCreature->HandleAddShield(m_shieldIDs.back(), *amount, ValueAt(1));
}

void BuffChangeShield::LoseStacks() {
  // The oldest go, which may have broken: the newest, with which the buff ends, stays.
  for (int lost = -m_needExecuteStackCount(); lost > 0 && m_shieldIDs.count() > 1; --lost) {
    if (m_targetCreature->shieldComponent) m_targetCreature->shieldComponent->ShieldEnd(m_shieldIDs.front());
    m_shieldIDs.removeAt(0);
  }
}

void BuffChangeShield::OnShieldBroken(const ActorShieldBrokenEvent& event) {
  if (m_shieldIDs.empty() || event.m_shieldID != m_shieldIDs.back()) return;
  m_broken = true;
  Fighter::AddBuff(m_targetCreature, TypeParam(2));
  if (m_broken && m_component()) m_component()->RemoveBuff(Ptr<Buff>(&OwnBuff()));
}

void BuffChangeShield::Release() {
  m_shieldIDs.clear();
  m_broken = false;
  BaseBuff::Release();
}

void BuffChangeShield::EndExecute() {
  for (const int id : std::exchange(m_shieldIDs, {})) {
    if (m_targetCreature->shieldComponent) m_targetCreature->shieldComponent->ShieldEnd(id);
  }
  if (!std::exchange(m_broken, false)) Fighter::AddBuff(m_targetCreature, TypeParam(3));
}

}  // namespace brelm
