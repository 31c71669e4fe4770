#pragma once
#include "core/systems/TCoreSystem.h"

namespace brelm {

/// What the main city sounds like.
class MainCitySoundManager : public TCoreSystem<MainCitySoundManager> {
 public:
  void InitSound();
  void ReleaseSounds();

  void Init() override;
};

}  // namespace brelm
