#pragma once
#include "battle/GamePassState.h"

namespace brelm {

struct ReqMapItem;

/// What has become of one trigger.
struct TriggerInfo {
  enum class Outcome { Untried = 0, Failed = 1, Fired = 2 };

  void NoteFailure(int condition);
  void NoteFiring();

  /// A condition as who reads the row finds it: its place there, and its name.
  std::string NameOf(int condition) const;

  Outcome m_type = Outcome::Untried;
  /// The kinds of its conditions, by their places in the row.
  List<int> m_conditions;
  List<int> m_failConditions;
  int m_SucTimes = 0;
};

/// For who designs a map: which triggers have fired, and at which conditions the others have failed.
class TriggerLog {
 public:
  /// The entry of a trigger at that point, or of one without a point; made if there is none.
  TriggerInfo& Of(const Ptr<ReqMapItem>& item, int id);
  /// Writes what concerns the state into the log.
  void Write(const GamePassState& state) const;

 private:
  struct Place {
    int pass, batch;
    OrderedMap<int, TriggerInfo> triggers;
  };

  OrderedMap<int, Place> m_triggerInfoTable;
};

}  // namespace brelm
