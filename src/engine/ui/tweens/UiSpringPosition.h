#pragma once
#include "engine/ui/tweens/UiSpring.h"

namespace engine {

/// Pulls any object.
class UiSpringPosition : public UiSpring {
 public:
  /// Whether the target is a place in the world. Otherwise it is one as the parent sees it.
  bool isInWorld = false;

 protected:
  Vector3 localTarget() const override;
};

}  // namespace engine
