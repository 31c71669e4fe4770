#pragma once
#include "engine/scene/Component.h"

namespace engine {

/// One kind of glare that a bright light leaves in the lens. A LensFlareBatch draws it.
class LensFlare : public Component {
 public:
  /// Whether the glare is left out when the light is farther away.
  bool limitsDistance = true;
  float maxDistance = 100;
};

}  // namespace engine
