#pragma once
#include "engine/effects/LensFlare.h"
#include "engine/render/shapes/Renderer.h"

namespace engine {

/// Draws all flares of the scene at once, with its own material. It keeps their list; the glare itself is not made.
class LensFlareBatch : public Renderer {
 public:
  const List<Ptr<LensFlare>>& flares() const noexcept { return flares_; }
  /// Looks anew for the flares that are switched on.
  void refresh();

  void onEnable() override;

 private:
  List<Ptr<LensFlare>> flares_;
};

}  // namespace engine
