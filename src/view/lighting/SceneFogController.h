#pragma once
#include "Ground.h"

namespace engine {
class SceneObject;
}

namespace brelm {

/// Areas of a scene with a fog of their own.
class SceneFogController {
 public:
  /// Whether the object may change the fog by entering an area.
  using Test = Delegate<bool(const Ptr<SceneObject>&)>;
  static Test& checkFogAreaActive() { return processState<Hooks>().checkFogAreaActive; }

 private:
  struct Hooks {
    Test checkFogAreaActive;
  };
};

}  // namespace brelm
