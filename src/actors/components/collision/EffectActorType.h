#pragma once

namespace brelm {

/// What an effect that is an actor of its own does.
enum class EffectActorType { None = 0, Stone = 33, Wind = 34 };

}  // namespace brelm
