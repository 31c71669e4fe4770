/*
 * Passes events, touches and the end of a ball on to its AI, the damage code and its summoner's
 * team, and keeps no rules of its own.
 */
#include "combat/summons/balls/TaveshBall.h"

#include "combat/damage/AttackInfoHandle.h"
#include "combat/summons/balls/TaveshBallAI.h"
#include "combat/summons/balls/TaveshBallTeam.h"

namespace brelm {

Ptr<SummonAI> TaveshBall::CreateAI() { return make<TaveshBallAI>(); }

// The cast holds because CreateAI makes nothing but a TaveshBallAI.
TaveshBallAI& TaveshBall::m_BAI() const { return static_cast<TaveshBallAI&>(*m_ai); }

void TaveshBall::TrickInput(int reson, const std::string&, const Ptr<Object>& ob) {
  m_BAI().TriggerAI(static_cast<TaveshBallAI::BEvent>(reson), false);
  m_ai->m_duration = unbox<VInt>(ob);
}

void TaveshBall::OnCollideActor(SceneActor* actor, bool isStay) {
  AttackInfoHandle::HandleAttackDamage(m_ai->GetAtttedInfo(), SummonActor(), actor, m_ai->m_logicPos, isStay);
}

void TaveshBall::LifeEnd() {
  // Without a team registry there is nothing for the ball to leave.
  if (const auto& teams = TaveshBallTeam::InstanceIfExists()) teams->RemoveItemFromTeam(m_ai->SummonerID(), m_summonID);
}

}  // namespace brelm
