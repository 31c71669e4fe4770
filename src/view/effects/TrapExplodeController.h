#pragma once

#include "Ground.h"
#include "engine/scene/Component.h"
#include "engine/scene/SceneObject.h"

namespace brelm {

/// On a trap, for the events of its animation.
class TrapExplodeController : public Component {
 public:
  void DestoryObject() { destroyNow(object()); }
  // Clips may name these two; nothing comes of them.
  void HandleTrapFx() {}
  void HandleColliderTrigger() {}
};

}  // namespace brelm
