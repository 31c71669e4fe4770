#pragma once
#include "core/systems/TCoreSystem.h"

namespace brelm {

/// What a battle counts: players, targets, its result.
class CFightInfoSys : public TCoreSystem<CFightInfoSys> {
 public:
  void Clear();

  void Init() override;
};

}  // namespace brelm
