#pragma once

#include <map>
#include <set>

#include "Ground.h"

namespace engine {
class ScriptTable;
}

namespace brelm {

/// What the player waits for.
enum class NetLoadingType : int32_t { None, Login, Svr, TCP, UDP, Movie, Pay, Veyra, Queue };

/// The two windows of the network, both made by the scripts: the sign that the game waits, and the question what to do
/// about a lost link.
class NetUIMgr {
 public:
  /// Sets or takes away one mark. The sign stays until no mark is left.
  static void ShowLoading(bool visible, NetLoadingType kind, int seq, bool needLabel = false,
                          const std::string& label = "");
  /// Nobody waits for this any more; None stands for everything.
  static void ClearLoading(NetLoadingType kind);
  /// The question takes the place of the sign.
  static void ShowManual(bool visible, bool isUDP, int state, const Ptr<ScriptTable>& parameters);
  /// The question is open.
  static bool IsAsking();

 private:
  struct State {
    std::map<NetLoadingType, std::set<int>> m_openSeq;
  };
  static State& Shared() { return processState<State>(); }
};

}  // namespace brelm
