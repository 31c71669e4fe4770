#pragma once
#include "engine/render/shapes/Renderer.h"
#include "engine/scene/Clock.h"

namespace engine {

/// The band that a moving object draws behind itself. No band is made; it is known how far back it would reach.
class TrailRenderer : public Renderer {
 public:
  /// Seconds after which the band fades.
  float duration = 5;

  /// The band begins anew where the object is now.
  void clear() { begin_ = Clock::time(); }
  /// Seconds of movement that the band shows.
  float length() const { return enabled() ? std::min(static_cast<float>(Clock::time() - begin_), duration) : 0; }

  void onEnable() override {
    Renderer::onEnable();
    clear();
  }

 private:
  double begin_ = 0;
};

}  // namespace engine
