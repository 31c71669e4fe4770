#include "combat/damage/state/ActorDamageDeriveComponent.h"

#include <algorithm>
#include <utility>

#include "actors/SceneActor.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/data/CreatureData.h"
#include "actors/kinds/CardActor.h"
#include "battle/statistics/CFightInfoSys.h"
#include "combat/damage/FightRecords.h"
#include "combat/damage/Fighter.h"
#include "combat/damage/state/ActorShieldComponent.h"
#include "core/time/ActorClock.h"
#include "math/VInt.h"
#include "schema/enums/CreatureAttributeType.h"

namespace brelm {

void ActorDamageDeriveComponent::OnActorInSight() {
  m_curDmgSeq = -1;
  m_hasDmgDerive = false;
  m_creatureData = GetOwner()->GetCreatureData();
}

void ActorDamageDeriveComponent::OnActorDestory() {
  m_creatureData = nullptr;
  m_hasDmgDerive = false;
  m_leechHPDic.clear();
  m_reboundDmgDic.clear();
}

void ActorDamageDeriveComponent::UpdateLogic(VInt) {
  if (m_hasDmgDerive && ActorClock::Now() >= m_nextCalcResultTime) OnDamageDerive();
}

void ActorDamageDeriveComponent::HandleDamageDeriveEvent(int dmgSeq, int damageID, int64_t damage, SceneActor* victim) {
  if (!m_creatureData || dmgSeq < m_curDmgSeq) return;
  if (dmgSeq > m_curDmgSeq) OnDamageDerive();
  m_curDmgSeq = dmgSeq;
  if (damage < 1) return;

  if (const VInt leech = m_creatureData->GetTotal(CreatureAttributeType::LeechRatio); leech > VInt::zero)
    Gather(m_leechHPDic, damageID, leech * damage);
  const CreatureData* other = victim ? victim->GetCreatureData().get() : nullptr;
  if (const VInt rebound = other ? other->GetTotal(CreatureAttributeType::ReboundDmgRatio) : VInt::zero;
      rebound > VInt::zero) {
    Gather(m_reboundDmgDic, damageID, rebound * damage);
    m_lastSourceActor = victim;
  }
}

void ActorDamageDeriveComponent::Gather(Amounts& amounts, int damageID, VInt amount) {
  constexpr VInt ms_calcResultDelayTime{0.2f};
  amounts[damageID] += amount;
  m_hasDmgDerive = true;
  m_nextCalcResultTime = ActorClock::Now() + ms_calcResultDelayTime;
}

void ActorDamageDeriveComponent::OnDamageDerive() {
  if (!std::exchange(m_hasDmgDerive, false)) return;
  ++m_curDmgSeq;
  if (Fighter::Health(GetOwner()) < 1) {
    m_leechHPDic.clear();
    m_reboundDmgDic.clear();
    return;
  }
  ApplyLeech();
  // Rebound waits until it can hurt.
  if (!GetOwner()->attributeComponent->IgnoreDamage && !Fighter::IsInvincible(GetOwner())) ApplyRebound();
}

void ActorDamageDeriveComponent::ApplyLeech() {
  SceneActor* owner = GetOwner();
  const Amounts gathered = std::exchange(m_leechHPDic, {});
  const VInt before = m_creatureData->m_currentHPVint(), most = m_creatureData->m_maxHP();
  if (gathered.empty() || before >= most) return;
  const VInt cap = most * m_creatureData->GetTotal(CreatureAttributeType::LeechRatioUpperLimit);
  const VInt scale = owner->attributeComponent->GetHealingScale(nullptr, nullptr);
  VInt heal;
  for (const auto& [damageID, amount] : gathered) heal += VInt::Min(cap, amount * scale);

  m_creatureData->SetCurrentHPVint(VInt::Min(before + heal, most));
  FightRecords::RecordHealing(owner, owner, Fighter::WholePoints(m_creatureData->m_currentHPVint() - before));
  FightRecords::PopUp(owner, FightRecords::BuffPopup(Fighter::WholePoints(heal), true));
}

void ActorDamageDeriveComponent::ApplyRebound() {
  SceneActor* owner = GetOwner();
  const VInt cap = m_creatureData->m_maxHP() * m_creatureData->GetTotal(CreatureAttributeType::ReboundDmgUpperLimit);
  VInt total;
  for (const auto& [damageID, amount] : std::exchange(m_reboundDmgDic, {})) total += VInt::Min(cap, amount);
  // In whole points, like every hurt: a part of one would neither let its owner live nor die.
  int64_t hurt = Fighter::WholePoints(total);
  if (const int64_t absorbed = std::min(hurt, Fighter::WholePoints(m_creatureData->m_shieldValue())); absorbed > 0) {
    ActorShieldComponent::Absorb(*owner, static_cast<int>(absorbed));
    hurt -= absorbed;
  }
  if (hurt <= 0) return;

  m_creatureData->SetCurrentHP(std::max<int64_t>(Fighter::Health(owner) - hurt, owner->attributeComponent->MinHP()));
  const CardActor *card = Fighter::AsCard(owner), *source = Fighter::AsCard(m_lastSourceActor);
  if (card && source)
    CFightInfoSys::Instance()->AddPlayerCardAttackPlayerDamage(card->Rid(), card->m_cardID, source->Rid(),
                                                               source->m_cardID, hurt);
  if (Fighter::WantsPopups(m_lastSourceActor) || Fighter::WantsPopups(owner))
    FightRecords::PopUp(owner, FightRecords::BuffPopup(hurt, false));
}

}  // namespace brelm
