#pragma once
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

namespace brelm {

/// Makes an invisible wall glow where the hero touches it.
class AirWallFXMono : public Component {
 public:
  void ShowAirWallFX(const Vector3& position);
};

}  // namespace brelm
