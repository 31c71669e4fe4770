#pragma once
#include "Ground.h"

namespace brelm {

class SceneActor;

/// Hears from the behaviour component whenever others begin or cease to touch its actor.
class DropTriggerInterface {
 public:
  virtual void OnTriggerEnter(const List<SceneActor*>& actors, bool isStay) = 0;

 protected:
  ~DropTriggerInterface() = default;
};

}  // namespace brelm
