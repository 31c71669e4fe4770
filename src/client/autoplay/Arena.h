#pragma once

#include <optional>

#include "Ground.h"
#include "client/autoplay/ChildClient.h"
#include "standin/Referee.h"

namespace engine {
class ScriptTable;
}

namespace standin {
class StandIn;
}

namespace brelm {

class Witness;
struct Options;

/// What a play needs for two clients in one battle; its script knows it as `arena`. Both run the same script. The first
/// starts the second, has the stand-in with its Referee, and gives the verdict.
class Arena {
 public:
  Arena(const Options& options, standin::StandIn& servers);
  ~Arena();

  void Offer(ScriptTable& arena);
  /// As Witness::Pace.
  bool Pace(int framesPerSecond);

 private:
  void OfferToBoth(ScriptTable& arena);
  void OfferToFirst(ScriptTable& arena);
  void StartPartner();
  void BeginBattle(const Ptr<ScriptTable>& rules);
  void WriteTally(const Ptr<ScriptTable>& tally);

  const Options& m_options;
  standin::StandIn& m_servers;
  std::optional<standin::Referee> m_referee;
  std::optional<ChildClient> m_partner;
  Ptr<Witness> m_witness;
};

}  // namespace brelm
