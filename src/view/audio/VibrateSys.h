#pragma once
#include "core/systems/TCoreSystem.h"

namespace brelm {

/// Lets the phone shake.
class VibrateSys : public TCoreSystem<VibrateSys> {
 public:
  void StopVibration();

  void Init() override;
};

}  // namespace brelm
