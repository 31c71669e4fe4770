#pragma once
#include "Ground.h"
#include "view/water/WaterRenderer.h"

namespace brelm {

class WaterTrigger : public Component {
 public:
  void Init(const Ptr<WaterRenderer>& renderer) { water_renderer = renderer; }
  Ptr<WaterRenderer> water_renderer;
};

}  // namespace brelm
