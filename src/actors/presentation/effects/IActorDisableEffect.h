#pragma once

namespace brelm {

class ActorEffectController;

/// A component that keeps effects, and so must hear when one ends by itself.
class IActorDisableEffect {
 public:
  virtual void ActorDisableEffectHandle(ActorEffectController* effect) = 0;

 protected:
  ~IActorDisableEffect() = default;
};

}  // namespace brelm
