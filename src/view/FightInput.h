#pragma once
#include "core/TCoreSystem.h"

namespace brelm {

/// Turns touches, keys and buttons into what the hero does.
class FightInput : public TCoreSystem<FightInput> {
 public:
  void Init() override;
};

}  // namespace brelm
