#pragma once
#include "core/systems/TCoreSystem.h"

namespace brelm {

/// Draws far actors as pictures.
class ImpostorSys : public TCoreSystem<ImpostorSys> {
 public:
  void Clear();

  void Init() override;
};

}  // namespace brelm
