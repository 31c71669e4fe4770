#pragma once
#include "core/systems/TCoreSystem.h"

namespace brelm {

/// Everything that was summoned or shot.
class SummonItemManager : public TCoreSystem<SummonItemManager> {
 public:
  /// Removes it all.
  void Clear();

  void Init() override;
};

}  // namespace brelm
