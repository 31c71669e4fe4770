#pragma once
#include "battle/BaseSceneComponent.h"

namespace brelm {

/// Other players walking about a shared map, without lockstep.
class SceneSyncComponent : public BaseSceneComponent {
 public:
  bool isUpdate() const override { return true; }
};

}  // namespace brelm
