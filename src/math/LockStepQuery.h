#pragma once
#include "Ground.h"

namespace brelm {

/// Whether the current map runs its battle in lockstep with the server. The maths stand below everything that knows the
/// map, so whoever does installs the answer here.
class LockStepQuery {
 public:
  static void Install(Delegate<bool()> isLockStepMap);
  /// False while nothing is installed.
  static bool IsLockStepMap();
};

}  // namespace brelm
