#pragma once
#include "core/TCoreSystem.h"

namespace brelm {

/// The clash of two attackers.
class CompetePlay : public TCoreSystem<CompetePlay> {
 public:
  void Clear();

  void Init() override;
};

}  // namespace brelm
