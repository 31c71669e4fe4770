#pragma once
#include "combat/summons/balls/TaveshBallAI.h"
#include "core/systems/TSingleton.h"

namespace brelm {

class TaveshBall;

/// The balls of each summoner, so that a later skill can launch those that still circle.
class TaveshBallTeam : public TSingleton<TaveshBallTeam> {
 public:
  static constexpr int MAX_ITEM_COUNT = 5;

  /// One too many ends the oldest.
  void WhenSummonBall(TaveshBall& ball, int64_t summonerID);
  /// Passes an event that launches balls to all of the team; each takes over the sender's life time.
  void FireBall(int64_t teamID, TaveshBallAI::BEvent reson, const TaveshBall& from);
  void RemoveItemFromTeam(int64_t masterID, int id);

 private:
  using Team = List<Ptr<TaveshBall>>;

  static void Renumber(const Team& team);

  /// By the summoner's serial id.
  OrderedMap<int64_t, Team> m_teams;
};

}  // namespace brelm
