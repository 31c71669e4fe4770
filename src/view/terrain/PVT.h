#pragma once
#include "Ground.h"
#include "engine/scene/Component.h"

namespace brelm {

/// The ground's texture, drawn finely around the hero.
class PVT : public Component {
 public:
  struct State {
    Vector3 heroPostion;
  };
  static State& Shared() { return processState<State>(); }
};

}  // namespace brelm
