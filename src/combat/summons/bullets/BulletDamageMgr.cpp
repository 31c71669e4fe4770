/*
 * Holds the hits of bullets in one list sorted by time until ActorClock reaches them. AddDamage
 * sorts in one copy of an attack for each repeat, UpdateLogic takes due ones from the back, and
 * UpdateAttackedCreatureData adds to the hit sets of those still waiting. RemoveBySummmonAI and
 * Clear drop hits without applying them.
 */
#include "combat/summons/bullets/BulletDamageMgr.h"

#include "actors/SceneActor.h"
#include "combat/damage/AttackInfoHandle.h"
#include "combat/damage/records/CAttackedInfo.h"
#include "combat/skills/combos/CCombo.h"
#include "combat/summons/bullets/FlyBulletAI.h"
#include "core/time/ActorClock.h"

namespace brelm {

BulletDamageMgr::BulletDamageMgr() = default;
BulletDamageMgr::~BulletDamageMgr() = default;

VInt BulletDamageMgr::AddDamage(const Ptr<CAttackedInfo>& attackInfo, FlyBulletAI& bulletAI, const VInt3& pos) {
  const VInt2 window = attackInfo->m_time;
  // The turn of a repeat never comes behind a window without end.
  const int repeats = window.y == VInt::MaxValue ? 1 : std::max(attackInfo->m_repeatTime, 1);
  VInt time = ActorClock::Now() + window.x;
  for (int i = 0; i < repeats; ++i) {
    // At time 10, a window from 0.2 to 0.7 with three repeats gives 10.2, 10.7 and 11.2.
    if (i > 0) time += window.y - window.x;
    const Ptr<CAttackedInfo> hit = attackInfo->Clone();
    if (repeats > 1 && !hit->m_repeatMutex) {
      // A set of its own lets each repeat hit the same enemy again; with m_attackmutex, those in
      // the attack's set so far stay excluded.
      hit->m_DefenserCreatureDataList = make<HitSet>();
      if (bulletAI.m_attackmutex) hit->m_DefenserCreatureDataList->AddAll(*attackInfo->m_DefenserCreatureDataList);
    }
    const auto earlier =
        std::ranges::find_if(m_damageList, [&](const auto& queued) { return queued.m_startTime < time; });
    m_damageList.insert(earlier, {hit, &bulletAI, pos, time});
  }
  return m_damageList.front().m_startTime;
}

void BulletDamageMgr::UpdateLogic() {
  const VInt now = ActorClock::Now();
  // Taken out first: a hit may end bullets, or queue others.
  while (!m_damageList.empty() && m_damageList.back().m_startTime <= now) {
    const BulletDamageInfo due = std::move(m_damageList.back());
    m_damageList.pop_back();
    // A hit whose bullet no longer has an actor is dropped.
    if (due.m_bulletAI->m_actor())
      AttackInfoHandle::UpdateSkillDamage(due.m_attackInfo, due.m_bulletAI.get(), nullptr, due.m_triggerPos);
  }
}

void BulletDamageMgr::UpdateAttackedCreatureData(SceneActor* attacker, ActorMoveComponent* defender, int damageIndex) {
  if (m_damageList.empty() || !attacker) return;
  const Ptr<CCombo> combo = FlyBulletAI::PlayingComboOf(*attacker);
  if (!combo) return;
  for (const BulletDamageInfo& queued : m_damageList) {
    const FlyBulletAI& bullet = *queued.m_bulletAI;
    // Only bullets of the combo that the attacker is playing count, matched by m_initFrame.
    if (bullet.m_actor() != attacker || bullet.m_comboFrame != combo->m_initFrame) continue;
    if (!bullet.m_attackmutex) return;
    if (queued.m_attackInfo->m_DamageIndex != damageIndex) continue;
    queued.m_attackInfo->m_DefenserCreatureDataList->Add(defender);
    // AddDamage gave copies with m_repeatMutex no new set, so the search ends with the first
    // match.
    if (queued.m_attackInfo->m_repeatMutex) return;
  }
}

void BulletDamageMgr::RemoveBySummmonAI(const SummonAI* ai) {
  std::erase_if(m_damageList, [&](const BulletDamageInfo& queued) { return queued.m_bulletAI.get() == ai; });
}

void BulletDamageMgr::Clear() { m_damageList.clear(); }

}  // namespace brelm
