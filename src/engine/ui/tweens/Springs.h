#pragma once
#include <cmath>

namespace engine {

/// How much of the way that is left a spring of that strength pulls something in a time.
inline float springShare(float strength, float seconds) { return 1 - std::exp(-strength * seconds); }

/// Slows a momentum down, and tells how far it carries in that time. A momentum is a way in a sixtieth of a second.
template <class T>
T springCarry(T& momentum, float strength, float seconds) {
  const float share = springShare(strength, seconds);
  const T way = momentum * (60 * share / strength);
  momentum -= momentum * share;
  return way;
}

}  // namespace engine
