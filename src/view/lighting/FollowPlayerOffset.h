#pragma once
#include "Ground.h"
namespace engine {
class SceneObject;
}

namespace brelm {

/// Keeps the shadow camera and its projector at an offset from the hero.
class FollowPlayerOffset {
 public:
  struct State {
    /// The hero's model.
    Ptr<SceneObject> target;
  };
  static State& Shared() { return processState<State>(); }
};

}  // namespace brelm
