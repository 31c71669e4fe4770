#pragma once
#include "Ground.h"
#include "engine/scene/Component.h"

namespace engine {
class Renderer;
}

namespace brelm {

/// Lets a hero's model throw shadows on itself.
class Shadows : public Component {
 public:
  struct State {
    /// The quality switch of all self-shadows.
    bool enableSelfShadow = true;
  };
  static State& Shared() { return processState<State>(); }

  /// From now on it draws exactly these, and looks for no others.
  void SetCharRenders(const List<Ptr<Renderer>>& renderers);
};

}  // namespace brelm
