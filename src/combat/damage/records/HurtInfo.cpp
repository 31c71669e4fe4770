/*
 * Describes a blow on one victim and forwards questions about the attack to its entry, which must
 * be set before those accessors are called.
 */
#include "combat/damage/records/HurtInfo.h"

#include "actors/SceneActor.h"
#include "combat/damage/records/CAttackedInfo.h"
#include "combat/damage/records/CDamageInfo.h"

namespace brelm {

Ptr<HurtInfo> HurtInfo::Between(SceneActor* attacker, SceneActor* victim, const Ptr<CAttackedInfo>& attackInfo) {
  const auto hurt = make<HurtInfo>();
  hurt->m_attackInfo = attackInfo;
  hurt->m_attacker = attacker;
  // Without both actors there is no direction, so the position and direction fields keep their
  // defaults.
  if (!attacker || !victim) return hurt;
  hurt->m_attackPos = attacker->GetLogicPosition();
  // Height is dropped before normalizing, so a victim 3 ahead and 4 above still gives length 1.
  hurt->m_attackDir = hurt->m_dirFromAttToDefenser =
      OnGround(victim->GetLogicPosition() - hurt->m_attackPos).normalized();
  return hurt;
}

const Ptr<CDamageInfo>& HurtInfo::m_damageInfo() const { return m_attackInfo->m_attInfo; }
int HurtInfo::m_damageType() const { return m_attackInfo->m_damageType; }
int HurtInfo::m_skillId() const { return m_attackInfo->m_skillId; }
int HurtInfo::m_skillNumber() const { return m_attackInfo->m_skillNumber; }
int HurtInfo::m_skillSeq() const { return m_attackInfo->m_skillSeq; }
int HurtInfo::m_dmgSeq() const { return m_attackInfo->m_dmgSeq; }

}  // namespace brelm
