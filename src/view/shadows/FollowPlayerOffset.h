#pragma once
#include "Ground.h"
#include "engine/scene/Component.h"

namespace brelm {

/// Keeps the shadow camera over the hero.
class FollowPlayerOffset : public Component {
 public:
  struct State {
    Ptr<SceneObject> target;
  };
  static State& Shared() { return processState<State>(); }
};

}  // namespace brelm
