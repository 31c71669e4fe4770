/*
 * Carries out one execution of an attack entry. The constructor fixes the attacker's position and
 * the size of the scope, then FromAttacker or FromBullet picks a shape by the record's scope type.
 * The round, sector and rectangular scopes go through Sweep, which asks for enemies in a bounding
 * rectangle and puts each to the exact test of the shape; listed targets and the block counter
 * name their victims directly. Every way ends in Hit, which gathers the victims that took damage,
 * and Conclude has to come last because it works on that list.
 */
#include "combat/damage/Strike.h"

#include "actors/BaseSceneActor.h"
#include "actors/GameActorMgr.h"
#include "actors/SceneActor.h"
#include "actors/components/ActorAttributeComponent.h"
#include "actors/components/movement/ActorMoveComponent.h"
#include "combat/buffs/ActorBuffComponent.h"
#include "combat/buffs/effects/BaseBuff.h"
#include "combat/damage/ActorAttackedComponent.h"
#include "combat/damage/AttackInfoHandle.h"
#include "combat/damage/Blow.h"
#include "combat/damage/DamageTrigger.h"
#include "combat/damage/records/CAttackedInfo.h"
#include "combat/damage/records/CDamageInfo.h"
#include "combat/damage/records/DamageKinds.h"
#include "combat/damage/records/HitSet.h"
#include "combat/skills/timeline/ActorFightLogicComponent.h"
#include "core/time/LockStep.h"
#include "map/collision/Collision2DUtil.h"
#include "math/VInt.h"
#include "math/VInt2.h"
#include "math/VInt3.h"
#include "math/geometry/VRect.h"
#include "schema/enums/BuffEffectType.h"

namespace brelm {
namespace {

/// What a blow that is carried by an effect takes every victim's height for.
constexpr VInt kVictimHeight = VInt::Two;

}  // namespace

// The record is held by reference and belongs to the entry, which the strike keeps alive through
// its own pointer. The entry must therefore have a record.
Strike::Strike(const Ptr<CAttackedInfo>& entry, SceneActor& attacker)
    : m_entry(entry),
      m_record(*entry->m_attInfo),
      m_attacker(attacker),
      m_position(entry->AttackerPos()),
      m_param1(m_record.m_damageScopeParam1),
      m_param2(m_record.m_damageScopeParam2) {
  if (!attacker.buffComponent) return;
  if (const Ptr<BaseBuff> range = attacker.buffComponent->GetValidBuff(BuffEffectType::BUF_AttackRange)) {
    // The buff's value is a share of the size: 4 with 0.25 becomes 5. The second parameter grows
    // too, and it means a distance for a circle, an angle for a sector and a length for a
    // rectangle.
    m_param1 += m_param1 * range->m_effectRadio;
    m_param2 += m_param2 * range->m_effectRadio;
  }
}

// The right-hand vector is the forward one turned a quarter in the plane: facing (0, 0, 1) gives
// (1, 0, 0). The result tells the caller where the scope lay, and is zero where there is no such
// place.
VInt3 Strike::FromAttacker() {
  const VInt3 forward = m_entry->AttackerForward();
  const VInt3 start = m_position + Placement(forward, {forward.z, forward.y, -forward.x});
  // Only the circle and the listed targets use the point ahead; for the other scopes the second
  // parameter is no distance to a centre.
  const VInt3 ahead = start + forward * m_param2, effect = m_entry->m_FxShowPosition;
  switch (m_record.m_damageScopeType) {
    case DamageScope::Circle:
      Circle(ahead, m_position.y);
      return ahead;
    case DamageScope::Sector:
    case DamageScope::SweepingSector:
      Sector(start, forward);
      return start;
    case DamageScope::Rectangle:
      Rectangle(start, forward, VInt3::zero);
      return start;
    case DamageScope::EffectCircle:
      // A zero position stands for an effect that has no place, and then nobody is struck.
      if (effect != VInt3::zero) Circle(effect, effect.y);
      return effect;
    case DamageScope::ListedTargets:
      ListedTargets(VInt3::zero);
      return ahead;
    case DamageScope::BlockCounter:
      BlockCounter();
      return VInt3::zero;
    default:
      return VInt3::zero;
  }
}

// The record's offset follows the attacker's facing, while the shape itself points along the
// bullet's. A block counter does nothing here, as it falls to the default.
void Strike::FromBullet(const VInt3& origin, const VInt3& forward) {
  const VInt3 start = origin + Placement(m_attacker.GetLogicForward(), m_attacker.GetLogicRight());
  switch (m_record.m_damageScopeType) {
    case DamageScope::Circle:
      return CircleForFx(start + forward * m_param2);
    case DamageScope::Sector:
    case DamageScope::SweepingSector:
      return Sector(start, forward);
    case DamageScope::Rectangle:
      return Rectangle(start, forward, origin);
    case DamageScope::EffectCircle:
      if (m_entry->m_FxShowPosition != VInt3::zero) CircleForFx(m_entry->m_FxShowPosition);
      return;
    case DamageScope::ListedTargets:
      return ListedTargets(origin);
    default:
      return;
  }
}

// Each trigger gets the whole list of victims at once, so it is called once per execution and not
// once per victim. A strike that hit nobody sets off nothing.
void Strike::Conclude() {
  if (m_hits.empty()) return;
  for (const DamageInfoTrigger& trigger : m_record.m_triggers) {
    DamageTrigger::Instance()->TriggerEffect(trigger.GetHashID(m_entry->m_skillSeq), trigger, &m_attacker, m_hits,
                                             ActorAttackedComponent::GetHurtInfo(m_entry));
  }
  if (m_attacker.fightLogicComponent) m_attacker.fightLogicComponent->RecordHits(m_hits);
}

// The offset's x runs forward and its z to the right; its y is not used. Facing (0, 0, 1), an
// offset of x 2 and z 1 gives (1, 0, 2).
VInt3 Strike::Placement(const VInt3& forward, const VInt3& right) const {
  return forward * m_record.m_vecDamagePos.x + right * m_record.m_vecDamagePos.z;
}

// The test can only narrow down what the bounds let in, so the bounds must enclose the whole
// shape. Untouchable actors are collected only while misses are logged, and they are never hit.
template <class Test>
void Strike::Sweep(const VRect& bounds, const char* logLabel, const VInt3& center, const VInt3& hitPos, Test isInside) {
  GameActorMgr::Actors candidates, untouchable;
  GameActorMgr::Instance()->GetCanAttackEnemys(&m_attacker, bounds, candidates, m_record.m_hitTeamType,
                                               Blow::IsLoggingMisses() ? &untouchable : nullptr);
  for (const SceneActor* spared : untouchable) {
    if (IsFresh(spared) && isInside(*spared->moveComponent))
      Blow::LogMiss(Blow::VerdictOnState(*spared), &m_attacker, *spared, m_record.m_damageID);
  }
  for (SceneActor* victim : candidates) {
    if (!IsFresh(victim)) continue;
    const ActorMoveComponent& body = *victim->moveComponent;
    // Logged ahead of the test, so that candidates outside the shape show up as well.
    if (LockStep::IsLogging()) {
      LockStep::Log(m_attacker.m_uniqueID, logLabel, victim->m_uniqueID,
                    " pos:", body.GetLogicPosition().GetHashCodeString(), " height:", body.actuallyYPos().ToString());
    }
    if (!isInside(body)) continue;
    // Has to be set before the hit, which reads its data from the entry.
    m_entry->m_rotationCenterVec = center;
    Hit(*victim, hitPos);
  }
}

// The height is passed apart from the centre because a circle ahead of the attacker is still
// measured from the attacker's own height.
void Strike::Circle(const VInt3& center, VInt height) {
  Sweep(Collision2DUtil::GetCircleRect(center, m_param1), " CircleDmg defenser:", center, m_position,
        [&](const ActorMoveComponent& body) {
          return IsLevelWith(body, height) &&
                 Collision2DUtil::CheckCircleCircle(body.GetLogicPosition(), body.radius(), center, m_param1);
        });
}

// Unlike Circle, this measures from the height of the centre and reckons with the height of the
// victim's body.
void Strike::CircleForFx(const VInt3& center) {
  Sweep(Collision2DUtil::GetCircleRect(center, m_param1), " CircleDmg defenser:", center, m_position,
        [&](const ActorMoveComponent& body) {
          return AttackInfoHandle::CheckHightLimitWithHeight(body.actuallyYPos(), center.y, kVictimHeight,
                                                             m_record.m_heightRange) &&
                 Collision2DUtil::CheckCircleCircle(body.GetLogicPosition(), body.radius(), center, m_param1);
        });
}

// The fifth parameter turns the axis away from the facing in both kinds of sector. A sweeping one
// without a window of positive length strikes its full opening at once.
void Strike::Sector(const VInt3& apex, const VInt3& forward) {
  VInt opening = m_param2, turn = m_record.m_damageScopeParam5;
  const VInt2 window = m_entry->m_time;
  if (const VInt length = window.y - window.x;
      m_record.m_damageScopeType == DamageScope::SweepingSector && length > VInt::zero) {
    // Only the slice that the blade has passed since the last execution.
    const VInt time = VInt::Min(m_entry->RunTime, window.y);
    // With a window from 0 to 1, an angle of 90, the last execution at 0.2 and the time at 0.4,
    // the slice is 18 wide. Its middle lies at 36 - 45 - 9 = -18 from the axis, so it covers 18 to
    // 36 of the 90. Capping the time at the window's end keeps the last slice within the angle.
    opening = (time - m_entry->m_lastExecuteTime) / length * m_param2;
    const VInt middle = (time - window.x) / length * m_param2 - (m_param2 >> 1) - (opening >> 1);
    // The sign of the fourth parameter gives the direction of the sweep; zero sweeps like a
    // negative one.
    turn += m_record.m_damageScopeParam4 > VInt::zero ? middle : -middle;
  }
  const VInt3 axis = forward.RotateY(turn.scalari());
  Sweep(Collision2DUtil::GetSectorRect(apex, m_param1, axis, opening), " CircleDmg defenser:", apex, apex,
        [&](const ActorMoveComponent& body) {
          return IsLevelWith(body, m_position.y) &&
                 Collision2DUtil::CheckCircleSector(body.GetLogicPosition(), body.radius(), apex, m_param1, axis,
                                                    opening);
        });
}

// The start is the middle of the near edge, not the centre: a length of 6 puts the centre 3 ahead.
void Strike::Rectangle(const VInt3& start, const VInt3& forward, const VInt3& bulletCenter) {
  const VInt halfWidth = m_param1 >> 1, halfLength = m_param2 >> 1;
  const VInt3 center = start + forward * halfLength, hitPos = m_entry->m_bulletAttack ? bulletCenter : m_position;
  Sweep(Collision2DUtil::GetObbRect(center, forward, halfWidth, halfLength), " RectDmg defenser:", hitPos, hitPos,
        [&](const ActorMoveComponent& body) {
          return IsLevelWith(body, m_position.y) &&
                 Collision2DUtil::CheckCircleObb(body.GetLogicPosition(), body.radius(), center, forward, halfWidth,
                                                 halfLength);
        });
}

// No shape, height or team is tested here. An id that finds no SceneActor gives null, which
// IsFresh turns away.
void Strike::ListedTargets(const VInt3& bulletCenter) {
  const GameActorMgr& actors = *GameActorMgr::Instance();
  for (const int64_t id : m_entry->m_targetedCreatures) {
    auto* victim =
        dynamic_cast<SceneActor*>(LockStep::IsOn() ? actors.GetLockStepActorByUniqueID(id) : actors.GetActorByID(id));
    if (!IsFresh(victim)) continue;
    m_entry->m_rotationCenterVec = m_entry->m_bulletAttack ? bulletCenter : m_position;
    Hit(*victim, m_entry->m_rotationCenterVec);
  }
}

// The reference is to the attacker's own field, so clearing it uses up the counter, even when the
// hit does no damage. A victim that is not fresh leaves it in place.
void Strike::BlockCounter() {
  LifePtr<SceneActor>& guarded = m_attacker.attributeComponent->m_actorBlockAttacked;
  if (!IsFresh(guarded)) return;
  Hit(*guarded.get(), m_position);
  guarded = nullptr;
}

// The list belongs to the entry and outlives this strike, which is what keeps later executions
// from hitting the same victim again until it is cleared.
bool Strike::IsFresh(const SceneActor* victim) const {
  return victim && victim->moveComponent && !m_entry->m_DefenserCreatureDataList->Contains(victim->moveComponent.get());
}

bool Strike::IsLevelWith(const ActorMoveComponent& victim, VInt height) const {
  return AttackInfoHandle::CheckHeightLimit(victim.actuallyYPos() - height, m_record.m_heightRange);
}

// Both move components must exist; for the victim IsFresh has made sure of it.
void Strike::Hit(SceneActor& victim, const VInt3& hitPos) {
  if (AttackInfoHandle::DoSkillDamage(m_attacker.moveComponent.get(), victim.moveComponent.get(), hitPos, m_entry))
    m_hits.add(&victim);
}

}  // namespace brelm
