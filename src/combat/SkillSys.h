#pragma once
#include "core/systems/TCoreSystem.h"

namespace brelm {

/// What is known about skills.
class SkillSys : public TCoreSystem<SkillSys> {
 public:
  /// Drops what was looked up.
  void Clear();

  void Init() override;
};

}  // namespace brelm
