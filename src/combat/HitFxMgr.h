#pragma once
#include "core/systems/TCoreSystem.h"

namespace brelm {

/// What hits look like.
class HitFxMgr : public TCoreSystem<HitFxMgr> {
 public:
  /// Ends all hit effects.
  void Clear();

  void Init() override;
};

}  // namespace brelm
