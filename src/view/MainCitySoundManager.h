#pragma once
#include "core/TCoreSystem.h"

namespace brelm {

/// What the main city sounds like.
class MainCitySoundManager : public TCoreSystem<MainCitySoundManager> {
 public:
  void InitSound();
  void ReleaseSounds();

  void Init() override;
};

}  // namespace brelm
