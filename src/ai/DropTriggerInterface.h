#pragma once
#include "Ground.h"

namespace brelm {

class SceneActor;

/// Wants to know who touches a drop or a trap; see ActorBehaviorComponent::SetDropTriggerTask.
class DropTriggerInterface {
 public:
  virtual void OnTriggerEnter(const List<SceneActor*>& actors, bool isStay) = 0;

 protected:
  ~DropTriggerInterface() = default;
};

}  // namespace brelm
