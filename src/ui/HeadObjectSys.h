#pragma once
#include "core/systems/TCoreSystem.h"

namespace brelm {

/// Names, bars and bubbles over the heads of actors.
class HeadObjectSys : public TCoreSystem<HeadObjectSys> {
 public:
  /// The follow camera is switched off.
  bool SelfLateUpdate = false;

  void ClearHeadNames();

  void Init() override;
};

}  // namespace brelm
