/*
 * Keeps each summoner's balls in the order in which they came, and hands launching events round to
 * all of them.
 */
#include "combat/summons/balls/TaveshBallTeam.h"

#include "combat/summons/balls/TaveshBall.h"

namespace brelm {

void TaveshBallTeam::WhenSummonBall(TaveshBall& ball, int64_t summonerID) {
  if (m_teams[summonerID].count() >= MAX_ITEM_COUNT) m_teams[summonerID][0]->BaseLiefEnd(true);
  // Looked up only now, since the end of the oldest ball may have changed the map.
  Team& team = m_teams[summonerID];
  team.add(&ball);
  Renumber(team);
}

void TaveshBallTeam::FireBall(int64_t teamID, TaveshBallAI::BEvent reson, const TaveshBall& from) {
  using enum TaveshBallAI::BEvent;
  if (reson != SKILL_04 && reson != SKILL_05 && reson != SKILL_06 && reson != SKILL_EX && reson != FLY) return;
  // Boxed once before the loop, so that every ball, the sender included, gets the same life time.
  const Ptr<Object> lifeTime = box(from.m_ai->m_duration);
  for (const Ptr<TaveshBall>& ball : m_teams.valueOr(teamID, {}))
    ball->TrickInput(static_cast<int>(reson), "", lifeTime);
}

void TaveshBallTeam::RemoveItemFromTeam(int64_t masterID, int id) {
  Team* team = m_teams.get(masterID);
  if (!team) return;
  team->removeIf([id](const Ptr<TaveshBall>& ball) { return ball->m_summonID == id; });
  Renumber(*team);
  if (team->empty()) m_teams.remove(masterID);
}

void TaveshBallTeam::Renumber(const Team& team) {
  for (int i = 0; i < team.count(); ++i) team[i]->m_teamID = i;
}

}  // namespace brelm
