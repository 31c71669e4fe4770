#include "combat/damage/ActorAttackedComponent.h"

#include <algorithm>
#include <initializer_list>
#include <utility>

#include "actors/CampType.h"
#include "actors/GameActorMgr.h"
#include "actors/LockStepRoles.h"
#include "actors/SceneActor.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/SceneActorComponent.h"
#include "actors/creation/CreateActorParam.h"
#include "actors/data/CreatureData.h"
#include "actors/data/MonsterData.h"
#include "actors/data/MonsterTypeEnum.h"
#include "actors/kinds/CardActor.h"
#include "actors/states/StateEvents.h"
#include "battle/statistics/CFightInfoSys.h"
#include "battle/statistics/FightInfoReportHelper.h"
#include "combat/buffs/ActorBuffAddEvent.h"
#include "combat/buffs/ActorBuffComponent.h"
#include "combat/buffs/Buff.h"
#include "combat/buffs/BuffAddData.h"
#include "combat/buffs/BuffKinds.h"
#include "combat/buffs/BuffMarks.h"
#include "combat/damage/Blow.h"
#include "combat/damage/DamageEvents.h"
#include "combat/damage/FightRecords.h"
#include "combat/damage/Fighter.h"
#include "combat/damage/HitFeedback.h"
#include "combat/damage/formula/DamageCalculate.h"
#include "combat/damage/reactions/DamageState.h"
#include "combat/damage/records/CAttackedInfo.h"
#include "combat/damage/records/CDamageInfo.h"
#include "combat/damage/records/DamageInfo.h"
#include "combat/damage/records/DamageKinds.h"
#include "combat/damage/records/HurtInfo.h"
#include "combat/damage/state/ActorCreatureComponent.h"
#include "combat/damage/state/ActorShieldComponent.h"
#include "combat/skills/SkillKey.h"
#include "core/events/EventSys.h"
#include "core/settings/Constants.h"
#include "core/settings/ConstantsData.h"
#include "core/time/LockStep.h"
#include "lua/CacheLuaVariable.h"
#include "math/Integers.h"
#include "math/VInt.h"
#include "math/random/RandomMgr.h"
#include "schema/enums/EEventType.h"
#include "schema/enums/FightInfoKey.h"
#include "schema/enums/MapKind.h"
#include "schema/tables/damage.h"
#include "schema/tables/monsters.h"
#include "view/audio/AudioSys.h"

namespace brelm {
namespace {

/// The share of its health that an actor can lose to one blow in the arena.
constexpr int kArenaDamageCap = 2001337;
constexpr VInt kBlockStaggerTime = VInt::Num0_45;

enum class ExemptType { AllButListed = 1, Listed = 2 };
/// Stands for the hero in a list of exempt attackers; in a lockstep battle for that of every player.
constexpr int kHeroKey = -1;

bool isMap(MapKind kind) { return CacheLuaVariable::GetMapTypeState(kind); }

bool isOfCamp(const SceneActor* actor, CampType camp) { return actor && actor->attrCompCamp() == camp; }

void askFormula(Blow& blow) {
  blow.result = DamageCalculate::CalculateDamageForUpdate(*blow.hurt, blow.victim);
  if (blow.result) blow.damage = std::max(static_cast<int>(blow.result->dmg), 0);
  if (blow.damage > 0) return;
  blow.verdict = blow.wasDead                                   ? BlowVerdict::Dead
                 : blow.IsBlocked()                             ? BlowVerdict::Guarded
                 : blow.result && blow.result->sheildReduce > 0 ? BlowVerdict::Absorbed
                                                                : BlowVerdict::WithoutDamage;
}

void spare(Blow& blow, BlowVerdict verdict) {
  blow.verdict = verdict;
  blow.damage = 0;
}

void announceDamage(const Blow& blow) {
  SceneActor* const attacker = blow.attacker;
  if (Fighter::AsCard(attacker))
    attacker->attributeComponent->m_attackedEnemyDic[blow.victim->m_SerialID] = blow.victim;
  if (Fighter::IsHero(attacker)) {
    if (isMap(MapKind::GUILDBOSS))
      EventSys::AddEventNow(EEventType::CardActorDamageCollection, blow.victim, box(blow.damage));
    if (isMap(MapKind::WHEELWAR))
      EventSys::AddEventNow(EEventType::ActorDamageByAttackActor, attacker, box(blow.damage));
  }
  if (isMap(MapKind::TEAMPVE_MJ))
    EventSys::AddEventNow(EEventType::MiJingDamageActorAttacked, attacker, box<int64_t>(blow.damage));
  EventSys::AddEventNow(EEventType::ActorAttacked, attacker, blow.victim);
}

void countCombo(const Blow& blow, bool victimLived) {
  SceneActor* const attacker = blow.attacker;
  const bool isSkill = attacker && blow.hurt->m_skillId() > 0;
  const bool isWild = attacker && attacker->attributeComponent && attacker->attributeComponent->m_isWild;
  const bool hasCombos = !isMap(MapKind::STORM);
  if (isSkill && Fighter::IsHero(attacker)) {
    if (hasCombos) EventSys::AddEventNow(EEventType::ComboAdd, box(false), box(isWild));
  } else if (victimLived && Fighter::IsHero(blow.victim)) {
    EventSys::AddEventNow(EEventType::ComboAdd, box(true));
  }
  if (isSkill && attacker->m_isPlayer() && hasCombos)
    CFightInfoSys::Instance()->PlayerComboAdd(attacker->m_SerialID, isWild);
}

void announceHit(const Blow& blow) {
  CFightInfoSys::Instance()->RecordPlayerLastHitTarget(blow.attacker.get(), blow.victim);
  if (!Fighter::IsHero(blow.victim)) return;
  EventSys::AddEventNow(EEventType::UI_Msg_BeAttacked, blow.attacker.get(), box(blow.hurt->m_skillId()));
  EventSys::AddEventNow(EEventType::FightGuide_BeAttacked, blow.attacker.get(), box(blow.Record().m_damageID));
}

void removeBuffsThatEndWithDeath(SceneActor& victim) {
  if (!victim.buffComponent) return;
  const List<Ptr<Buff>> buffs = victim.buffComponent->BuffList();
  for (int i = buffs.count(); i-- > 0;) {
    if (buffs[i]->m_isDeathRemoveBuff()) victim.HanleRemoveBuff(buffs[i]->m_id);
  }
}

void sendHit(const LifePtr<SceneActor>& receiver, const HitEvent& event) {
  try {
    if (receiver) receiver->SendActorComponentEvent(event);
  } catch (const InvalidOperation&) {
    // A listener that takes the actor off the map empties its bus, which ends the sending so. The blow goes on.
    if (receiver && receiver->attackedComponent) throw;
  }
}

void OnHitEvent(const Blow& blow) {
  if (!blow.attacker) return;
  const LifePtr<SceneActor> victim = blow.victim;
  HitEvent event;
  event.damageValue = blow.damage;
  event.isCrit = blow.IsCrit();
  event.damageId = blow.Record().m_damageID;
  event.dmgInfo = blow.hurt->m_damageInfo();
  event.isHitOrHited = true;
  event.sceneActor = blow.victim;
  sendHit(blow.attacker, event);
  event.isHitOrHited = false;
  event.sceneActor = blow.attacker;
  sendHit(victim, event);
}

void tellCreature(const Blow& blow) {
  const Ptr<ActorCreatureComponent> creature = blow.victim->creatureComponent;
  if (!creature) return;
  if (Fighter::IsHero(blow.victim) && blow.attacker && blow.attacker->GetMonsterData()) {
    EventSys::AddEventNow(EEventType::DamageStatistics,
                          make<DamageInfo>(DamageType::Monster, blow.attacker->GetMonsterData()->m_ID, blow.applied));
  }
  if (const CardActor* card = Fighter::AsMyCard(blow.victim))
    FightRecords::RecordSeries(FightInfoKey::MilitaryDamageHPCount, *card, blow.applied);
  creature->UpdateHurt(blow.hurt);
}

/// Buffs may end either of the two at any step: each is asked for anew.
void sendTrigger(SceneActor* receiver, TriggerBuffType type, std::initializer_list<int> parameters = {},
                 SceneActor* other = nullptr) {
  if (receiver && receiver->buffComponent) receiver->buffComponent->SendTriggerEvent(type, parameters, other);
}

void triggerAttackerBuffs(const Blow& blow) {
  const CAttackedInfo& entry = *blow.hurt->m_attackInfo;
  sendTrigger(blow.victim, TriggerBuffType::DurationDamageValue, {blow.applied});
  if (blow.IsCrit())
    sendTrigger(blow.attacker, TriggerBuffType::Crit, {entry.m_skillSeq, entry.m_groupID, entry.m_repeatIndex},
                blow.victim);
  const Ptr<MonsterData>& monster = blow.victim->GetMonsterData();
  sendTrigger(blow.attacker, TriggerBuffType::Hit,
              {Fighter::ShapeOf(blow.victim), monster ? monster->m_faction : 0, entry.m_skillSeq, entry.m_groupID,
               entry.m_repeatIndex},
              blow.victim);
}

void triggerVictimBuffs(const Blow& blow) {
  if (blow.IsCrit()) sendTrigger(blow.victim, TriggerBuffType::Crited);
  if (blow.attacker && blow.attacker->attributeComponent) {
    const Ptr<MonsterData> monster = blow.attacker->GetMonsterData();
    sendTrigger(blow.victim, TriggerBuffType::ShapeAttacked, {Fighter::ShapeOf(blow.attacker)});
    if (monster) {
      sendTrigger(blow.victim, TriggerBuffType::SpeciesAttacked, {monster->m_faction});
      sendTrigger(blow.victim, TriggerBuffType::ArmyAttacked, {monster->m_army});
    }
  }
  sendTrigger(blow.victim, TriggerBuffType::Attacked);
}

void exchangeBuffs(const Blow& blow) {
  for (const BuffAddBuffValue& thorn : walk(blow.victim->attributeComponent->m_addBuffToAttackEnemy)) {
    if (RandomMgr::Instance()->GetRandom(VInt::zero, VInt::One, true) <= thorn.m_ratio)
      Fighter::AddBuff(blow.attacker, thorn.m_buffID, blow.victim);
  }
  if (blow.IsBlocked()) return;
  for (const BuffAddData& buff : walk(blow.Record().m_buffList)) {
    if (buff.m_id == 0) continue;
    blow.victim->HandleAddTargetBuff(ActorBuffAddEvent{.m_targetActor = blow.victim,
                                                       .m_sourceActor = blow.attacker,
                                                       .m_buffId = buff.m_id,
                                                       .m_effectRate = buff.m_effectRate,
                                                       .m_duration = buff.m_duration,
                                                       .m_nFormulaValue = buff.m_formulaValue});
  }
}

}  // namespace

void ActorAttackedComponent::Initialize() {
  m_hasCountKillComb = m_isKillDamage = m_hasDroppedWeapon = false;
  m_lastAttaker = m_killer = nullptr;
  m_feedback = {};
}

void ActorAttackedComponent::InitData(const Ptr<CreateActorParam>&) {
  m_feedback.InitData(GetOwner()->GetMonsterData().get());
}

void ActorAttackedComponent::UnInitialize() {
  SceneActorComponent::UnInitialize();
  m_readyHurtList.clear();
  m_hurtList.clear();
  m_lastAttaker = m_killer = nullptr;
}

void ActorAttackedComponent::PushHurt(const Ptr<HurtInfo>& hurt) {
  m_readyHurtList.add(hurt);
  m_lastAttaker = hurt->m_attacker;
}

Ptr<HurtInfo> ActorAttackedComponent::GetHurtInfo(const Ptr<CAttackedInfo>& info) {
  const auto hurt = make<HurtInfo>();
  hurt->m_attackInfo = info;
  hurt->m_attacker = info->AttackerActor();
  if (hurt->m_attacker) hurt->m_attackPos = hurt->m_attacker->GetLogicPosition();
  return hurt;
}

SceneActor* ActorAttackedComponent::Killer() const { return m_killer ? m_killer : m_lastAttaker; }

void ActorAttackedComponent::SetKiller(SceneActor* killer) { m_killer = killer; }

bool ActorAttackedComponent::CanExemptDamge(SceneActor* attacker, SceneActor* victim) {
  const Ptr<MonsterData>& monster = victim->GetMonsterData();
  if ((monster && monster->m_isInvincible) || Fighter::IsDriving(victim)) return true;
  if (!attacker || !attacker->GetMonsterData() || !monster || !monster->m_openExempt) return false;
  const bool isListed =
      monster->m_exemptInts.contains(attacker->m_isPlayer() ? kHeroKey : attacker->GetMonsterData()->m_ID);
  return static_cast<ExemptType>(monster->m_exemptType) == (isListed ? ExemptType::Listed : ExemptType::AllButListed);
}

void ActorAttackedComponent::playHitAndVoice(bool playHitShout, const Ptr<ResDamage>& damage) {
  if (GetOwner()) m_feedback.playHitAndVoice(*GetOwner(), playHitShout, damage);
}

void ActorAttackedComponent::PlayFloatingAudio() {
  if (GetOwner()) m_feedback.PlayFloatingAudio(*GetOwner());
}

void ActorAttackedComponent::UpdateLogic(VInt) {
  SceneActor* const victim = GetOwner();
  if (m_hasCountKillComb) NoteReturnToLife();
  if (m_readyHurtList.empty() || !victim) return;
  // What these blows cause waits for the next update.
  m_hurtList.swap(m_readyHurtList);
  m_isKillDamage = false;
  const Batch batch{.startHP = Fighter::Health(victim),
                    .canReceiveHard = victim->attributeComponent && victim->attributeComponent->canReceiveHard(),
                    .isCaught = DamageState::IsCaught(victim),
                    .isInvincible = Fighter::IsInvincible(victim)};
  for (const Ptr<HurtInfo>& hurt : walk(m_hurtList)) {
    guard([&] {
      if (!batch.isInvincible || hurt->m_damageInfo()->m_damageScopeType == DamageScope::ListedTargets)
        return HandleDamage(hurt, batch);
      Blow::LogMiss(BlowVerdict::Invincible, hurt->m_attacker, *victim, hurt->m_damageInfo()->m_damageID);
    });
  }
  m_hurtList.clear();
}

void ActorAttackedComponent::HandleDamage(const Ptr<HurtInfo>& hurt, const Batch& batch) {
  SceneActor* const victim = GetOwner();
  if (!victim->attributeComponent || !victim->GetCreatureData()) return;
  // Whoever hears of the blow may take the victim off the map, and this component with it.
  const LifePtr<ActorAttackedComponent> stillHere(this);
  Blow blow{.hurt = hurt, .attacker = hurt->m_attacker, .victim = victim, .wasDead = Fighter::Health(victim) < 1};
  if (!blow.wasDead && victim->creatureComponent) victim->creatureComponent->UpdateRevive();
  if (m_hasCountKillComb) NoteReturnToLife();

  if (!batch.isInvincible) ComputeDamage(blow, batch);
  if (!stillHere) return;
  const bool showsEffects = ShowsEffects(blow, batch);
  if (!batch.isInvincible) countCombo(blow, batch.startHP > 0);
  if (stillHere) HandleGuardAndShield(blow);
  if (stillHere) HandleDamageValue(blow);
  if (stillHere) announceHit(blow);
  if (!stillHere) return;
  FightRecords::RecordBlow(blow);
  if (!blow.wasDead && Fighter::Health(victim) < 1) {
    m_killer = blow.attacker;
    removeBuffsThatEndWithDeath(*victim);
  }
  if (stillHere && showsEffects && !Fighter::IsDriving(victim)) HandleDamageEffects(blow, batch.canReceiveHard);
  if (stillHere) HandleTriggerBuff(blow);
  if (stillHere) HitFeedback::DamagePop(blow);
  if (stillHere) tellCreature(blow);
  if (stillHere && blow.attacker) blow.attacker->HandleHitSucEvnnt(victim, hurt->m_skillNumber());
}

void ActorAttackedComponent::ComputeDamage(Blow& blow, const Batch& batch) {
  // Where players fight each other, red are the others: another side on each client.
  const bool onRed = isOfCamp(blow.victim, CampType::RedCamp) && !LockStepRoles::AreCampsRelative();
  if (!onRed || !isOfCamp(blow.attacker, CampType::BlueCamp)) {
    askFormula(blow);
  } else {
    spare(blow, BlowVerdict::SparedByCamp);
  }
  if (onRed && Fighter::AsNpc(blow.attacker) && isMap(MapKind::WORLDBOSS)) spare(blow, BlowVerdict::SparedByCamp);
  if (Fighter::IsHero(blow.attacker) || Fighter::IsHero(blow.victim)) CFightInfoSys::Instance()->HandelHeroFight();
  if (CanExemptDamge(blow.attacker, blow.victim)) spare(blow, BlowVerdict::Exempt);
  Blow::LogMiss(blow.verdict, blow.attacker, *blow.victim, blow.Record().m_damageID);
  if (blow.damage > 0) announceDamage(blow);
  blow.applied = batch.startHP < 1 && isMap(MapKind::ARENA) ? 0 : blow.damage;
}

bool ActorAttackedComponent::ShowsEffects(const Blow& blow, const Batch& batch) const {
  // Only a catch, which must be let go of, still moves the invincible and those of the dead who matter.
  if (batch.startHP < 1) {
    if (Fighter::IsOfType(blow.victim, {MonsterTypeEnum::Cavalry}) ||
        (Fighter::AsCard(blow.victim) && blow.victim->m_isPlayer()))
      return DamageState::IsCaught(blow.victim);
    if (isMap(MapKind::ARENA)) return batch.isCaught;
  }
  return !batch.isInvincible || batch.isCaught;
}

void ActorAttackedComponent::HandleGuardAndShield(const Blow& blow) {
  if (!blow.result) return;
  SceneActor& victim = *blow.victim;
  const Ptr<CreatureData> creature = victim.GetCreatureData();
  if (const int64_t loss = blow.result->blockReduce; loss > 0) {
    ActorAttributeComponent& attributes = *victim.attributeComponent;
    if (!attributes.m_isAntiSkill())
      creature->SetBlockValue(VInt::Max(creature->m_blockValue() - VInt(loss), VInt::zero));
    attributes.RefreshSucBlock(true);
    attributes.m_actorBlockAttacked = blow.attacker;
    if (attributes.m_isAntiSkill() && blow.Record().m_nDefenseAntiSkill == 0) victim.CastSkill(SkillKey::AntiSkill);
    if (Fighter::IsHero(&victim)) EventSys::AddOnlyEventPerFrame(EEventType::UI_Msg_OnHeroBlockSuccess);
  }
  if (const int absorbed = blow.result->sheildReduce; absorbed > 0) ActorShieldComponent::Absorb(victim, absorbed);
  if (blow.applied > 0 && blow.attacker)
    blow.attacker->HandleDamageDeriveEvent(blow.hurt->m_dmgSeq(), blow.Record().m_damageID, blow.applied, &victim);
}

void ActorAttackedComponent::HandleDamageValue(const Blow& blow) {
  SceneActor& victim = *blow.victim;
  const Ptr<CreatureData> creature = victim.GetCreatureData();
  const int64_t before = Fighter::Health(&victim);
  if (before < 1) return;
  int64_t damage = blow.applied;
  if (isMap(MapKind::ARENA)) {
    const float cap = ConstantsData::GetValue(kArenaDamageCap) * static_cast<float>(creature->m_maxHP().scalarL());
    damage = std::min(damage, RoundHalfEven(cap));
  }
  const int64_t trueDamage = std::min(damage, before), minHP = victim.attributeComponent->MinHP();
  const int64_t after = std::max(before - trueDamage, minHP);
  creature->SetCurrentHP(after);
  FightRecords::RecordHealthLoss(blow.attacker, &victim, trueDamage,
                                 trueDamage > 0 ? blow.Record().m_damageParam0Coef.v() : 0);

  if (after < 1 && !m_hasCountKillComb && victim.GetMonsterData() &&
      !Fighter::IsOfType(&victim, {MonsterTypeEnum::Item}))
    HandleDeathBlow(blow);
  if (after == minHP && Fighter::IsEnemyBoss(blow.attacker))
    FightInfoReportHelper::Instance()->AddReportDataValue(FightInfoKey::BOSSKillCount, 1);
  if (!LockStep::IsLogging()) return;
  LockStep::Log(
      victim.m_uniqueID, " HandleDmg oldhp:", before, " curHP:", after,
      " atk:", creature->m_physicalAttack().ToString(), " damage:", damage,
      " blockVal:", creature->m_blockValue().ToString(), " blockReduce:", blow.result ? blow.result->blockReduce : 0,
      " dmgID:", blow.hurt->m_attackInfo->m_attackedInfoid, " atker:", blow.attacker ? blow.attacker->m_uniqueID : 0);
}

void ActorAttackedComponent::HandleDeathBlow(const Blow& blow) {
  m_hasCountKillComb = m_isKillDamage = true;
  if (!Fighter::IsHero(blow.victim) && Fighter::QualityOf(blow.victim) < Constants::ELITE_MIN_QULITY) {
    m_hasDroppedWeapon = true;
    blow.victim->HandleHideWeaponEvent(true, kWeaponDropped);
  }
  AudioSys::Instance()->RemoveStateVoice(blow.victim);
  HitFeedback::HandleEliteMonsterDead(blow);
}

/// Whoever has died and lives, in whatever way he was raised, may be killed again, and fights with his weapon.
void ActorAttackedComponent::NoteReturnToLife() {
  SceneActor* const owner = GetOwner();
  if (!owner || !owner->GetMonsterData() || Fighter::Health(owner) < 1) return;
  m_hasCountKillComb = false;
  owner->GetMonsterData()->bPlayedDeadVoide = false;
  if (std::exchange(m_hasDroppedWeapon, false)) owner->HandleHideWeaponEvent(false, kWeaponDropped);
}

void ActorAttackedComponent::HandleDamageEffects(const Blow& blow, bool needHard) {
  if (needHard) UpdateHardByType(blow);
  if (!blow.result) return;
  FightInfoReportHelper& report = *FightInfoReportHelper::Instance();
  if (blow.IsBlocked()) {
    const int damageID = blow.Record().m_damageID;
    EventSys::AddEventNow(EEventType::BlockSuccess, blow.victim, box(damageID));
    CFightInfoSys::Instance()->HandlePassDamageBlockSuccessTimes(blow.victim, damageID);
    if (const CardActor* card = Fighter::AsCard(blow.victim))
      report.AddReportCardDataValue(FightInfoKey::MilitaryBlockDPS, card->m_cardID, blow.damage);
  } else {
    OnHitEvent(blow);
    if (const CardActor* card = Fighter::AsMyCard(blow.attacker); card && blow.BreaksBlock())
      report.AddReportCardDataValue(FightInfoKey::MilitaryBrkDefCount, card->m_cardID, 1);
  }
  m_feedback.ShowHit(blow, m_isKillDamage);
}

void ActorAttackedComponent::UpdateHardByType(const Blow& blow) {
  if (blow.IsBlocked()) {
    BlockEvent guarded;
    guarded.m_hardTime = kBlockStaggerTime;
    blow.victim->TryChangeState(guarded);
  } else if (!blow.Record().m_isNoHard || Fighter::Health(blow.victim) < 1) {
    blow.victim->TryChangeState(DamageEvent(blow.hurt));
  }
}

void ActorAttackedComponent::HandleTriggerBuff(const Blow& blow) const {
  if (!blow.attacker) {
    // He may have left the map since he struck. A blow that nobody has struck is a mistake.
    if (!blow.attacker.identity()) Log::error("HandleTriggerBuff. defenserActor or attackActor is null");
    return;
  }
  if (!blow.result) return;
  if (blow.applied <= 0) {
    if (blow.IsBlocked())
      sendTrigger(blow.victim, TriggerBuffType::EnterState, {static_cast<int>(BuffWatchedState::BlockSuccess)});
    return;
  }
  if (blow.attacker->buffComponent) triggerAttackerBuffs(blow);
  if (!blow.victim->buffComponent) return;
  triggerVictimBuffs(blow);
  if (m_isKillDamage) sendTrigger(blow.attacker, TriggerBuffType::KillType, {Fighter::ShapeOf(blow.victim)});
  exchangeBuffs(blow);
}

}  // namespace brelm
