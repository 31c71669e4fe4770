#pragma once
#include "Ground.h"

namespace brelm {

class BaseSceneActor;

/// Keeps something to do until an actor has come into view.
class ActorNotifyInSight {
 public:
  /// One action waits for each actor; a further one runs at once. Nothing happens for an actor that is in view.
  static void AddForDisplay(BaseSceneActor* actor, const Delegate<void()>& action);
  /// For every frame; it looks five times a second.
  static void CheckForDisplay();
};

}  // namespace brelm
