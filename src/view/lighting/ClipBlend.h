#pragma once
#include <span>

#include "Ground.h"
#include "engine/animation/TimelineBehaviour.h"

namespace brelm {

/// The clips of a track in one frame, blended by their weights. What they leave over goes to the values outside.
template <class Clip>
class ClipBlend {
 public:
  /// A clip decides what cannot be blended once its weight is above this.
  static constexpr float kDominates = 0.5f;

  ClipBlend(std::span<const TimelineBehaviour::Input> inputs, const Clip& outside)
      : m_inputs(inputs), m_outside(outside) {}

  template <class T>
  T Of(T Clip::* value) const {
    T sum{};
    float rest = 1;
    for (const auto& [behaviour, weight] : m_inputs) {
      const auto clip = as<Clip>(behaviour);
      if (!clip) continue;
      sum = sum + (*clip).*value * weight;
      rest -= weight;
    }
    return sum + m_outside.*value * rest;
  }

  const Clip& Dominant() const {
    const Clip* dominant = &m_outside;
    for (const auto& [behaviour, weight] : m_inputs) {
      if (const auto clip = as<Clip>(behaviour); clip && weight > kDominates) dominant = clip.raw();
    }
    return *dominant;
  }

 private:
  std::span<const TimelineBehaviour::Input> m_inputs;
  const Clip& m_outside;
};

}  // namespace brelm
