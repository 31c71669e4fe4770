/*
 * Deals blows straight from a row of the damage table, through one attack entry that is kept and
 * struck anew on each Update. Init has to come first, since it builds the entry and stores the
 * actor that strikes. The entry holds whom it has hit until the interval that OnEnable starts has
 * run out.
 */
#include "combat/damage/NoPlayerDamageTrick.h"

#include <utility>

#include "actors/SceneActor.h"
#include "combat/damage/AttackInfoHandle.h"
#include "combat/damage/records/CAttackedInfo.h"
#include "combat/damage/records/HitSet.h"
#include "math/VInt.h"
#include "schema/tables/skills.h"
#include "tables/TableHelper.h"

namespace brelm {

void NoPlayerDamageTrick::Init(SceneActor* sourceActor, int damageID, VInt clearTargetTime, int qualityLimit,
                               int skillID, CanDamageCheck canDamageCheck, OnHitActor onHitActor) {
  m_sourceActor = sourceActor;
  m_clearTargetTime = clearTargetTime;
  m_canDamageCheck = std::move(canDamageCheck);
  m_onHitActor = std::move(onHitActor);
  CreateAttInfo(damageID, qualityLimit, skillID);
}

void NoPlayerDamageTrick::CreateAttInfo(int damageID, int qualityLimit, int skillID) {
  if (!m_attinfo || m_attinfo->m_attackedInfoid != damageID) m_attinfo = CAttackedInfo::OfDamageRow(damageID);
  // An id of zero or less looks up no skill, and the damage type is then 1.
  const Ptr<ResSkill> skill = skillID > 0 ? TableHelper::GetResSkill(skillID) : nullptr;
  m_attinfo->m_skillId = skillID;
  m_attinfo->m_damageType = skill ? skill->DamageType : 1;
  m_attinfo->m_qualityLimit = qualityLimit;
  m_attinfo->m_attacker = m_sourceActor->attributeComponent;
}

void NoPlayerDamageTrick::Update(VInt deltaTime) {
  // A refusing check also holds up the interval, which is counted only further down.
  if (!m_attinfo || !m_sourceActor || (m_canDamageCheck && !m_canDamageCheck())) return;
  // The entry's time never moves: it strikes whenever it is told to.
  m_attinfo->m_lastExecuteTime = VInt::negativeOne;
  m_attinfo->m_dmgSeq = CAttackedInfo::GenDamageSeq();
  AttackInfoHandle::HitList hits;
  AttackInfoHandle::UpdateSkillDamage(m_attinfo, m_sourceActor->fightLogicComponent.get(), &hits, false);
  if (m_onHitActor && !hits.empty()) m_onHitActor(hits);

  if (m_leftClearTime <= VInt::zero) return;
  m_leftClearTime -= deltaTime;
  // With an interval of 0.5 and steps of 0.2 the rest goes 0.3, 0.1, -0.1: the third step empties
  // the list and a full 0.5 starts again, without the overshoot.
  if (m_leftClearTime > VInt::zero) return;
  m_leftClearTime = m_clearTargetTime;
  m_attinfo->m_DefenserCreatureDataList->Clear();
}

}  // namespace brelm
