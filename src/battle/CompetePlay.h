#pragma once
#include "core/systems/TCoreSystem.h"

namespace brelm {

/// The clash of two attackers.
class CompetePlay : public TCoreSystem<CompetePlay> {
 public:
  void Clear();

  void Init() override;
};

}  // namespace brelm
