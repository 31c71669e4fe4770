#pragma once
#include "core/systems/TCoreSystem.h"

namespace brelm {

/// Turns touches, keys and buttons into what the hero does.
class FightInput : public TCoreSystem<FightInput> {
 public:
  void Init() override;
};

}  // namespace brelm
