#pragma once
#include "core/systems/TCoreSystem.h"

namespace brelm {

/// Chooses which sounds of a battle are heard.
class BattleSoundCtrlSys : public TCoreSystem<BattleSoundCtrlSys> {
 public:
  void Clear();

  void Init() override;
};

}  // namespace brelm
