#pragma once
#include "core/systems/TSingleton.h"

namespace brelm {

/// Lends out combos, which are costly to build.
class AttackComboMgr : public TSingleton<AttackComboMgr> {
 public:
  /// Drops the combos and what cards have changed in skills.
  void Clear();
};

}  // namespace brelm
