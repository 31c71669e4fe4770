#pragma once
#include "core/systems/TCoreSystem.h"

namespace brelm {

/// The skills that several heroes cast together.
class CombineSkillMgr : public TCoreSystem<CombineSkillMgr> {
 public:
  /// Ends the one that is being cast; no rage is left.
  void Clear();

  void Init() override;
};

}  // namespace brelm
