#pragma once
#include "core/systems/TCoreSystem.h"

namespace brelm {

/// Lets the hero fight by itself.
class AutoBattleSys : public TCoreSystem<AutoBattleSys> {
 public:
  /// Off, and not allowed until somebody allows it again.
  void ResetState();

  void Init() override;
};

}  // namespace brelm
