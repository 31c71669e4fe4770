/*
 * Carries attack entries from a cast to the hurts their victims receive. A cast first swaps out
 * entries that still run, then resets and queues those that strike by themselves; the timeline
 * later calls back, and a Strike picks the victims. Entries that work by touch come in through
 * HandleAttackDamage, which passes one victim at a time to DoSkillDamage. The state lives on the
 * entry: its hit set keeps a lasting touch from hitting twice, and its damage record holds the
 * pull point.
 */
#include "combat/damage/AttackInfoHandle.h"

#include "actors/CampType.h"
#include "actors/GameActorMgr.h"
#include "actors/SceneActor.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "actors/data/MonsterData.h"
#include "combat/damage/ActorAttackedComponent.h"
#include "combat/damage/Blow.h"
#include "combat/damage/DamageTrigger.h"
#include "combat/damage/Fighter.h"
#include "combat/damage/Strike.h"
#include "combat/damage/records/CAttackedInfo.h"
#include "combat/damage/records/CDamageInfo.h"
#include "combat/damage/records/DamageKinds.h"
#include "combat/damage/records/HitSet.h"
#include "combat/damage/records/HurtInfo.h"
#include "combat/skills/CSkill.h"
#include "combat/skills/team/CombineSkillMgr.h"
#include "combat/skills/timeline/ActorFightLogicComponent.h"
#include "combat/skills/timeline/BaseEffectInfo.h"
#include "combat/skills/timeline/EffectType.h"
#include "combat/summons/SummonAI.h"
#include "combat/summons/bullets/BulletDamageMgr.h"
#include "core/time/LockStep.h"
#include "lua/CacheLuaVariable.h"
#include "math/VInt.h"
#include "math/VInt2.h"
#include "math/VInt3.h"
#include "schema/tables/monsters.h"

namespace brelm {
namespace {

/// How far ahead of the attack victims are pulled, and the squared distance at which they count as there.
constexpr int kPullPointDistance = 2;
constexpr VInt kPullPointReached = VInt::Num0_25;

// Kept between calls of ChooseTargetList and valid for one frame and one camp; a change of either
// gathers the list anew.
struct ChosenTargets {
  int m_lastInvokeFrame = -1;
  CampType m_lastCampType = CampType::Num;
  List<LifePtr<SceneActor>> m_tempEnemyLs;
};

/// The others wait for an effect or a summoned object to touch somebody.
bool isQueuedByCast(const CAttackedInfo& entry) {
  const DamageScope scope = entry.m_attInfo->m_damageScopeType;
  return scope != DamageScope::Contact && scope != DamageScope::FirstContact && scope != DamageScope::EffectCircle &&
         scope != DamageScope::Elsewhere;
}

/// An entry of an earlier cast that still runs keeps itself and its victims; the skill goes on with a copy, and its
/// whole group with a new hit set.
void leaveLiveEntries(List<Ptr<CAttackedInfo>>& entries) {
  for (Ptr<CAttackedInfo>& entry : entries) {
    if (!entry->IsLive() || !isQueuedByCast(*entry)) continue;
    // Holds on to the old set, because the inner loop also replaces this very entry. With A and B
    // live and C idle on one set, A and B become copies, C stays, and the three share the fresh
    // set, while the running A and B keep the old one.
    const Ptr<HitSet> inUse = entry->m_DefenserCreatureDataList, fresh = make<HitSet>();
    for (Ptr<CAttackedInfo>& member : entries) {
      if (member->m_DefenserCreatureDataList != inUse) continue;
      // The copy must exist before the set is changed below, or the running entry would lose its
      // victims.
      if (member->IsLive()) member = member->CloneForCast();
      member->m_DefenserCreatureDataList = fresh;
    }
  }
}

// The first gate that refuses decides. Whether an actor can execute logic matters only when the
// other side is a player; two non-players skip that test.
BlowVerdict verdictOn(SceneActor& attacker, SceneActor& victim, const CAttackedInfo& entry) {
  if (victim.attributeComponent && victim.attributeComponent->IgnoreDamage) return BlowVerdict::IgnoresDamage;
  if ((attacker.m_isPlayer() && !victim.CanExecuteLogic()) || (victim.m_isPlayer() && !attacker.CanExecuteLogic()))
    return BlowVerdict::OutOfView;
  // Zero or less means no limit. With a limit of 2, quality 2 is hit and quality 3 is refused.
  const bool isMeant = entry.m_qualityLimit <= 0 || Fighter::QualityOf(&victim) <= entry.m_qualityLimit;
  return isMeant ? BlowVerdict::Hits : BlowVerdict::AboveQuality;
}

Ptr<HurtInfo> makeHurt(SceneActor& attacker, const VInt3& victimPos, const VInt3& hitPos,
                       const Ptr<CAttackedInfo>& entry) {
  const auto hurt = make<HurtInfo>();
  hurt->m_attackInfo = entry;
  hurt->m_attacker = &attacker;
  hurt->m_attackPos = entry->AttackerPos();
  hurt->m_attackDir = entry->AttackerForward();
  hurt->m_FxShowPosition = entry->m_FxShowPosition;
  hurt->m_rotationCenterVec = entry->m_rotationCenterVec;
  if (attacker.attributeComponent && attacker.attributeComponent->IsInCombineSkill)
    hurt->m_attribReplaceActor = CombineSkillMgr::Instance()->GetCurCombinSkillCaster();

  const VInt3 way = OnGround(victimPos - hurt->m_attackPos);
  hurt->m_disAttToDefenser = way.magnitude();
  // A victim exactly on the attack position has no direction; the field keeps its default instead
  // of a division by zero.
  if (hurt->m_disAttToDefenser != VInt::zero) hurt->m_dirFromAttToDefenser = way / hurt->m_disAttToDefenser;
  // Points from the victim to a spot ahead of the hit. With the hit at 0 and the victim 5 ahead,
  // the difference is 2 - 5 = -3, so he is drawn back; at 1.8 the square is 0.04, below the limit,
  // and no direction is set.
  const VInt3 pull = OnGround(hitPos + hurt->m_attackDir * kPullPointDistance - victimPos);
  if (pull.sqrMagnitude2D() >= kPullPointReached) hurt->m_adsorptionDir = pull.normalized();

  // Such blows count as coming from the effect's place. This step is last, so the distance and
  // pull above still refer to the entry's own position and facing.
  if (entry->m_damageCenterType == DamageCenterType::BulletCenter) {
    hurt->m_attackPos = entry->m_FxShowPosition;
    hurt->m_attackDir = hurt->m_dirFromAttToDefenser = OnGround(victimPos - entry->m_FxShowPosition).normalized();
  }
  return hurt;
}

// Writes the pull point into the record, where it outlasts this one hurt. While none is set, both
// place and direction are written; after that the update type decides whether later hits renew
// both, turn it, or leave it alone.
void placePullPoint(CDamageInfo& record, const HurtInfo& hurt) {
  const bool isCarried = hurt.m_attackInfo->m_damageCenterType == DamageCenterType::BulletCenter;
  const VInt3 forward = isCarried ? hurt.m_attackDir : hurt.m_attacker->GetLogicForward();
  if (!record.m_hasSetAdsorb || record.m_adsorbUpdatePos == DamageAdsorbUpdateType::PosAndDir) {
    record.UpdateAdsorpPos(hurt.m_attackPos, forward);
  } else if (record.m_adsorbUpdatePos == DamageAdsorbUpdateType::DirOnly) {
    record.UpdateAdsorpPos(forward);
  }
}

// On the CARDCOMPETE map the actor manager decides. Elsewhere the attacker's own camp and
// WhiteCamp are spared, and BlackCamp can be touched only by an attacker that counts as a card.
bool mayTouch(SceneActor& attacker, SceneActor& attacked) {
  if (isOnMap(MapKind::CARDCOMPETE)) return GameActorMgr::Instance()->CheckIsEnemy(&attacker, &attacked);
  const CampType camp = attacked.attrCompCamp();
  return camp != attacker.attrCompCamp() && camp != CampType::WhiteCamp &&
         (camp != CampType::BlackCamp || Fighter::AsCard(&attacker));
}

}  // namespace

void AttackInfoHandle::InitByCombo(CSkill& skill, int skillSeq, ActorFightLogicComponent& fightLogic) {
  // Has to come first: the loop resets the entries it queues, which would disturb one that still
  // runs from an earlier cast.
  leaveLiveEntries(skill.m_attckedInfoList);
  for (const Ptr<CAttackedInfo>& entry : skill.m_attckedInfoList) {
    if (isQueuedByCast(*entry)) ExpansionAttackInfoBeforeQueue(entry, skillSeq, fightLogic, &skill);
  }
}

void AttackInfoHandle::ExpansionAttackInfoBeforeQueue(const Ptr<CAttackedInfo>& info, int skillSeq,
                                                      ActorFightLogicComponent& fightLogic, const CSkill* skill) {
  // Lets the first blow of this cast place the pull point again, see placePullPoint.
  info->m_attInfo->m_hasSetAdsorb = false;
  info->Reset();
  info->m_attacker = fightLogic.GetOwner()->attributeComponent;
  const DamageScope scope = info->m_attInfo->m_damageScopeType;
  if (scope == DamageScope::SweepingSector) {
    info->m_IsUpdate = true;
    // UpdateSkillDamage ignores run times up to this value, so the sweep begins once the run time
    // is past m_time.x.
    info->m_lastExecuteTime = info->m_time.x;
  } else if (scope == DamageScope::ListedTargets && skill && holds<List<int64_t>>(skill->m_data)) {
    info->m_targetedCreatures = unbox<List<int64_t>>(skill->m_data);
  }
  Queue(*info, EffectType::AttackInfoEffect, skillSeq, fightLogic);
}

void AttackInfoHandle::Execute(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info) {
  // An entry of another type becomes null in the cast and is dropped by the callee.
  UpdateSkillDamage(dynamic_cast<CAttackedInfo*>(&info), &fightLogic, nullptr, false);
}

void AttackInfoHandle::Update(ActorFightLogicComponent& fightLogic, BaseEffectInfo& info) {
  UpdateSkillDamage(dynamic_cast<CAttackedInfo*>(&info), &fightLogic, nullptr, true);
}

void AttackInfoHandle::UpdateSkillDamage(const Ptr<CAttackedInfo>& info, ActorFightLogicComponent* fightLogic,
                                         HitList* hits, bool isUpdate) {
  SceneActor* const attacker = fightLogic ? fightLogic->GetOwner() : nullptr;
  // A run time that was already executed is skipped: after a strike at 10, another call at 10 does
  // nothing and 11 strikes.
  if (!info || !info->m_attInfo || !attacker || !attacker->moveComponent || info->RunTime <= info->m_lastExecuteTime)
    return;
  if (!isUpdate && !info->m_repeatMutex && info->m_repeatTime > 1) info->OnRepeat();

  Strike strike(info, *attacker);
  const VInt3 place = strike.FromAttacker();
  if (LockStep::IsLogging()) {
    LockStep::Log(attacker->m_uniqueID, " SkillDmg dmgID:", info->m_attackedInfoid,
                  " pos:", info->AttackerPos().GetHashCodeString(),
                  " fwd:", info->AttackerForward().GetHashCodeString(), " hitCnt:", strike.Hits().count(), "\n\t",
                  " dmgType:", info->m_attInfo->m_damageScopeType, " dmgPos:", place.GetHashCodeString());
  }
  strike.Conclude();
  info->m_lastExecuteTime = info->RunTime;
  if (hits) *hits = strike.Hits();
}

void AttackInfoHandle::UpdateSkillDamage(const Ptr<CAttackedInfo>& info, SummonAI* bullet, HitList* hits,
                                         const VInt3& hitPos) {
  SceneActor* const attacker = bullet ? bullet->m_actor() : nullptr;
  if (!info || !info->m_attInfo || !attacker) return;
  if (!attacker->moveComponent || !attacker->fightLogicComponent || !attacker->buffComponent) return;

  // No run time is checked or stored on this path, so each call that gets here strikes anew.
  const VInt3 origin = hitPos == VInt3::zero ? bullet->m_logicPos : hitPos, forward = bullet->GetForward();
  Strike strike(info, *attacker);
  strike.FromBullet(origin, forward);
  if (LockStep::IsLogging()) {
    LockStep::Log(attacker->m_uniqueID, " SkillDmg skillID:", info->m_skillId, " dmgID", info->m_attackedInfoid,
                  " pos:", origin.GetHashCodeString(), " fwd:", forward.GetHashCodeString(),
                  " hitCnt:", strike.Hits().count());
  }
  strike.Conclude();
  if (hits) *hits = strike.Hits();
}

void AttackInfoHandle::HandleAttackDamage(const Ptr<CAttackedInfo>& info, SceneActor* attacker, SceneActor* attacked,
                                          const VInt3&, bool isStay) {
  if (!info || !attacker || !attacked || !mayTouch(*attacker, *attacked)) return;
  if (isStay && info->m_attInfo->m_damageScopeType == DamageScope::FirstContact) return;
  ActorMoveComponent* const body = attacked->moveComponent.get();
  // Contacts are reported for as long as the actors touch; the hit set limits them to one hit per
  // victim. A blow refused by DoSkillDamage is not recorded, so a later contact can try again.
  if (!body || info->m_DefenserCreatureDataList->Contains(body)) return;
  if (!DoSkillDamage(attacker->moveComponent.get(), body, info->AttackerPos(), info)) return;
  // All share one key: only the first of them fires.
  for (const DamageInfoTrigger& trigger : info->m_attInfo->m_triggers)
    DamageTrigger::Instance()->TriggerEffect(info->m_skillSeq, trigger, attacker, {attacked},
                                             ActorAttackedComponent::GetHurtInfo(info));
}

void AttackInfoHandle::HandleDirectCircleAttack(const Ptr<CAttackedInfo>& info, SceneActor* attacker,
                                                const VInt3& hitPos) {
  if (!info || !attacker || info->m_attInfo->m_damageScopeType != DamageScope::EffectCircle) return;
  // The position goes into a copy, so several effects of one entry can each be queued with their
  // own place.
  const Ptr<CAttackedInfo> copy = info->Clone();
  copy->m_FxShowPosition = hitPos;
  attacker->HandleQueueEffect(copy);
}

bool AttackInfoHandle::DoSkillDamage(ActorMoveComponent* attackerBody, ActorMoveComponent* attacked, const VInt3& pos,
                                     const Ptr<CAttackedInfo>& info) {
  SceneActor* const attacker = attackerBody ? attackerBody->GetOwner() : nullptr;
  SceneActor* const victim = attacked ? attacked->GetOwner() : nullptr;
  if (!attacker || !victim || !info) return false;
  if (attacker->attributeComponent) attacker->attributeComponent->m_attackedEnemyDic.clear();
  if (const BlowVerdict verdict = verdictOn(*attacker, *victim, *info); verdict != BlowVerdict::Hits) {
    Blow::LogMiss(verdict, attacker, *victim, info->m_attackedInfoid);
    return false;
  }

  info->m_DefenserCreatureDataList->Add(attacked);
  if (!info->m_bulletAttack)
    BulletDamageMgr::Instance()->UpdateAttackedCreatureData(attacker, attacked, info->m_DamageIndex);
  const Ptr<HurtInfo> hurt = makeHurt(*attacker, attacked->GetLogicPosition(), pos, info);
  if (victim->attackedComponent) victim->attackedComponent->PushHurt(hurt);

  CDamageInfo& record = *info->m_attInfo;
  if (record.mPauseFrameTime > VInt::zero && !LockStep::IsOn()) attacker->HandlePauseAnimation(record.mPauseFrameTime);
  if (record.m_adsorbType != DamageAdsorbType::None) placePullPoint(record, *hurt);
  return true;
}

AttackInfoHandle::HitList AttackInfoHandle::ChooseTargetList(SceneActor* owner) {
  if (!owner) return {};
  ChosenTargets& chosen = processState<ChosenTargets>();
  // In a boss room everybody has a target of his own.
  if (chosen.m_lastInvokeFrame != LockStep::Frame() || chosen.m_lastCampType != owner->attrCompCamp() ||
      isOnMap(MapKind::CARDCOMPETE)) {
    // One list is kept, so owners asking in the order camp A, A, B, A gather three times. States
    // are read at this moment: an enemy who becomes invincible later in the frame stays in the
    // list.
    chosen = {LockStep::Frame(), owner->attrCompCamp(), {}};
    for (SceneActor* enemy : GameActorMgr::Instance()->GetEnemys(owner)) {
      const Ptr<ActorAttributeComponent>& attributes = enemy->attributeComponent;
      if (enemy->CanExecuteLogic() && attributes && !attributes->m_isInvincible() && !attributes->IsInPeerless &&
          !attributes->IsInCombineSkill)
        chosen.m_tempEnemyLs.add(enemy);
    }
  }
  HitList targets;
  for (const LifePtr<SceneActor>& enemy : chosen.m_tempEnemyLs) {
    if (enemy) targets.add(enemy);
  }
  return targets;
}

// Measures from the victim's feet when they are level with or above the centre, otherwise from his
// head. Feet at 0, height 2 and centre 1 give -1, then 1, which is a hit inside the body; with the
// centre at 5 the result is -3, which must lie strictly between the bounds. CheckHeightLimit
// includes its bounds.
bool AttackInfoHandle::CheckHightLimitWithHeight(VInt victimY, VInt centerY, VInt victimHeight, const VInt2& range) {
  VInt difference = victimY - centerY;
  if (difference < VInt::zero) {
    difference += victimHeight;
    if (difference > VInt::zero) return true;
  }
  return range.x < difference && difference < range.y;
}

}  // namespace brelm
