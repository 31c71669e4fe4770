#pragma once
#include "core/systems/TCoreSystem.h"

namespace brelm {

/// Which actors are shown when there are too many.
class SceneActorShowCtrlSys : public TCoreSystem<SceneActorShowCtrlSys> {
 public:
  void Reset();

  void Init() override;
};

}  // namespace brelm
