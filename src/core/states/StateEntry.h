#pragma once
#include "engine/scene/Routine.h"

namespace brelm {

/// The routine that enters a state, or a level once more. There is one at a time: it ends at its next wait when another
/// begins, or when the game sets out for another state.
class StateEntry {
 public:
  static void Run(const Routine& entry);
  static void End();
  /// Asked by the entry itself after an event: whoever heard that may have asked for another map.
  static bool IsUnderWay();
};

}  // namespace brelm
